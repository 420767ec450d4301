#include "engine/object/Describe.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

/// Keeps each hero in sight: those who are on one spot lean apart, with what they hold, and no machine hides them.
class ElbowRoom : public Component {
  ENGINE_CLASS(ElbowRoom, Component)

  struct Part {
    Ref<SceneObject> object;
    Vector3 home;
    bool isMirrored = false;  // with the hero, who looks left by nature
  };

  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }

  void OnStart() override {
    // Figures lean back to face the camera: nearer to it, no machine behind them swallows their heads.
    constexpr Vector3 kNearer{0, 1.2f, -1.2f};
    const Ref<SceneObject> picture = _hero->visual->Child(0)->FindChild("Picture");
    picture->SetLocalPosition(picture->LocalPosition() + kNearer);
    for (const Ref<SceneObject>& mark : _marks) _parts.Add({mark, mark->LocalPosition()});
    for (const char* name : {"Picture", "ItemSlot"})
      if (const Ref<SceneObject> part = _hero->visual->Child(0)->FindChild(name))
        _parts.Add({part, part->LocalPosition(), true});
  }

  void OnUpdate() override {
    constexpr float kSlowestWalk = 2;  // units a second; whoever pushes against a machine stands
    const Vector3 place = _hero->Position();
    const bool isWalking = Distance(std::exchange(_place, place), place) > kSlowestWalk * Time::Delta();
    _secondsOfRest = isWalking ? 0 : _secondsOfRest + Time::Delta();
    const bool isTogether = _all->Any([&](const Ref<ElbowRoom>& other) {
      constexpr float kOneSpot = 1;
      return other && other != this && Distance(other->_place, place) < kOneSpot;
    });
    _secondsTogether = isTogether ? _secondsTogether + Time::Delta() : 0;
  }
  /// Those who walk past each other need no room, but those who go the same way do.
  bool NeedsRoom() const { return _secondsOfRest > 0.05f || _secondsTogether > 0.25f; }

  void OnLateUpdate() override {
    constexpr float kSpeed = 10, kFurthest = 2.2f;
    const float target = std::clamp(WayAside(), -kFurthest, kFurthest);
    if (_aside == 0 && target == 0) return;
    _aside = MoveTowards(_aside, target, kSpeed * Time::Delta());
    const float facing = _hero->visual->LocalScale().x;
    for (const Part& part : _parts) {
      const Vector3 aside = Vector3::Right() * (part.isMirrored ? _aside * facing : _aside);
      part.object->SetLocalPosition(part.home + part.object->Parent()->InverseTransformDirection(aside));
    }
  }

  float WayAside() const {
    using Grid = ItemGridPositionManager;
    // Whoever stands in front hides those behind, and with what they hold up even some further back.
    constexpr float kWidth = 2.2f, kBehind = 2, kFarBehind = 4;
    if (!NeedsRoom()) return 0;
    float way = 0;
    for (const Ref<ElbowRoom>& other : *_all) {
      if (!other || other == this || !other->NeedsRoom()) continue;  // a hero may leave in this frame
      const Vector3 between = _place - other->_place;
      const float nearness = (kFarBehind - std::abs(between.z)) / (kFarBehind - kBehind);
      const float room = kWidth * std::clamp(nearness, 0.0f, 1.0f) - std::abs(between.x);
      if (room <= 0) continue;
      const bool isAtRight =
          std::abs(between.x) > 0.05f ? between.x > 0 : _hero->PlayerNumber() > other->_hero->PlayerNumber();
      const Vector3 aside = Vector3::Right() * (isAtRight ? room : -room);
      // Behind a machine neither would be seen: then the other makes room alone.
      const bool isFree = !Grid::IsPosColliding(_place + aside);
      const bool isOtherFree = !Grid::IsPosColliding(other->_place - aside);
      way += aside.x * (isFree == isOtherFree ? 0.5f : isFree ? 1 : 0);
    }
    return way;
  }

  Ref<CharacterView> _hero;
  List<Ref<SceneObject>> _marks;  // around the hero

  List<Part> _parts;
  Vector3 _place;
  float _secondsOfRest = 0, _secondsTogether = 0, _aside = 0;

  static inline GameLocal<List<Ref<ElbowRoom>>> _all;
};

DESCRIBE(ElbowRoom) {
  FIELDS(_hero, _marks);
  REQUIRED(_hero);
}

}  // namespace gearlock

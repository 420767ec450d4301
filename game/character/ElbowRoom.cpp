#include "engine/object/Describe.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

/// Keeps each hero in sight: those who stand on one spot lean apart, with what they hold, and no machine hides them.
class ElbowRoom : public Component {
  ENGINE_CLASS(ElbowRoom, Component)

  struct Part {
    Ref<SceneObject> object;
    float home = 0;
    bool isMirrored = false;  // with the hero, who looks left by nature
  };

  void OnStart() override {
    // Figures lean back to face the camera: nearer to it, no machine behind them swallows their heads.
    constexpr Vector3 kNearer{0, 1.2f, -1.2f};
    const Ref<SceneObject> picture = _hero->visual->Child(0)->FindChild("Picture");
    picture->SetLocalPosition(picture->LocalPosition() + kNearer);
    for (const Ref<SceneObject>& mark : _marks) _parts.Add({mark, mark->LocalPosition().x});
    for (const char* name : {"Picture", "ItemSlot"})
      if (const Ref<SceneObject> part = _hero->visual->Child(0)->FindChild(name))
        _parts.Add({part, part->LocalPosition().x, true});
  }

  void OnLateUpdate() override {
    constexpr float kSpeed = 10, kFurthest = 2.2f;
    const float target = std::clamp(WayAside(), -kFurthest, kFurthest);
    if (_aside == 0 && target == 0) return;
    _aside = MoveTowards(_aside, target, kSpeed * Time::Delta());
    const float facing = _hero->visual->LocalScale().x;
    for (const Part& part : _parts) {
      Vector3 place = part.object->LocalPosition();
      place.x = part.home + (part.isMirrored ? _aside * facing : _aside);
      part.object->SetLocalPosition(place);
    }
  }

  float WayAside() const {
    using Grid = ItemGridPositionManager;
    // Whoever stands in front hides those behind, and with what they hold up even some further back.
    constexpr float kWidth = 2.2f, kBehind = 2, kFarBehind = 4;
    const auto isWalking = [](const CharacterView& hero) { return hero.GetVelocity().XZ().Length() > 0.5f; };
    if (isWalking(*_hero)) return 0;
    const Vector3 place = _hero->Position();
    float way = 0;
    for (const Ref<CharacterView>& other : VariableGetter::GetActiveGameCharacterSet()->items) {
      if (!other || other == _hero || isWalking(*other)) continue;
      const Vector3 between = place - other->Position();
      const float nearness = (kFarBehind - std::abs(between.z)) / (kFarBehind - kBehind);
      const float room = kWidth * std::clamp(nearness, 0.0f, 1.0f) - std::abs(between.x);
      if (room <= 0) continue;
      const bool isAtRight =
          std::abs(between.x) > 0.05f ? between.x > 0 : _hero->PlayerNumber() > other->PlayerNumber();
      const Vector3 aside = Vector3::Right() * (isAtRight ? room : -room);
      // Behind a machine neither would be seen: then the other makes room alone.
      const bool isFree = !Grid::IsPosColliding(place + aside);
      const bool isOtherFree = !Grid::IsPosColliding(other->Position() - aside);
      way += aside.x * (isFree == isOtherFree ? 0.5f : isFree ? 1 : 0);
    }
    return way;
  }

  Ref<CharacterView> _hero;
  List<Ref<SceneObject>> _marks;  // on the floor, around the hero

  List<Part> _parts;
  float _aside = 0;
};

DESCRIBE(ElbowRoom) {
  FIELDS(_hero, _marks);
  REQUIRED(_hero);
}

}  // namespace gearlock

#include "engine/object/Describe.h"
#include "engine/object/Scratch.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

/// Keeps each hero in sight: those who are on one spot lean apart, with what they hold, and no machine hides them.
class ElbowRoom : public Component {
  ENGINE_CLASS(ElbowRoom, Component)

  static constexpr float kFurthest = 2.2f;  // from their own place

  struct Part {
    Ref<SceneObject> object;
    Vector3 home;
    bool isMirrored = false;  // with the hero, who looks left by nature
  };
  using Row = Scratch<const ElbowRoom*>;
  using Numbers = Scratch<float>;

  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }

  void OnStart() override {
    // Figures lean back to face the camera: nearer to it, no machine behind them swallows their heads.
    constexpr Vector3 kNearer{0, 1.2f, -1.2f};
    const Ref<SceneObject> picture = _hero->visual->Child(0)->FindChild("Picture");
    picture->SetLocalPosition(picture->LocalPosition() + kNearer);
    for (const Ref<SceneObject>& mark : _marks) _parts.Add({mark, mark->LocalPosition()});
    // Not what animations move, or they would go on from where it leaned.
    for (const Ref<SceneObject>& part : {picture, _hero->itemGrabber()->itemCarrySlot})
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
    constexpr float kSpeed = 10;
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
    if (!NeedsRoom()) return 0;
    const Row row = FindRow();
    if (row.size() == 1) return 0;
    Numbers firmness, places;
    firmness.assign(row.size(), 1);
    LineUp(row, firmness, places);
    // Behind a machine nobody would be seen: then the others make more room.
    bool isAnyFirm = false;
    for (size_t i = 0; i < row.size(); ++i) {
      if (!ItemGridPositionManager::IsPosColliding(row[i]->_place + Vector3::Right() * (places[i] - row[i]->_place.x)))
        continue;
      firmness[i] = 100;
      isAnyFirm = true;
    }
    if (isAnyFirm) LineUp(row, firmness, places);
    return places[std::ranges::find(row, this) - row.begin()] - _place.x;
  }

  /// This hero and all who stand in front of each other with them, from the left.
  Row FindRow() const {
    Row row;
    row.push_back(this);
    for (size_t i = 0; i < row.size(); ++i)
      for (const Ref<ElbowRoom>& other : *_all)
        if (other && other->NeedsRoom() && std::ranges::find(row, other.Get()) == row.end() && MayMeet(*row[i], *other))
          row.push_back(other.Get());
    // Whoever leans already stays on that side of a mate.
    std::ranges::sort(row, {}, [](const ElbowRoom* each) {
      return std::pair(each->_place.x + each->_aside / 10, each->_hero->PlayerNumber());
    });
    return row;
  }

  static bool MayMeet(const ElbowRoom& one, const ElbowRoom& other) {
    const float room = RoomBetween(one, other);
    return room > 0 && std::abs(one._place.x - other._place.x) < room + 2 * kFurthest;
  }

  /// Whoever stands in front hides those behind, and with what they hold up even some further back.
  static float RoomBetween(const ElbowRoom& one, const ElbowRoom& other) {
    constexpr float kWidth = 2.2f, kBehind = 2, kFarBehind = 4;
    const float depth = std::abs(one._place.z - other._place.z);
    return kWidth * std::clamp((kFarBehind - depth) / (kFarBehind - kBehind), 0.0f, 1.0f);
  }

  /// Where along the row each is drawn: as near to their own places as the room between them allows.
  static void LineUp(const Row& row, const Numbers& firmness, Numbers& places, float closeness = 1) {
    struct Group {
      float place, firmness;
      int count;
    };
    Numbers offsets;
    Scratch<Group> groups;  // whose members stand shoulder to shoulder
    for (size_t i = 0; i < row.size(); ++i) {
      float offset = 0;
      for (size_t j = 0; j < i; ++j) offset = std::max(offset, offsets[j] + closeness * RoomBetween(*row[j], *row[i]));
      offsets.push_back(offset);
      Group group{row[i]->_place.x - offset, firmness[i], 1};
      while (!groups.empty() && groups.back().place > group.place) {
        const Group left = groups.back();
        groups.pop_back();
        const float sum = left.firmness + group.firmness;
        group = {(left.place * left.firmness + group.place * group.firmness) / sum, sum, left.count + group.count};
      }
      groups.push_back(group);
    }
    places.clear();
    float furthest = 0;
    for (const Group& group : groups)
      for (int i = 0; i < group.count; ++i) {
        const size_t next = places.size();
        places.push_back(group.place + offsets[next]);
        furthest = std::max(furthest, std::abs(places[next] - row[next]->_place.x));
      }
    if (closeness == 1 && furthest > kFurthest) LineUp(row, firmness, places, kFurthest / furthest);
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

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/hud/FloorSights.h"
#include "game/character/CharacterView.h"

namespace gearlock {

/// Below a hero: the player's number in the player's colour.
class PlayerMark : public Component {
  ENGINE_CLASS(PlayerMark, Component)

  // A client learns whose hero this is some frames after it has appeared.
  void OnLateUpdate() override {
    const int index = _hero->PlayerNumber() - 1;
    const bool isShown = index >= 0 && index < _numbers.Count();
    _badge->SetSprite(isShown ? _numbers[index] : nullptr);
    _badge->SetColor(_hero->CharacterColor());
  }

  Ref<CharacterView> _hero;
  Ref<SpriteRenderer> _badge;
  List<Ref<Sprite>> _numbers;
};

DESCRIBE(PlayerMark) {
  FIELDS(_hero, _badge, _numbers);
  REQUIRED(_hero, _badge);
}

/// Moves a hero's number round their ring when it lies on a mate who doesn't just run past.
class FreeSide : public Component {
  ENGINE_CLASS(FreeSide, Component)

  void OnLateUpdate() override {
    constexpr Vector3 kSides[] = {{-1.2f, 0, 0}, {1.2f, 0, 0}, {0, -0.9f, 0}};
    constexpr float kRunPast = 0.2f;  // seconds
    const auto isFree = [&](const Vector3& side) {
      return !FloorSights::HidesMate(GetObject().Parent()->TransformPoint(side), *_hero);
    };
    _secondsOnMate = isFree(GetObject().LocalPosition()) ? 0 : _secondsOnMate + Time::Delta();
    if (_secondsOnMate < kRunPast) return;
    const auto* side = std::ranges::find_if(kSides, isFree);
    if (side != std::end(kSides)) GetObject().SetLocalPosition(*side);
  }

  Ref<CharacterView> _hero;
  float _secondsOnMate = 0;
};

DESCRIBE(FreeSide) {
  FIELDS(_hero);
  REQUIRED(_hero);
}

}  // namespace gearlock

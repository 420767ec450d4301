#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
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

}  // namespace gearlock

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"

namespace gearlock {

/// Points at a hero who is played on this device, until they take their first step. What they hold meanwhile is seen
/// in its place. Whoever plays alone needs none.
class OwnHeroMark : public Component {
  ENGINE_CLASS(OwnHeroMark, Component)

  void OnStart() override {
    Tween::LocalPositionY(_pointer, _pointer->LocalPosition().y + 0.5f, 0.4f)
        .SetLoops(Tween::Endless, Loop::BackAndForth);
  }
  void OnUpdate() override {
    _hasWalked |= _hero->IsInputEnabled() && _hero->IsPlayerInputMovement();
    _pointer->SetActive(!_hasWalked && !_hero->IsHoldingItem() && _hero->IsOwnedHere() && CrewSize() > 1);
    _pointer->Find<SpriteRenderer>()->SetColor(_hero->CharacterColor());
  }

  Ref<CharacterView> _hero;
  Ref<SceneObject> _pointer;
  bool _hasWalked = false;
};

DESCRIBE(OwnHeroMark) {
  FIELDS(_hero, _pointer);
  REQUIRED(_hero, _pointer);
}

}  // namespace gearlock

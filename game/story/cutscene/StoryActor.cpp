#include "game/story/cutscene/StoryActor.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimationMachine.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/character/control/ActionController.h"

namespace gearlock {

DESCRIBE(StoryActor) { FIELDS(ID); }

void StoryActor::OnWake() {
  _animator = FindBelow<Animator>(true);
  if (const auto controller = Find<ActionController>())
    controller->SetExternalAction(CharacterExternalAction::punch, {this, &Self::Punch});
}

void StoryActor::OnDestroyed() {
  if (_overrides) AssetStore::Destroy(_overrides);
}

void StoryActor::SetAnimatorBool(const std::string& name, bool value) {
  if (_animator) _animator->SetBool(name, value);
}

void StoryActor::OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) {
  if (!_animator) return;
  if (!_overrides) _overrides = AnimationOverrides::Over(_animator->GetController());
  _overrides->SetClip(slot, clip);
  _animator->SetController(_overrides);
}

Routine StoryActor::Punch() {
  SetAnimatorBool("isAttack", true);
  co_await Seconds(0.25f);
  SetAnimatorBool("isAttack", false);
}

}  // namespace gearlock

#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimationMachine.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/character/IConversationActor.h"
#include "game/character/control/ActionController.h"
#include "game/character/control/IAnimatable.h"

namespace gearlock {

/// A hero's picture that only cutscenes move. Where a player is that hero, their own character takes the part.
class StoryActor : public Component, public IAnimatable, public IConversationActor {
  ENGINE_CLASS(StoryActor, Component)

 public:
  void SetAnimatorBool(const std::string& name, bool value) override;
  void OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) override;
  std::string GetID() override { return ID; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 private:
  void OnWake() override;
  void OnDestroyed() override;
  Routine Punch();

  std::string ID;
  Ref<Animator> _animator;  // the first one below it
  Ref<AnimationOverrides> _overrides;
};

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

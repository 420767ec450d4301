#include "game/replication/mirrors/TankStateNetworkController.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "game/battle/view/TankView.h"

namespace gearlock {

DESCRIBE(TankStateNetworkController) {
  REPLICATED(isAlly);
  REMOTE(RpcSetOverrideAnimation, Host, Clients);
}

namespace {

Ref<Animator> BattleTankAnimator(bool isAlly) {
  for (const Ref<TankView>& view : SceneManager::FindAll<TankView>())
    if (view->isTankAlly == isAlly && view->Name() == "TankContainer") return view->FindBelow<Animator>(true);
  return {};
}

}  // namespace

void TankStateNetworkController::RpcSetOverrideAnimation(std::string state, std::string animationClip) {
  REMOTE_CALL(RpcSetOverrideAnimation, state, animationClip);
  const Ref<Animator> animator = BattleTankAnimator(isAlly);
  if (!animator || !animator->GetController()) return;
  Ref<AnimationOverrides> overrides = animator->GetController().As<AnimationOverrides>();
  if (!overrides || !overrides->Path().empty()) {  // one from content is shared with other tanks
    overrides = AnimationOverrides::Over(animator->GetController());
    animator->SetController(overrides);
  }
  overrides->SetClip(state, AssetStore::Load<AnimationClip>("Animation/" + animationClip));
}

}  // namespace gearlock

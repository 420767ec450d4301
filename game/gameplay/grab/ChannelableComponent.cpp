#include "game/gameplay/grab/ChannelableComponent.h"

#include "engine/animation/Animator.h"
#include "engine/net/NetworkAnimator.h"
#include "engine/object/Describe.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ChannelableComponent) { OPERATIONS(SetHighlighted, SetChanellingProgress, BreakChanneling); }

void ChannelableComponent::OnEnabled() {
  if (const Ref<SceneObject> indicator = chanellableIndicator()) indicator->SetActive(true);
  SetChanellingProgress(0);
}

void ChannelableComponent::OnDisabled() {
  if (_chanellableIndicator) _chanellableIndicator->SetActive(false);
}

Ref<SceneObject> ChannelableComponent::chanellableIndicator() {
  if (_chanellableIndicator) return _chanellableIndicator;
  const auto original = AssetStore::Load<SceneObject>("UI/Battle/Prefab_UI_ChannellableIndicator");
  if (!original) return {};
  _chanellableIndicator = Copy(original, {.parent = &GetObject()});
  if (const Ref<NetworkAnimator> mirror = FindAbove<NetworkAnimator>(true); mirror && Role::IsConnected())
    mirror->SetAnimator(indicatorAnimator() ? indicatorAnimator() : FindAbove<Animator>(true));
  return _chanellableIndicator;
}

Ref<Animator> ChannelableComponent::indicatorAnimator() {
  return chanellableIndicator() ? _chanellableIndicator->FindBelow<Animator>(true) : nullptr;
}

void ChannelableComponent::SetHighlighted(bool isHighlighted) {
  if (const Ref<Animator> animator = indicatorAnimator()) animator->SetBool("Highlighted", isHighlighted);
}

void ChannelableComponent::Channel(Ref<CharacterView> charView) {
  currentChanneler = charView;
  isInteracted = true;
}

void ChannelableComponent::BreakChanneling() {
  currentChanneler = nullptr;
  isInteracted = false;
}

void ChannelableComponent::SetChanellingProgress(float progressPercentage) {
  _channelProgress = progressPercentage;
  if (const Ref<Animator> animator = indicatorAnimator()) animator->SetFloat("Progress", progressPercentage);
}

void ChannelableComponent::OnUpdate() {
  if (_channelProgress < 0.9f || finish_hazard || !Role::IsConnected()) return;
  finish_hazard = true;
  _channelProgress = 1;
  LogInfo("CharaterView ChannelableComponent Finish");
  RPC_FinishHazard();
}

}  // namespace gearlock

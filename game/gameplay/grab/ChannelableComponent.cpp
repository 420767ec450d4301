#include "game/gameplay/grab/ChannelableComponent.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkAnimator.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ChannelableComponent) {
  FIELDS(_chanellableIndicator);
  OPERATIONS(SetHighlighted, SetChanellingProgress, BreakChanneling);
  REPLICATED_WITH_NOTICE(_sharedProgress, OnSharedProgress);
  REMOTE(RPC_ReportProgress, Anyone, Host);
}

namespace {

constexpr float kProgressStep = 0.05f;   // between two reports
constexpr float kSecondsOfWork = 0.25f;  // that a step or a report stands for

int PlayerIdOf(const Ref<SceneObject>& player) {
  const Ref<CharacterView> hero = player ? player->FindBelow<CharacterView>(true) : nullptr;
  return hero && hero->playerData() ? hero->playerData()->id() : 0;
}

}  // namespace

void ChannelableComponent::OnEnabled() {
  if (const Ref<SceneObject> indicator = chanellableIndicator()) indicator->SetActive(true);
  finish_hazard = false;
  _reportedProgress = 0;
  SetChanellingProgress(0);
}

void ChannelableComponent::OnDisabled() {
  if (_chanellableIndicator) _chanellableIndicator->SetActive(false);
  if (HasStateAuthority()) _sharedProgress = 0;
  for (int id : std::exchange(_hintedPlayers, {})) GameplayExtension::GetPlayerSeenDebuffTrigger(id)->Raise("");
}

Ref<SceneObject> ChannelableComponent::IndicatorTemplate() {
  ASSET(SceneObject, Template, "/UI/Battle/Prefab_UI_ChannellableIndicator");
  return Template();
}

Ref<SceneObject> ChannelableComponent::chanellableIndicator() {
  if (_chanellableIndicator) return _chanellableIndicator;
  const Ref<SceneObject> original = IndicatorTemplate();
  if (!original) return {};
  _chanellableIndicator = Copy(original, {.parent = &GetObject()});
  _chanellableIndicator->SetRotation(original->Rotation());  // it faces the camera however its owner is turned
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
  finish_hazard = false;  // the host may have refused an earlier word
}

void ChannelableComponent::BreakChanneling() {
  currentChanneler = nullptr;
  isInteracted = false;
}

void ChannelableComponent::ShowHint(const Ref<SceneObject>& player, const std::string& hint) {
  const int id = PlayerIdOf(player);
  if (id == 0) return;
  SetHighlighted(true);
  _hintedPlayers.Add(id);
  GameplayExtension::GetPlayerSeenDebuffTrigger(id)->Raise(hint);
}

void ChannelableComponent::HideHint(const Ref<SceneObject>& player) {
  const int id = PlayerIdOf(player);
  if (!_hintedPlayers.Remove(id)) return;
  GameplayExtension::GetPlayerSeenDebuffTrigger(id)->Raise("");
  if (_hintedPlayers.IsEmpty()) SetHighlighted(false);
}

// Progress.

bool ChannelableComponent::Advance(float seconds) {
  NoteWork();
  SetChanellingProgress(seconds > 0 ? ChannelProgress() + Time::Delta() / seconds : 1);
  return _channelProgress >= 1;
}

void ChannelableComponent::NoteWork() { _workedUntil = Time::Now() + kSecondsOfWork; }

bool ChannelableComponent::IsBeingWorkedOn() const { return Time::Now() < _workedUntil; }

void ChannelableComponent::SetChanellingProgress(float progressPercentage) {
  _channelProgress = progressPercentage;
  ShowProgress();
}

void ChannelableComponent::ShowProgress() {
  if (const Ref<Animator> animator = indicatorAnimator()) animator->SetFloat("Progress", ChannelProgress());
}

void ChannelableComponent::OnUpdate() {
  if (finish_hazard || !Role::IsConnected()) return;
  if (_channelProgress >= 0.9f) {
    finish_hazard = true;
    _channelProgress = 1;
    LogInfo("CharaterView ChannelableComponent Finish");
    RPC_FinishHazard();
  } else if (IsSpawned() && _channelProgress >= _reportedProgress + kProgressStep) {
    _reportedProgress = _channelProgress;
    RPC_ReportProgress(_channelProgress);
  }
}

void ChannelableComponent::RPC_ReportProgress(float progress) {
  REMOTE_CALL(RPC_ReportProgress, progress);
  if (!IsSpawned() || !IsActiveAndEnabled()) return;
  if (MayReach(RemoteSender(), Position()) && progress > _sharedProgress && progress < 0.9f) _sharedProgress = progress;
}

void ChannelableComponent::OnSharedProgress() {
  if (_sharedProgress > _channelProgress) NoteWork();
  ShowProgress();
}

}  // namespace gearlock

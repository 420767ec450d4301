#include "game/tank/belts/PipeView.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/presentation/effects/SpecialEffects.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(PipeView) {
  FIELDS(conveyorBeltVisual, midAirVisual, blobShadow, breakParticle, fixedParticle, objMaterialController, animator,
         _brokenColor, _warningColor);
  OPERATIONS(Carried, Dropped, Connected, SetHighlight);
  REPLICATED(isMidAirVisualEnabled, _state);
  REMOTE(RPCMidAirStarted, Holder, Everyone);
  REMOTE(RPCMidAirFinished, Holder, Everyone);
  REMOTE(RPCSetBreakVisual, Host, Clients);
  REMOTE(RPCUpdateLightAnimation, Host, Clients);
}

namespace {

constexpr Vector3 kSignPosition{0, 1.51f, -0.58f};
constexpr float kSmokeRate = 10;  // puffs a second

}  // namespace

void PipeView::OnSpawned() {
  pipeAssembler = FindAbove<PipeAssembler>(true);
  ShareState();
  if (IsFollowing()) SetBreakVisual(_state->isBreak, _state->isWarning, true);  // a newcomer has missed the calls
}

void PipeView::OnStart() { _silentUntil = Time::Now() + 1; }

void PipeView::OnLateUpdate() {
  if (!IsFollowing()) return ShareState();
  SetVisualMidAir(isMidAirVisualEnabled, true);
  if (pipeAssembler) pipeAssembler->FollowHost(_state);
}

void PipeView::ShareState() {
  if (!pipeAssembler || !HasStateAuthority()) return;
  if (const NetworkBeltState state = pipeAssembler->StateForClients(); state != *_state) _state = state;
}

void PipeView::Sound(const Ref<GameEvent>& event) const {
  if (Time::Now() >= _silentUntil) RaiseIfSet(event);
}

// In a player's hands.

void PipeView::SetHighlight(bool isHighlighted) {
  if (objMaterialController) objMaterialController->SetHighlight(isHighlighted);
}

void PipeView::Carried() {
  isCurrentlyCarried = true;
  isCurrentlyMidair = false;
  UpdateSign();
  SetShadowOnGround(false);
  Sound(VariableGetter::GetGrabObjectEvent());
}

void PipeView::OnRotate() {
  if (animator) animator->SetTrigger("rotated");
}

void PipeView::Dropped() {
  isCurrentlyCarried = false;
  UpdateSign();
  SetShadowOnGround(!isCurrentlyMidair);
}

void PipeView::Connected() { Sound(VariableGetter::GetConnectedObjectEvent()); }

void PipeView::SetConflicted(bool isConflicted) {
  if (animator) animator->SetBool("conflicted", isConflicted);
}

void PipeView::SetShadowOnGround(bool isGrounded) {
  if (objMaterialController) objMaterialController->SetShadowCasting(isGrounded);
  if (blobShadow) blobShadow->SetActive(!isGrounded);
}

// In the air.

void PipeView::OnMidAirStarted() {
  SetMidAir(true);
  if (HasInputAuthority()) RPCMidAirStarted();
}

void PipeView::OnMidAirFinished() {
  SetMidAir(false);
  if (HasInputAuthority()) RPCMidAirFinished();
}

void PipeView::RPCMidAirStarted() {
  REMOTE_CALL(RPCMidAirStarted);
  SetMidAir(true);
}

void PipeView::RPCMidAirFinished() {
  REMOTE_CALL(RPCMidAirFinished);
  SetMidAir(false);
}

void PipeView::SetMidAir(bool isMidAir) {
  isCurrentlyMidair = isMidAir;
  UpdateSign();
  SetVisualMidAir(isMidAir, false);
  SetShadowOnGround(!isMidAir);
}

void PipeView::SetVisualMidAir(bool isMidAir, bool forceExecute) {
  if (!forceExecute && IsFollowing()) return;
  if (!forceExecute && IsSpawned()) isMidAirVisualEnabled = isMidAir;
  if (conveyorBeltVisual) conveyorBeltVisual->SetActive(!isMidAir);
  if (midAirVisual) midAirVisual->SetActive(isMidAir);
}

void PipeView::SetCritMidair(bool isCrit) {
  isCurrentlyBoosted = isCrit;
  if (animator) animator->SetBool("critMidAir", isCrit);
}

void PipeView::OnReflected() {
  SpecialEffects::Impact(midAirVisual ? midAirVisual->Position() : Position(), 1);
  if (animator) animator->SetTrigger("reflected");
  Sound(VariableGetter::GetObjectReflected());
}

void PipeView::OnLanded() {
  isCurrentlyBoosted ? SpecialEffects::ConveyorLandingCrit(Position()) : SpecialEffects::ConveyorLanding(Position());
  if (animator) animator->SetTrigger("landed");
  Sound(VariableGetter::GetDropObjectHeavyEvent());
}

// Wear.

void PipeView::SetBreakVisual(bool isBreak, bool isWarning, bool isFromNetwork) {
  if (IsFollowing() && !isFromNetwork) return;
  isBroke = isBreak;
  UpdateSign();
  if (breakParticle) breakParticle->SetEmissionRate(isBreak ? kSmokeRate : 0);
  if (objMaterialController)
    objMaterialController->SetColor("_Color", isBreak ? _brokenColor : isWarning ? _warningColor : Color::White());
  if (HasStateAuthority()) RPCSetBreakVisual(isBreak, isWarning);
}

void PipeView::RPCSetBreakVisual(bool isBreak, bool isWarning) {
  REMOTE_CALL(RPCSetBreakVisual, isBreak, isWarning);
  SetBreakVisual(isBreak, isWarning, true);
}

void PipeView::UpdateSign() {
  const bool isShown = isBroke && !isCurrentlyCarried && !isCurrentlyMidair;
  if (isShown && !_brokeWarningSprite) {
    _brokeWarningSprite = Copy(SignTemplate(), {.parent = &GetObject()});
    _brokeWarningSprite->SetLocalPosition(kSignPosition);
  }
  if (_brokeWarningSprite) _brokeWarningSprite->SetActive(isShown);
}

void PipeView::OnRepair() {
  if (!fixedParticle) return;
  fixedParticle->SetActive(false);  // so that it bursts at every repair, not only the first
  fixedParticle->SetActive(true);
}

void PipeView::RPCUpdateLightAnimation(Color color) {
  REMOTE_CALL(RPCUpdateLightAnimation, color);
  if (pipeAssembler) pipeAssembler->UpdateLightAnimationFromRPC(color);
}

}  // namespace gearlock

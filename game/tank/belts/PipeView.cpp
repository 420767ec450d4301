#include "game/tank/belts/PipeView.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(PipeView) {
  FIELDS(conveyorBeltVisual, midAirVisual, blobShadow, breakParticle, fixedParticle, objMaterialController, animator,
         _brokenColor, _warningColor);
  OPERATIONS(Carried, Dropped, Connected, SetHighlight);
  REPLICATED(_state);
}

namespace {

constexpr Vector3 kSignPosition{0, 1.51f, -0.58f};
constexpr float kSmokeRate = 10;  // puffs a second

}  // namespace

void PipeView::OnSpawned() {
  pipeAssembler = FindAbove<PipeAssembler>(true);
  if (pipeAssembler && HasStateAuthority()) _state = pipeAssembler->StateForClients();
}

void PipeView::OnStart() { _silentUntil = Time::Now() + 1; }

void PipeView::OnLateUpdate() {
  if (!pipeAssembler || !IsSpawned()) return;
  if (!HasStateAuthority()) return pipeAssembler->FollowHost(_state);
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
  SetMidAir(false);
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

void PipeView::SetMidAir(bool isMidAir) {
  isCurrentlyMidair = isMidAir;
  UpdateSign();
  SetShadowOnGround(!isMidAir && !isCurrentlyCarried);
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
  if (isCurrentlyBoosted)
    SpecialEffects::ConveyorLandingCrit(Position());
  else
    SpecialEffects::ConveyorLanding(Position());
  if (animator) animator->SetTrigger("landed");
  Sound(VariableGetter::GetDropObjectHeavyEvent());
}

// Wear.

void PipeView::SetBreakVisual(bool isBreak, bool isWarning) {
  isBroke = isBreak;
  UpdateSign();
  if (breakParticle) breakParticle->SetEmissionRate(isBreak ? kSmokeRate : 0);
  if (objMaterialController)
    objMaterialController->SetColor("_Color", isBreak ? _brokenColor : isWarning ? _warningColor : Color::White());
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

}  // namespace gearlock

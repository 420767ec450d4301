#include "game/stage/objects/PillowMonster.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/gameplay/grab/HelpingHandComponent.h"
#include "game/presentation/effects/SpecialEffects.h"

namespace gearlock {

DESCRIBE(PillowMonster) {
  REQUIRES(BoxCollider);
  FIELDS(visualAnimator, sr, spriteIdle, spritePuffed, spriteDeflated, helpinghandComp, puffedDuration,
         deflatedDuration, isRequirePunch);
  REQUIRED(visualAnimator, sr, helpinghandComp);
}

void PillowMonster::OnStart() {
  helpinghandComp->onHelpingHand = {{this, [this](Ref<IHelpinghandable>, float) {
                                       EnterDeflatedState();
                                       return true;
                                     }}};
  if (!isRequirePunch) EnterPuffedState();
}

DamageHitInfo PillowMonster::TryGetDamaged(int, Ref<IDamageSource>) {
  if (currentState == PillowMonsterState::deflated) return DamageHitInfo::ignored;
  EnterPuffedState();
  return DamageHitInfo::success;
}

void PillowMonster::OnUpdate() {
  if (stateTimer > 0) stateTimer -= Time::Delta();
  if (stateTimer > 0) return;
  if (currentState == PillowMonsterState::puffed && isRequirePunch) return EnterDeflatedState();
  if (currentState != PillowMonsterState::deflated || IsHelpinghandableOnTop()) return;
  if (isRequirePunch)
    EnterIdleState();
  else
    EnterPuffedState();
}

void PillowMonster::EnterPuffedState() {
  SpecialEffects::JumpPoof(Position(), 4);
  Enter(PillowMonsterState::puffed, spritePuffed);
  stateTimer = puffedDuration;
  visualAnimator->SetTrigger("inflated");
}

void PillowMonster::EnterDeflatedState() {
  SpecialEffects::JumpPoof(Position(), 4);
  Enter(PillowMonsterState::deflated, spriteDeflated);
  stateTimer = deflatedDuration;
  visualAnimator->SetTrigger("deflated");
}

void PillowMonster::Enter(PillowMonsterState state, const Ref<Sprite>& sprite) {
  currentState = state;
  sr->SetSprite(sprite);
  helpinghandComp->SetActive(state == PillowMonsterState::puffed);
  Find<Collider>()->SetEnabled(state != PillowMonsterState::deflated);
}

bool PillowMonster::IsHelpinghandableOnTop() const {
  const BoxCollider& zone = *helpinghandComp->Find<BoxCollider>();
  return Physics::OverlapBox(Position() + zone.Center(), zone.Size() / 2, zone.GetObject().Rotation())
      .Any([](const Ref<Collider>& each) { return static_cast<bool>(each->Find<IHelpinghandable>()); });
}

}  // namespace gearlock

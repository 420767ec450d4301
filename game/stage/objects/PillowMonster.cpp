/*
 * Runs a three-state cushion. The host or an offline game decides each later change and sends it
 * through RPCEnter, while Enter applies sprite, colliders, timer and effects on the peer it runs
 * on. A hit puffs it up, a helping-hand contact flattens it, and it rises again only when its time
 * is over and nothing is on top.
 */
#include "game/stage/objects/PillowMonster.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/gameplay/grab/HelpingHandComponent.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(PillowMonster) {
  REQUIRES(BoxCollider);
  FIELDS(visualAnimator, sr, spriteIdle, spritePuffed, spriteDeflated, helpinghandComp, puffedDuration,
         deflatedDuration, isRequirePunch);
  REQUIRED(visualAnimator, sr, helpinghandComp);
  REMOTE(RPCEnter, Host, Everyone);
}

void PillowMonster::OnStart() {
  helpinghandComp->onHelpingHand = {{this, [this](Ref<IHelpinghandable>, float) {
                                       // Clients answer true as well but change nothing
                                       // themselves; their state follows with the RPC.
                                       if (Role::IsHostOrOffline()) RPCEnter(PillowMonsterState::deflated);
                                       return true;
                                     }}};
  // Enter is called directly, since each peer runs this start itself and needs no RPC.
  if (!isRequirePunch) Enter(PillowMonsterState::puffed);
}

DamageHitInfo PillowMonster::TryGetDamaged(int, Ref<IDamageSource>) {
  if (currentState == PillowMonsterState::deflated) return DamageHitInfo::ignored;
  // A hit on a cushion that is already puffed enters the state again, which restarts its time.
  if (Role::IsHostOrOffline()) RPCEnter(PillowMonsterState::puffed);
  return DamageHitInfo::success;
}

void PillowMonster::OnUpdate() {
  if (Role::IsClient()) return;
  if (stateTimer > 0) stateTimer -= Time::Delta();
  if (stateTimer > 0) return;
  if (currentState == PillowMonsterState::puffed && isRequirePunch) return RPCEnter(PillowMonsterState::deflated);
  // A flat cushion is held here, frame after frame, while something lies on top. One that needs no
  // punch also stops here when puffed, so time alone doesn't flatten it.
  if (currentState != PillowMonsterState::deflated || IsHelpinghandableOnTop()) return;
  RPCEnter(isRequirePunch ? PillowMonsterState::idle : PillowMonsterState::puffed);
}

void PillowMonster::RPCEnter(PillowMonsterState state) {
  REMOTE_CALL(RPCEnter, state);
  Enter(state);
}

void PillowMonster::Enter(PillowMonsterState state) {
  const bool isPuffed = state == PillowMonsterState::puffed, isFlat = state == PillowMonsterState::deflated;
  currentState = state;
  // Idle gets the flat duration too, which has no effect, because OnUpdate leaves an idle cushion
  // alone.
  stateTimer = isPuffed ? puffedDuration : deflatedDuration;
  sr->SetSprite(isPuffed ? spritePuffed : isFlat ? spriteDeflated : spriteIdle);
  helpinghandComp->SetActive(isPuffed);
  Find<Collider>()->SetEnabled(!isFlat);
  if (state == PillowMonsterState::idle) return;
  SpecialEffects::JumpPoof(Position(), 4);
  visualAnimator->SetTrigger(isPuffed ? "inflated" : "deflated");
}

bool PillowMonster::IsHelpinghandableOnTop() const {
  const BoxCollider& zone = *helpinghandComp->Find<BoxCollider>();
  return Physics::OverlapBox(Position() + zone.Center(), zone.Size() / 2, zone.GetObject().Rotation())
      .Any([](const Ref<Collider>& each) { return static_cast<bool>(each->Find<IHelpinghandable>()); });
}

}  // namespace gearlock

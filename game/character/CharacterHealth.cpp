/*
 * Carries a hero through blows, stagger, knockback, being down and getting up. Health itself lies
 * in variables of the hero, while the timers and flags that decide whether a blow counts are kept
 * here. A blow enters through TryGetDamaged, which asks the state machine for a stagger and passes
 * any loss of health on to TakeWound. The Stagger routine waits out the push and then picks the
 * next state by whether the hero is dead. Reviving waits for time or a friend and calls Revive,
 * and GetUp grants a moment of protection before the hero is idle again. BlinkWhileInvulnerable
 * has to run each frame, as it is what counts iFrameTimer down.
 */
#include "game/character/CharacterHealth.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterSoundView.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/character/aim/CharacterAim.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {
constexpr float kReviveReach = 3;
constexpr float kGetUpDuration = 0.5f;
}  // namespace

int CharacterHealth::maxHealth() const { return _hero->maxHealthVar->Value(); }
void CharacterHealth::SetMaxHealth(int value) { _hero->maxHealthVar->SetValue(value); }
int CharacterHealth::currentHealth() const { return _hero->healthVar->Value(); }

// The value is stored as given, so keeping it between 0 and the maximum is up to the caller. A
// hero without a character variable can lose health like a `Deathable` one.
void CharacterHealth::SetCurrentHealth(int value) {
  if (!_hero->characterVariable || _hero->characterVariable->Deathable) _hero->healthVar->SetValue(value);
}

void CharacterHealth::Heal(int amount) {
  // The sum is capped at the top: 3 of 4 healed by 2 gives 4.
  SetCurrentHealth(std::min(currentHealth() + amount, maxHealth()));
  if (const auto look = _hero->Recolor()) look->Blink({1, 3, 1, 1}, 0.5f);
}

// Taking a hit

DamageHitInfo CharacterHealth::TryGetDamaged(int damage) {
  if (CutsceneExtension::IsCutscenePlaying()) return DamageHitInfo::ignored;  // nobody can step aside now
  // Sent before the tests below, so the other side hears of the blow even if this copy ignores it.
  if (_hero->SendsAsHost()) _hero->characterPosSynch->RPCSendDamageFromHost(damage);
  // Noted even for a blow that is then ignored. GetKnockbacked compares it with the current frame
  // to tell whether a push belongs to a blow.
  _lastHitFrame = Time::FrameCount();
  // Also ahead of the invulnerability test: a blow that costs no health can still cost the item.
  if (Role::IsHostOrOffline()) _hero->Hands().LoseHeldItem();
  if (iFrameTimer > 0 || isInvulnerable) return DamageHitInfo::ignored;
  _hero->TransitionFSM("Stagger");
  // Without the stun set by ExternalStagger the blow succeeds as a stagger and takes no health.
  if (!_isStaggerStunned) return DamageHitInfo::success;

  // Divided as a double and rounded up, so a part of a point costs a whole one: damage 3 at a
  // value of 2 is 1.5 and takes 2.
  const int left = currentHealth() - CeilToInt(static_cast<double>(damage) / _hero->constants->characterHealthValue);
  // What travels is the health left, not the loss, so a copy whose own count has drifted ends up
  // at the same number.
  if (_hero->SendsToPeers()) _hero->characterPosSynch->RPCSendWound(left);
  TakeWound(left);
  return DamageHitInfo::success;
}

void CharacterHealth::TakeWound(int healthLeft) {
  if (const auto voice = _hero->SoundView()) voice->Damaged();
  // The health passed in may be below zero after a heavy blow. With 1 left and a loss of 2 it
  // arrives as -1 and is stored as 0.
  SetCurrentHealth(std::min(std::max(0, healthLeft), maxHealth()));
  _hero->Aim().ExitThrow();
  FreezeForBlow();
  iFrameTimer = _hero->constants->iFrameAttackedDuration;
}

/// Other players' wounds, true or not, hold this game up no more often than blows can fall on a single hero.
void CharacterHealth::FreezeForBlow() {
  // One deadline is shared by all heroes owned elsewhere, so several of them struck at once cause
  // a single freeze. A hero owned here skips the deadline.
  if (!_hero->IsOwnedHere()) {
    if (Time::NowExact() < *_nextFreezeForOthers) return;
    *_nextFreezeForOthers = Time::NowExact() + _hero->constants->iFrameAttackedDuration;
  }
  SpecialEffects::ScreenFreeze(0.1f, 1);
}

void CharacterHealth::BlinkWhileInvulnerable() {
  if (iFrameTimer <= 0) return;
  // The cosine runs from 1 to -1, which makes the grey swing between 0.5 and 1.
  const float grey = (1 - std::cos(iFrameTimer * _hero->constants->iFrameBlinkAnimationSpeed)) * 0.25f + 0.5f;
  // Clamping makes the timer land on exactly 0, which the comparison below relies on. The early
  // return then keeps the contacts from being renewed again in later frames.
  iFrameTimer = std::max(iFrameTimer - Time::Delta(), 0.0f);
  if (const auto look = _hero->Recolor()) look->SetColor(iFrameTimer > 0 ? Color(grey, grey, grey) : Color::White());
  if (iFrameTimer == 0) _hero->StartRoutine(RenewContacts());
}

// Hazards in which the hero still stands report again, and so does ice; one that they leave meanwhile says nothing.
Routine CharacterHealth::RenewContacts() {
  _hero->Movement().SetSlipperyState(false);
  // Holds the switched-off collider for as long as this routine lasts, which is until the next
  // frame.
  Activity blink(*_hero);
  blink.Switch(_hero->CharCollider(), &Collider::SetEnabled, false);
  co_await NextFrame();
}

void CharacterHealth::ExternalStagger() {
  if (!_hero->IsOwnedHere()) return;  // a copy's punch may land where the owner's has missed
  _hero->TransitionFSM("Stagger");
  // The transition may not have led to the staggered state. Setting the stun regardless would let
  // the next blow take health from a hero who isn't staggered.
  if (_hero->IsInState("Staggered")) _hero->Action().Set(this, &CharacterHealth::_isStaggerStunned, true);
}

Routine CharacterHealth::Stagger() {
  if (_hero->SendsToPeers()) _hero->characterPosSynch->RPCSendStagger(_hero->Authority);
  _hero->ExitWeaponAttacking();
  co_await Seconds(_hero->constants->staggerDuration);
  // A push can outlast the stagger. Whether the hero is dead is asked after both, so wounds taken
  // meanwhile count.
  co_await While([this] { return _isKnockedBack; });
  if (_hero->IsDead()) RaiseIfSet(_hero->constants->eventPlayerDead);
  _hero->TransitionFSM(_hero->IsDead() ? "Killed" : "Recover");
}

// The blow has to be dealt before the push and in the same frame, or the owner isn't told of it.
void CharacterHealth::GetKnockbacked(Vector3 knockSpeed) {
  // The push of a blow that the host has dealt: a hero stands where its owner says, so the owner has to feel it.
  if (_hero->SendsAsHost() && !_hero->IsOwnedHere() && _lastHitFrame == Time::FrameCount())
    _hero->characterPosSynch->RPCSendKnockbackFromHost(knockSpeed);
  _hero->StartRoutine(KnockbackCorout(knockSpeed.XZ()));
}

Routine CharacterHealth::KnockbackCorout(Vector2 speed) {
  const Ref<NavMeshAgent> agent = _hero->Find<NavMeshAgent>();
  if (agent->IsEnabled() && agent->IsOnNavMesh()) agent->ResetPath();
  Activity push(*_hero);
  _isKnockedBack = true;
  // Even if others still push: a crowd would never let go of a hero.
  push.AtEnd({this, [this] { _isKnockedBack = false; }});
  _hero->Movement().ToggleAgentMovement(true);
  co_await NextFrame();
  // Read once and used for the whole push, so braking acts along the floor and leaves the vertical
  // speed alone.
  const float rise = agent->Velocity().y, least = _hero->constants->knockbackVelocityMinimum;
  while (speed.Length() > least) {
    // Braking in proportion to speed alone would get ever weaker. The floor takes off at least
    // `least` per frame at 60 frames a second: with a minimum of 0.5 that is 30 per second, or 0.5
    // in each such frame.
    const float braking = std::max(speed.Length() * _hero->constants->knockbackDamping, least * 60);
    speed = MoveTowards(speed, Vector2(), braking * Time::Delta());
    // Has to be added anew each frame, because CharacterMovement empties its buffer when a frame
    // begins.
    _hero->Movement().AddPush({speed.x, rise, speed.y});
    co_await NextFrame();
  }
}

// Down and up again

Routine CharacterHealth::Reviving() {
  const Ref<NavMeshAgent> agent = _hero->Find<NavMeshAgent>();
  _hero->Action().Set(this, &CharacterHealth::isInvulnerable, true);
  agent->SetSpeed(_hero->constants->moveVelocityLimping);
  // The normal speed is copied into the callback now, so that limping ends with this action
  // whichever way it ends.
  _hero->Action().AtEnd({agent.Get(), [agent, speed = _hero->constants->moveVelocity] { agent->SetSpeed(speed); }});
  charReviveTimer = _hero->constants->reviveTimer;
  while (_hero->IsDead() && charReviveTimer > 0 && !IsNearbyCharacterCanRevive()) {
    charReviveTimer -= Time::Delta();
    co_await NextFrame();
  }
  // A timer that has run out gives the full revival health. If a friend came near first, the hero
  // gets up with 1.
  Revive({}, charReviveTimer <= 0);
}

// The friend needs more than 1 health and may be exactly 3 away. They give nothing for this, since
// Reviving names no reviver.
bool CharacterHealth::IsNearbyCharacterCanRevive() const {
  return Crew().Any([this](const Ref<CharacterView>& other) {
    return other != _hero && other->Health().currentHealth() > 1 &&
           Distance(other->Position(), _hero->Position()) <= kReviveReach;
  });
}

void CharacterHealth::Revive(Ref<CharacterView> reviver, bool isTimed) {
  _hero->Find<NavMeshAgent>()->SetEnabled(true);
  _hero->TransitionFSM("Revive");
  if (isTimed || !reviver) return SetCurrentHealth(isTimed ? _hero->constants->characterHealthOnRevive : 1);
  // Whole numbers round the gift down, and the reviver keeps the odd point: of 5 the hero gets 2
  // and the reviver is left with 3.
  const int gift = reviver->Health().currentHealth() / 2;
  SetCurrentHealth(gift);
  reviver->Health().SetCurrentHealth(reviver->Health().currentHealth() - gift);
}

Routine CharacterHealth::GetUp() {
  // The owner's word can come before this copy's own wait is over.
  if (!_hero->IsOwnedHere() && _hero->IsDead()) SetCurrentHealth(_hero->constants->characterHealthOnRevive);
  // Runs apart from isInvulnerable below, so protection can go on after the hero is back on their
  // feet.
  iFrameTimer = _hero->constants->iFramePostRevive;
  _hero->Action().Set(this, &CharacterHealth::isInvulnerable, true);
  co_await Seconds(kGetUpDuration);
  _hero->TransitionFSM("Idle");
}

}  // namespace gearlock

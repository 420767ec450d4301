// How a hero takes and deals blows, gets up again, and is put in place.
#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterSoundView.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/presentation/effects/SpecialEffects.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {
constexpr float kReviveReach = 3;
constexpr float kGetUpDuration = 0.5f;
constexpr float kSpawnDuration = 1;
}  // namespace

// Health

int CharacterView::maxHealth() const { return maxHealthVar->Value(); }
void CharacterView::SetMaxHealth(int value) { maxHealthVar->SetValue(value); }
int CharacterView::currentHealth() const { return healthVar->Value(); }

// The write is dropped without notice if characterVariable is set and not Deathable. Nothing is
// clamped here: GetHealed and TakeWound bring the value into range before they call.
void CharacterView::SetCurrentHealth(int value) {
  if (!characterVariable || characterVariable->Deathable) healthVar->SetValue(value);
}

// Only the upper end is bounded: 4 of 5 healed by 3 gives 5. The answer is true even at full
// health, and the blink plays then too.
bool CharacterView::GetHealed(int heal) {
  SetCurrentHealth(std::min(currentHealth() + heal, maxHealth()));
  if (_recolor) _recolor->Blink({1, 3, 1, 1}, 0.5f);
  return true;
}

// Taking a hit

DamageHitInfo CharacterView::TryGetDamaged(int damage, Ref<IDamageSource>) {
  // Sent before the invulnerability test below, so the other peers also hear of hits that end as
  // ignored.
  if (SendsAsHost()) characterPosSynch->RPCSendDamageFromHost(damage);
  // GetKnockbacked compares this with the current frame to tell the push of a blow from other
  // pushes, so the push has to follow within the same frame.
  _lastHitFrame = Time::FrameCount();
  // An ignored hit still costs the item, because this runs before the test for invulnerability.
  if (Role::IsHostOrOffline()) LoseHeldItem();
  if (iFrameTimer > 0 || isInvulnerable) return DamageHitInfo::ignored;
  TransitionFSM("Stagger");
  // Without the flag the blow counts as a success but takes no health. Stagger() lowers the flag
  // at its end.
  if (!_isStaggerStunned) return DamageHitInfo::success;

  // Rounded up, so that a weak blow still costs something: with a characterHealthValue of 10,
  // damage 5 costs 1 and damage 12 costs 2. The cast keeps the fraction for the rounding. The
  // result may be below 0; TakeWound clamps it.
  const int left = currentHealth() - CeilToInt(static_cast<double>(damage) / constants->characterHealthValue);
  if (SendsToPeers()) characterPosSynch->RPCSendWound(left);
  TakeWound(left);
  return DamageHitInfo::success;
}

// Takes the health that remains and not the damage, so a peer that is told the number ends up with
// the same health whatever it had before.
void CharacterView::TakeWound(int healthLeft) {
  if (_soundView) _soundView->Damaged();
  SetCurrentHealth(std::min(std::max(0, healthLeft), maxHealth()));
  iFrameTimer = constants->iFrameAttackedDuration;
  ExitThrow();
  SpecialEffects::ScreenFreeze(0.1f, 1);
}

void CharacterView::LoseHeldItem() {
  if (!IsHoldingItem()) return;
  _itemGrabber->DropToRandomPosition(true);
  ExitThrow();
  // Only the throwing state is left here. A hero in IdleCarrying is brought back by
  // MatchStateToHands.
  if (IsInState("Throwing")) TransitionFSM("Idle");
}

void CharacterView::BlinkWhileInvulnerable() {
  if (iFrameTimer <= 0) return;
  // The cosine swings between -1 and 1, so the grey runs from 0.5 to 1 and the sprite never goes
  // darker than half.
  const float grey = (1 - std::cos(iFrameTimer * constants->iFrameBlinkAnimationSpeed)) * 0.25f + 0.5f;
  // Clamped to exactly 0, which the two tests below rely on. The next call returns at the top, so
  // the contacts are renewed once for each period of invulnerability.
  iFrameTimer = std::max(iFrameTimer - Time::Delta(), 0.0f);
  if (_recolor) _recolor->SetColor(iFrameTimer > 0 ? Color(grey, grey, grey) : Color::White());
  if (iFrameTimer == 0) StartRoutine(RenewContacts());
}

// Hazards in which the hero still stands report again.
Routine CharacterView::RenewContacts() {
  _collider->SetEnabled(false);
  co_await NextFrame();
  _collider->SetEnabled(true);
}

// Staggers the hero without a wound: this takes no health and starts no iFrameTimer.
void CharacterView::ExternalStagger() {
  if (!IsOwnedHere()) return;  // a copy's punch may land where the owner's has missed
  _isStaggerStunned = true;
  TransitionFSM("Stagger");
}

Routine CharacterView::Stagger() {
  if (SendsToPeers()) characterPosSynch->RPCSendStagger(Authority);
  ExitWeaponAttacking();
  co_await Seconds(constants->staggerDuration);
  // Pushes may outlast staggerDuration. The hero neither falls nor recovers while one of them
  // still moves him.
  co_await While([this] { return _knockbacks.Any([](const Routine& push) { return push.IsRunning(); }); });
  _isStaggerStunned = false;
  // Asked only after both waits, so what has happened to the hero during the stagger counts as
  // well.
  if (IsDead()) RaiseIfSet(constants->eventPlayerDead);
  TransitionFSM(IsDead() ? "Killed" : "Recover");
}

void CharacterView::GetKnockbacked(Vector3 knockSpeed, Ref<IDamageSource>) {
  // The push of a blow that the host has dealt: a hero stands where its owner says, so the owner has to feel it.
  if (SendsAsHost() && !IsOwnedHere() && _lastHitFrame == Time::FrameCount())
    characterPosSynch->RPCSendKnockbackFromHost(knockSpeed);
  // Pushes that are over are cleared out before the new one joins. Several may run at once, and
  // their speeds add up in agentVelocityBuffer.
  _knockbacks.RemoveWhere([](const Routine& push) { return !push.IsRunning(); });
  _knockbacks.Add(StartRoutine(KnockbackCorout(knockSpeed.XZ())));
}

Routine CharacterView::KnockbackCorout(Vector2 speed) {
  if (_agent->IsEnabled() && _agent->IsOnNavMesh()) _agent->ResetPath();
  ToggleAgentMovement(true);
  co_await NextFrame();
  // The vertical speed is read once, after the agent has been switched on and a frame has passed,
  // and is then held for the whole push.
  const float rise = _agent->Velocity().y, least = constants->knockbackVelocityMinimum;
  while (speed.Length() > least) {
    // The push fades in proportion to its speed, but by at least the minimum in each frame, so it
    // comes to an end. With damping 5, minimum 0.5 and frames of 0.02 s, 10 drops by 1 to 9, while
    // 4 drops by 0.5 and not by 0.4.
    speed =
        MoveTowards(speed, Vector2(), std::max(least, speed.Length() * constants->knockbackDamping * Time::Delta()));
    agentVelocityBuffer.Add({speed.x, rise, speed.y});
    co_await NextFrame();
  }
}

// Down and up again

Routine CharacterView::Reviving() {
  // Stays set when this routine ends. GetUp is what clears it, and it also undoes the limping
  // speed.
  isInvulnerable = true;
  charReviveTimer = constants->reviveTimer;
  _agent->SetSpeed(constants->moveVelocityLimping);
  // Three things end the wait: health from elsewhere, the timer, or a friend in reach. Only a
  // timer that has run out makes it a timed revival.
  while (IsDead() && charReviveTimer > 0 && !IsNearbyCharacterCanRevive()) {
    charReviveTimer -= Time::Delta();
    co_await NextFrame();
  }
  Revive(charReviveTimer <= 0);
}

bool CharacterView::IsNearbyCharacterCanRevive() const {
  // A friend needs more than 1 health, because Revive gives away half rounded down, and half of 1
  // would be nothing.
  return _playerCharacterSet->items.Any([this](const Ref<CharacterView>& other) {
    return other && other != this && other->currentHealth() > 1 &&
           Distance(other->Position(), Position()) <= kReviveReach;
  });
}

void CharacterView::Revive(Ref<CharacterView> reviver, bool isTimed) {
  _agent->SetEnabled(true);
  TransitionFSM("Revive");
  // A timed revival gives characterHealthOnRevive, even with a friend at hand. One that is neither
  // timed nor has a reviver gives 1.
  if (isTimed || !reviver) return SetCurrentHealth(isTimed ? constants->characterHealthOnRevive : 1);
  // Health is shared and not created: a reviver with 5 gives 2 and keeps 3. The odd point stays
  // with the reviver.
  const int gift = reviver->currentHealth() / 2;
  SetCurrentHealth(gift);
  reviver->SetCurrentHealth(reviver->currentHealth() - gift);
}

Routine CharacterView::GetUp() {
  // The owner's word can come before this copy's own wait is over.
  if (!IsOwnedHere() && IsDead()) SetCurrentHealth(constants->characterHealthOnRevive);
  // Two protections overlap: isInvulnerable covers the half second of getting up, and iFrameTimer,
  // which BlinkWhileInvulnerable counts down, may last beyond it.
  iFrameTimer = constants->iFramePostRevive;
  _agent->SetSpeed(constants->moveVelocity);
  isInvulnerable = true;
  co_await Seconds(kGetUpDuration);
  isInvulnerable = false;
  TransitionFSM("Idle");
}

// Dealing blows

void CharacterView::LightAttack() { _weapon->Attack({}, DamageSourceType::Normal); }
void CharacterView::HeavyAttack() { _weapon->TryHeavyAttack(); }
void CharacterView::ExitWeaponAttacking() { _weapon->Stop(); }
DamageSourceType CharacterView::GetSourceType() { return _weapon->GetDamageType(); }

void CharacterView::UpdateSwingAnimation(const WeaponSwing& swing) {
  // Turns the hero to where the stick points before the swing is shown. Without input he strikes
  // the way he faces.
  UpdateDirectionFromInput();
  // A swing need not fill all five slots. A slot without a clip is skipped and keeps the clip it
  // had.
  for (const auto& [slot, clip] : {std::pair{"c_attack_b", swing.backSwing},
                                   {"c_attack_f", swing.forwardSwing},
                                   {"c_attack_s", swing.sideSwing},
                                   {"c_attack_bs", swing.sideBackSwing},
                                   {"c_attack_fs", swing.sideFrontSwing}})
    if (clip) OverrideAnimatorClip(slot, clip);
  UpdateAnimator();
  SetAnimatorBool("isAttack", true);
  SetAnimatorTrigger("Combo");
}

// Only the animator stands still: movement and the hero's timers run on.
Routine CharacterView::HitStop(float seconds) {
  animator()->SetEnabled(false);
  co_await Seconds(seconds);
  animator()->SetEnabled(true);
}

Routine CharacterView::ExternalAttackCommand() {
  TransitionFSM("Attack");
  // Lets a caller wait for the whole attack, as the routine ends only when the machine is in Idle.
  co_await Until([this] { return IsInState("Idle"); });
}

// Being put in place

bool CharacterView::Warp(Vector3 position) {
  SetEnabled(true);
  bool isOnMesh = _agent->IsEnabled() && _agent->Warp(position);
  // The agent refuses when it is off or finds no mesh at the place. The hero is then set there by
  // hand, and ReturnToMesh looks for mesh close by.
  if (!isOnMesh) {
    SetPosition(position);
    isOnMesh = ReturnToMesh();
  }
  if (isOnMesh) {
    ToggleAgentMovement(true);
  } else {
    // With no mesh in reach the agent can't hold the hero, so the body is handed to physics and
    // falls.
    _agent->SetEnabled(false);
    _rb->SetIsKinematic(false);
  }
  if (SendsToPeers()) characterPosSynch->RPCWarp(Authority, position);
  return isOnMesh;
}

void CharacterView::ShrinkAndGrow(float shrinkSeconds, float growSeconds) {
  if (SendsToPeers()) characterPosSynch->RPCShrinkAndGrow(Authority, shrinkSeconds, growSeconds);
  _resizing.Stop();
  if (IsActiveAndEnabled()) _resizing = StartRoutine(Resize(shrinkSeconds, growSeconds));
}

Routine CharacterView::Resize(float shrinkSeconds, float growSeconds) {
  constexpr float kSpeck = 0.01f;  // a body of no size can't be placed
  for (float time = 0; time < shrinkSeconds + growSeconds; time += Time::Delta()) {
    // With 0.5 s for each half, the size is 0.5 at 0.25 s, 0 at 0.5 s and 0.5 again at 0.75 s. The
    // floor below replaces the 0.
    const float size = time < shrinkSeconds ? 1 - time / shrinkSeconds : (time - shrinkSeconds) / growSeconds;
    GetObject().SetLocalScale(Vector3::One() * std::max(size, kSpeck));
    co_await NextFrame();
  }
  // The last pass of the loop stops just short of full size, so it is set outright.
  GetObject().SetLocalScale(Vector3::One());
}

void CharacterView::InitialWarp(Vector3 position) {
  SetEnabled(true);
  // Unlike Warp, this has no second way: with the agent off, the hero stays where he is and the
  // peers are told nothing.
  if (!_agent->IsEnabled()) return;
  _agent->Warp(position);
  SetPosition(position);
  ToggleAgentMovement(true);
  if (SendsToPeers()) characterPosSynch->RPCInitialWarp(Authority, position);
}

Routine CharacterView::IESpawn() {
  ToggleInput(false);
  co_await Seconds(kSpawnDuration);
  // Input comes back before the Idle event, so the hero can be steered as soon as he is idle.
  ToggleInput(true);
  TransitionFSM("Idle");
}

}  // namespace gearlock

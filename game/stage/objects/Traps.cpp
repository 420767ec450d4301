/*
 * Holds hazards that act through trigger callbacks or a helping hand. The icicle and the vent
 * change phase by RPCs from the host or an offline game, so that the peers go through the same
 * phases. The beam moves by each peer's own clock, which the host's RPC sets back to zero at each
 * new round. The slippery ground needs no network and only sets a state on the hero's movement.
 */
#include "game/stage/objects/Traps.h"

#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Tween.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/core/util/GlobalFunction.h"
#include "game/gameplay/grab/HelpingHandComponent.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {

void Flash(const SceneObject& part) {
  const auto mesh = part.FindBelow<MeshRenderer>();
  if (!mesh) return;
  const auto glow = [mesh](Color color) { mesh->OwnValues().SetColor("_EmissionColor", color); };
  Tween::To(
      mesh, [] { return Color::White(); }, glow, Color::Black(), 0.5f);
}

}  // namespace

DESCRIBE(IcicleTrap) {
  REQUIRES(BoxCollider);
  FIELDS(_trapBase, _trapSpike, _spikeHeight, _anticipation, _sustain, _cooldown, _damagePerHit, _onStrike);
  REQUIRED(_trapBase, _trapSpike);
  REMOTE(RPCSetOff, Host, Everyone);
}

void IcicleTrap::OnTriggerEntered(Collider& other) {
  // The flag covers the whole cycle. Without it, somebody met by the trigger when it comes back on
  // for the strike would set off another cycle.
  if (Role::IsHostOrOffline() && !_isFlameTriggered && other.FindBelow<IDamageable>()) RPCSetOff();
}

void IcicleTrap::RPCSetOff() {
  REMOTE_CALL(RPCSetOff);
  _cycle.Stop();  // a guest's last one may end a little later than the host's
  _cycle = StartRoutine(Cycle());
}

Routine IcicleTrap::Cycle() {
  const Ref<Collider> trigger = Find<Collider>();
  // This Activity lasts through the cooldown, the inner one only for the strike. Between them the
  // trigger is off while the spike waits, on while it strikes, off as it sinks and on again at the
  // end.
  Activity cycle(*this);
  cycle.Set(this, &Self::_isFlameTriggered, true);
  cycle.Switch(trigger, &Collider::SetEnabled, false);
  cycle.Switch(_trapSpike, &SceneObject::SetActive, true);
  Flash(*_trapBase);
  // With a height of 2 the spike starts at -2, peeks out to -1.6 and then jumps to 0 for the
  // strike.
  _trapSpike->SetLocalPosition({0, -_spikeHeight, 0});
  const Tween peek = Tween::LocalPositionY(_trapSpike, -0.8f * _spikeHeight, _anticipation).SetEase(Ease::OutSine);
  co_await Seconds(_anticipation);

  // A peek still running would pull the spike away from the place it is given below.
  peek.Kill();
  Activity strike(*this);
  strike.Set(this, &Self::_isFlameOn, true);
  strike.Switch(trigger, &Collider::SetEnabled, true);
  damagedDamageables.Clear();
  Flash(*_trapSpike);
  _trapSpike->SetLocalPosition({});
  _trapBase->SetLocalScale({1, 1.5f, 1});
  Tween::ScaleY(_trapBase, 1, 0.5f).SetEase(Ease::OutExpo);
  _onStrike();
  co_await Seconds(_sustain);

  strike.End();
  Tween::LocalPositionY(_trapSpike, -_spikeHeight, _cooldown / 2).SetEase(Ease::InSine);
  co_await Seconds(_cooldown);
}

void IcicleTrap::OnTriggerInside(Collider& other) {
  const Ref<IDamageable> victim = _isFlameOn ? other.FindBelow<IDamageable>() : nullptr;
  if (!victim || damagedDamageables.Contains(victim)) return;
  // Somebody whose hit didn't succeed isn't listed, so the next call tries again while the strike
  // lasts. The victim is tested once more because the blow may have destroyed it.
  if (victim->TryGetDamaged(_damagePerHit, this) != DamageHitInfo::success || !victim) return;
  damagedDamageables.Add(victim);
  GlobalFunction::ApplyKnockback(victim, &GetObject(), 1);
}

DESCRIBE(HelpingHandTrap) {
  FIELDS(_delay, _duratation, _ps, _hHComp);
  REQUIRED(_ps, _hHComp);
  REMOTE(RPCSwitch, Host, Everyone);
}

void HelpingHandTrap::OnStart() {
  // On a client the answer is false and nothing is tossed.
  _hHComp->onHelpingHand +=
      {this, [](Ref<IHelpinghandable> target, float) { return Role::IsHostOrOffline() && target->TossedUpward(); }};
}

void HelpingHandTrap::OnUpdate() {
  t += Time::Delta();
  // Each peer counts time, but a client never switches by itself. The RPC also clears its count,
  // so differences between clocks don't add up.
  if (Role::IsHostOrOffline() && t >= (isOn ? _duratation : _delay)) RPCSwitch(!isOn);
}

void HelpingHandTrap::RPCSwitch(bool isBlowing) {
  REMOTE_CALL(RPCSwitch, isBlowing);
  t = 0;
  isOn = isBlowing;
  _ps->SetEmissionEnabled(isOn);
  _hHComp->SetActive(isOn);
}

DESCRIBE(LazerTrapTest) {
  FIELDS(movement, moveTime, isYoyo);
  REMOTE(RPCSetOut, Host, Clients);
}

void LazerTrapTest::OnUpdate() {
  // Also keeps the division below from meeting zero.
  if (moveTime <= 0) return;
  // With a yoyo the time runs from 0 to 2, and PingPong turns 1.5 into 0.5, halfway back. Without
  // one it wraps at 1, which is the jump to the start.
  const float before = std::exchange(currentTime, Repeat(currentTime + Time::Delta() / moveTime, isYoyo ? 2 : 1));
  // A smaller value than before means that the time has wrapped, so the host calls the clients
  // once a round.
  if (currentTime < before && Role::IsHost()) RPCSetOut();
  SetPosition(initialPosition + movement * PingPong(currentTime, 1));
}

void LazerTrapTest::RPCSetOut() {
  REMOTE_CALL(RPCSetOut);
  currentTime = 0;
}

void LazerTrapTest::OnTriggerEntered(Collider& other) {
  if (const Ref<IDamageable> victim = other.FindBelow<IDamageable>()) victim->TryGetDamaged(1);
}

DESCRIBE(SlipperyGround) {}

/// Not only on entering: stepping from one patch to the next leaves the first last.
void SlipperyGround::OnTriggerInside(Collider& other) {
  if (const auto hero = other.Find<CharacterView>()) hero->Movement().SetSlipperyState(true);
}

void SlipperyGround::OnTriggerLeft(Collider& other) {
  if (const auto hero = other.Find<CharacterView>()) hero->Movement().SetSlipperyState(false);
}

}  // namespace gearlock

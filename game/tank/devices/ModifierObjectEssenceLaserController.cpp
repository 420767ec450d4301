/*
 * Turns defeats into laser shots. The host or an offline game reports where a boarder fell, an
 * essence flies from there to the device, and its arrival adds a charge. ShootAll then spends the
 * charges one by one, and raises eventLaserShot with the damage for each.
 */
#include "game/tank/devices/ModifierObjectEssenceLaserController.h"

#include "engine/net/Describe.h"
#include "engine/tween/Ease.h"
#include "game/core/events/TypedEvents.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {

constexpr float kAbsorbTime = 1, kShootTimeWindup = 0.5f, kShootCooldown = 0.5f;  // seconds
constexpr float kArcHeight = 3;

// The height peaks halfway, 3 above the mean of both ends: from height 0 to 2 the top is 4, where
// the two halves meet at share 0.5. The rest of the path starts slowly and speeds up.
Vector3 OnArc(const Vector3& from, const Vector3& to, float share) {
  const float top = (from.y + to.y) / 2 + kArcHeight;
  Vector3 point = from + (to - from) * Evaluate(Ease::InCirc, share);
  point.y = share < 0.5f ? Lerp(from.y, top, Evaluate(Ease::InOutCirc, share * 2))
                         : Lerp(top, to.y, Evaluate(Ease::InCirc, share * 2 - 1));
  return point;
}

}  // namespace

using EssenceLaser = ModifierObjectEssenceLaserController;

DESCRIBE(ModifierObjectEssenceLaserController) {
  FIELDS(damageDealt, absorbParticlePrefab, absorbTransform, testCharge, testShoot, eventLaserShot, _onRecharge);
  REQUIRED(absorbParticlePrefab, absorbTransform, testCharge, testShoot, eventLaserShot);
  OPERATIONS(OnEnemyDefeated, AddCharge, EventGameOver);
  REMOTE(RPCEnemyDefeat, Host, Everyone);
}

void EssenceLaser::OnEnemyDefeated(Ref<SceneObject> enemy) {
  // The game's end is checked only here, so essence already in flight still brings its charge.
  if (Role::IsHostOrOffline() && !_isOver) RPCEnemyDefeat(enemy->Position());
}

void EssenceLaser::RPCEnemyDefeat(Vector3 pos) {
  REMOTE_CALL(RPCEnemyDefeat, pos);
  RaiseIfSet(_onRecharge);
  StartRoutine(Absorb(pos));
}

Routine EssenceLaser::Absorb(Vector3 from) {
  const Ref<SceneObject> essence =
      Copy(absorbParticlePrefab, {.parent = &GetObject(), .position = from, .rotation = Quaternion(), .active = true});
  for (float t = 0; t < kAbsorbTime; t += Time::Delta()) {
    // The goal is read anew each frame, so the essence follows a device that moves.
    essence->SetPosition(OnArc(from, absorbTransform->Position(), t / kAbsorbTime));
    co_await NextFrame();
  }
  Destroy(essence);
  AddCharge();
}

void EssenceLaser::AddCharge() {
  ++charge;
  // While a volley runs, the new charge is only counted; the loop in ShootAll picks it up.
  if (isReadyToAttack) StartRoutine(ShootAll());
}

Routine EssenceLaser::ShootAll() {
  // Cleared before the first wait, so that two volleys can't run at once. Each shot takes 0.5
  // seconds before and 0.5 after, so three charges last about three seconds.
  isReadyToAttack = false;
  while (charge > 0) {
    --charge;
    testCharge->SetActive(true);
    co_await Seconds(kShootTimeWindup);
    testCharge->SetActive(false);
    testShoot->SetActive(true);
    eventLaserShot->Raise(damageDealt);
    co_await Seconds(kShootCooldown);
    testShoot->SetActive(false);
  }
  isReadyToAttack = true;
}

}  // namespace gearlock

#pragma once
#include "game/tank/devices/Device.h"

namespace engine {
class Rigidbody;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// Rises, roams, then dives at where its target stood at the launch. Its blast hurts whatever is near, heroes too.
/// Every peer flies it; the host says where it bursts.
class ModifierObjectDamageMitigationHomingRocket : public Device {
  ENGINE_CLASS(ModifierObjectDamageMitigationHomingRocket, Device)

 public:
  /// Without a target it flies off.
  void ShootTo(Ref<SceneObject> target, int damage, Vector3 frompos);

 private:
  void Rpc_BroadcastShoot(Vector3 pos, int damage, Vector3 frompos);
  Routine Flight(Vector3 point, Vector3 from);
  Routine Roam(Vector3 point);
  float RoamingDirection(float coordinate) const;
  void Head(const Vector3& direction, float speed);
  void OnTriggerEntered(Collider& other) override;
  void Rpc_Explode(Vector3 position, bool hasHit);

  float turningSpeed = 0;
  float takeOffDuration = 0, wanderDuration = 0, changeDirectionEvery = 0, maximumLifetime = 0;  // seconds
  float rocketVelocity = 0;  // three times in the dive
  float optimalHeight = 0;
  Ref<SceneObject> visual;  // drawn pointing up
  Ref<Rigidbody> rb;
  Ref<SceneObject> explosion;
  Ref<GameEvent> rocketLaunched, rocketChaseCharacter, rocketExploded, _rocketHit;

  int damageDealth = 0;
  bool _hasExploded = false;
};

}  // namespace gearlock

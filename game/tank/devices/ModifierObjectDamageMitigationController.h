/*
 * A tank device that is set off by a punch or by scrap and then rests for a cooldown. The resting
 * state is one flag that changes here by way of SetCooldown, and other components read it but
 * can't set it.
 */
#pragma once
#include "game/tank/devices/Device.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

class EnemySet;
class GameEvent;
class GrabableAbsorber;
class GrabableComponent;
class ModifierObjectDamageMitigationHomingRocket;

/// The rocket launcher. Hit or fed, it fires a volley at the boarders.
class ModifierObjectDamageMitigationController : public Device {
  ENGINE_CLASS(ModifierObjectDamageMitigationController, Device)

 public:
  // PunchPrompt asks this for a launcher above it, and reports no interaction while it is true.
  bool IsOnCooldown() const { return isOnCooldown; }
  void OnPunched();
  void OnReceiveScrap(Ref<GrabableComponent> scrap);

 private:
  // Passes the flag's own value, false by default, through the setter, so that the first state
  // takes the same path as later ones.
  void OnStart() override { SetCooldown(isOnCooldown); }
  void RpcShootToServer();
  void Rpc_Activate();
  Routine Activation();
  Routine Volley();
  void ShootRocket(Ref<SceneObject> target);
  void SetCooldown(bool isCoolingDown);

  int damageDealt = 5;
  int numOfShootPerActivation = 7;
  float delayBetweenShot = 0.2f, windupDuration = 0, windownDuration = 0, cooldownDuration = 0;  // seconds
  Ref<EnemySet> enemySet;
  Ref<ModifierObjectDamageMitigationHomingRocket> rocketPrefab;
  List<Ref<SceneObject>> shootSources;  // used in turn
  Ref<Animator> _animator;              // flags isReady, isAction; trigger shoot
  Ref<Image> imageCooldownFill;
  float cooldownMinFill = 0, cooldownMaxFill = 1;
  Color fillColorCooldown, fillColorReady;
  Ref<GameEvent> activationStarted, activationEnded;
  Ref<GrabableAbsorber> _compGrabableAbsorber;

  int lastShootHole = 0;
  bool isOnCooldown = false;
  Routine _activation;
};

}  // namespace gearlock

#pragma once
#include "game/enemy/bosses/BossScript.h"
#include "game/replication/mirrors/ViewMirror.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

class EnemyBehaviour;
class SpecialAttackDroneController;
class SuperArmor;

struct NetworkEnemyAnimatorState {
  float xDirAbs = 0, zDir = 0, ySpeed = 0, staggerRemaining = 0;
  int flags = 0;  // a bit for each of the bools

  bool operator==(const NetworkEnemyAnimatorState&) const = default;
  ENGINE_STRUCT(NetworkEnemyAnimatorState, xDirAbs, zDir, ySpeed, staggerRemaining, flags)
};

struct NetworkEnemyPart {
  bool isActive = false;
  Vector3 position, scale;

  bool operator==(const NetworkEnemyPart&) const = default;
  ENGINE_STRUCT(NetworkEnemyPart, isActive, position, scale)
};

/// One of the host's enemies, from its take-off to its death. The mirror's template builds on the enemy's own, whose
/// first child turns and whose second is the picture.
class EnemySyncController : public ViewMirror {
  ENGINE_CLASS(EnemySyncController, ViewMirror)

 private:
  void OnWake() override;
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;
  bool HasEnded(const SceneObject& listened) const override;
  void ReadPlace(const SceneObject& view);
  void ShowPlace(SceneObject& view);
  void SyncParts(SceneObject& view);
  void SyncAnimator();
  void ReadFight();
  void ShowFight();
  void Rpc_BroadcastAbsorbing();

  // What the host's channels sound like there.
  std::string _appearSound = "Enemy Appears", _deathSound = "Enemy Down";

  Replicated<Vector3> HostPosition;
  Replicated<Vector3> HostScale;  // both are zero while the enemy is on its way
  Replicated<Vector3> HostRotation, HostVisualScale, HostVisualScale2;
  Replicated<List<NetworkEnemyPart>> HostParts;
  Replicated<NetworkEnemyAnimatorState> State;
  Replicated<Color> HostTint{Color::White()};
  Replicated<int> HostHealth, HostMaxHealth, HostWarnings;
  Replicated<int> HostArmors;  // a bit for each armour that staggers attackers
  Replicated<bool> HostIsBoss;
  Replicated<bool> HostIsInReach, HostIsInTheWay;  // for punches; of whoever walks
  Replicated<bool> HostRepelsPunches;
  Replicated<float> ImageFillDroneValue;
  Replicated<std::string> HostDroneShot;
  Replicated<BossPose> HostPose;

  Ref<EnemyBehaviour> enemyBehaviour;
  Ref<Animator> animator;
  Ref<Image> _droneBar;
  Ref<SpecialAttackDroneController> _drone;
  Ref<BossScript> _boss;
  List<Ref<SceneObject>> _parts;
  List<Ref<SuperArmor>> _armors;
  bool _isAboard = false;             // as shown on this client
  std::optional<int> _shownWarnings;  // none before the first look
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"
#include "game/enemy/ICustomEnemyBehaviour.h"

namespace gearlock {

class BossHealthUI;

/// Base of what makes an enemy a boss; it belongs on a child of the enemy. On a mirror it only keeps the health bar.
class BossScript : public Component, public IBossBehaviour {
  ENGINE_CLASS(BossScript, Component)

 public:
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  /// Whether this is the enemy that fights, and not a mirror.
  bool IsFighting() const;
  /// Cracks the ground, and hits the heroes within `reach` along x and z.
  void Slam(int damage, float reach, float crackScale);

  Ref<EnemyBehaviour> _main;
  Ref<BossHealthUI> bossUI;
};

}  // namespace gearlock

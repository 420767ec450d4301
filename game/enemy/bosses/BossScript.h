#pragma once
#include "game/core/Core.h"
#include "game/enemy/ICustomEnemyBehaviour.h"

namespace gearlock {

class BossHealthUI;

/// What a boss shows beyond an ordinary enemy. Clips and gauges go by the boss's own numbers, where 0 is none yet.
struct BossPose {
  int slams = 0;  // so far
  float crackScale = 0;
  int action = 0, loop = 0;
  int gauge = 0;  // the one that is filling
  float gaugeSeconds = 0;

  bool operator==(const BossPose&) const = default;
  ENGINE_STRUCT(BossPose, slams, crackScale, action, loop, gauge, gaugeSeconds)
};

/// Base of what makes an enemy a boss; it belongs on a child of the enemy. On a mirror it only keeps the health bar and
/// shows the host's pose.
class BossScript : public Component, public IBossBehaviour {
  ENGINE_CLASS(BossScript, Component)

 public:
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  BossPose Pose() const { return _pose; }
  void SetPose(BossPose pose) { ShowPose(std::exchange(_pose, pose)); }

 protected:
  void OnWake() override;
  void OnLateUpdate() override;
  /// Shows what has changed.
  virtual void ShowPose(const BossPose& before);
  /// Whether this is the enemy that fights, and not a mirror.
  bool IsFighting() const;
  /// Cracks the ground, and hits the heroes within `reach` along x and z.
  void Slam(int damage, float reach, float crackScale);

  Ref<EnemyBehaviour> _main;
  Ref<BossHealthUI> bossUI;
  BossPose _pose;
};

}  // namespace gearlock

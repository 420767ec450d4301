#pragma once
#include "game/enemy/bosses/BossScript.h"

namespace gearlock {

struct BossHealthDropAction {
  float hpPercentage = 0;  // 0 to 100
  WiredEvent<> onHpDrop;
  ENGINE_STRUCT(BossHealthDropAction, hpPercentage, onHpDrop)
};

/// Does things as the boss's health falls: each once, in order, and one a frame.
class EnemyBossBehaviour : public BossScript {
  ENGINE_CLASS(EnemyBossBehaviour, BossScript)

 protected:
  void OnUpdate() override;

 private:
  List<BossHealthDropAction> hpDropActions;
  int hpDropProgressIdx = 0;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankVariable;

/// Makes the battle scene ready for a duel, and says how that opens. A scene that is started by itself finds its tank
/// slots empty and gets a sparring partner.
class TankBattleInitiator : public Component {
  ENGINE_CLASS(TankBattleInitiator, Component)

 public:
  void Init();

 private:
  void OnWake() override;

  Ref<TankVariable> defaultEnemyTank;
  WiredEvent<> _onIntroWanted;  // from Init, when the players have met a real opponent on their way

  bool _isSparring = false;
};

}  // namespace gearlock

#include "engine/object/Describe.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/battle/view/TankView.h"

namespace gearlock {

/// Beside a tank view: shows how hard the encounter is.
class TankUIAuraView : public BaseView {
  ENGINE_CLASS(TankUIAuraView, BaseView)

 public:
  void CheckIsHard() { Find<TankView>()->SetHardAura(BattleStateVariable::Get()->DifficultyAddition()); }
};

DESCRIBE(TankUIAuraView) { OPERATIONS(CheckIsHard); }

}  // namespace gearlock

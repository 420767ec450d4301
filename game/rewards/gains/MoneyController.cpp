#include "game/rewards/gains/MoneyController.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"

namespace gearlock {

DESCRIBE(MoneyController) { OPERATIONS(CheckMissionMoney, EmptyPurse); }

void MoneyController::CheckMissionMoney() {
  const int money = MissionData::Current().MoneyStart();
  if (money > 0) MoneyRegulator().AddMoney(money);
}

void MoneyController::EmptyPurse() { MoneyRegulator().SetMoney(0); }

}  // namespace gearlock

/*
 * Passes the current mission's start money to the regulator, skipping zero and negative amounts;
 * every call of CheckMissionMoney adds it again.
 */
#include "game/rewards/gains/MoneyController.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"

namespace gearlock {

DESCRIBE(MoneyController) { OPERATIONS(CheckMissionMoney); }

void MoneyController::CheckMissionMoney() {
  const int money = MissionData::Current().MoneyStart();
  if (money > 0) MoneyRegulator().AddMoney(money);
}

}  // namespace gearlock

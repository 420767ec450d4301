/*
 * Adds the current mission's starting money to what is already there, or sets the money to zero.
 * Without a mission or a positive starting sum nothing is added. CheckMissionMoney keeps no record
 * of having paid, so each call adds the sum again.
 */
#include "game/presentation/gains/MoneyController.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(MoneyController) { OPERATIONS(CheckMissionMoney, EmptyPurse); }

void MoneyController::CheckMissionMoney() {
  const Shared<MissionData> mission = VariableGetter::GetCurrentMission()->Mission;
  if (mission && mission->MoneyStart() > 0) MoneyRegulator().AddMoney(mission->MoneyStart());
}

void MoneyController::EmptyPurse() { MoneyRegulator().SetMoney(0); }

}  // namespace gearlock

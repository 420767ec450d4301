#include "game/mainmenu/expedition/ExpeditionModels.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankPartCollector.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

DESCRIBE(ExpeditionExtension) { FIELDS(_baseMoney, _chanceIncrementPerBaseMoney, _bonusChanceEachFailure); }

static float ChanceFor(int invested) {
  const Ref<ExpeditionExtension> odds = ExpeditionExtension::Get();
  return odds->GetChance(invested) + odds->BonusChance(SaveGameExpedition::Get()->GetFailedTimes());
}

ExpeditionTransferModel::ExpeditionTransferModel() : CurrentPurseMoney(MoneyRegulator().GetStockedMoney()) {}

bool ExpeditionTransferModel::HasPartsToFind() {
  return !SaveGameTankDiscoveryVariable::Get()->GetTankList(false).IsEmpty();
}

Ref<TankVariable> ExpeditionTransferModel::WantedTank() {
  const Map<std::string, int> parts = SaveGameTankDiscoveryVariable::Get()->GetDictionaryTankNameToPartCount();
  const List<std::string> owned = SaveGameTankDiscoveryVariable::Get()->GetTankList(true);
  Ref<TankVariable> wanted;
  int most = -2;
  for (const Ref<TankVariable>& tank : TankVariableDatabase::instance()->AllUnlockableTanks()) {
    const int* gained = parts.Find(tank->GetID());
    const int rank = gained ? *gained : -1;
    if (owned.Contains(tank->GetID()) || rank <= most) continue;
    wanted = tank;
    most = rank;
  }
  return wanted;
}

bool ExpeditionTransferModel::TransferMoney(int amount) {
  if (!HasPartsToFind()) return false;
  const int room = std::min(CurrentPurseMoney, ExpeditionExtension::Get()->GetMaxInvestment() - CurrentInvestedMoney);
  const int moved = Clamp(amount, -CurrentInvestedMoney, room);
  if (moved == 0) return false;
  CurrentPurseMoney -= moved;
  CurrentInvestedMoney += moved;
  SetDirty();
  return true;
}

float ExpeditionTransferModel::GetChance() const { return std::min(ChanceFor(CurrentInvestedMoney), 100.0f); }

void ExpeditionTransferModel::Invest() {
  if (CurrentInvestedMoney <= 0 || SaveGameExpedition::Get()->IsStartedExpedition()) return;
  MoneyRegulator().SetStockMoney(CurrentPurseMoney);
  SaveGameExpedition::Get()->StartExpedition(CurrentInvestedMoney, PROGRESS_LENGTH);
  ExpeditionExtension::GetUpdateTrigger()->Raise();
}

ExpeditionClaimModel::ExpeditionClaimModel() {
  const Ref<SaveGameExpedition> expedition = SaveGameExpedition::Get();
  const float chance = ChanceFor(expedition->GetInvestedMoney());
  const bool isLucky = expedition->IsTriedClaim() ? expedition->GetTriedClaimResult()
                                                  : chance >= 100 || Random::Current().Range(0.0f, 100.0f) < chance;
  const List<std::string> missing = SaveGameTankDiscoveryVariable::Get()->GetTankList(false);
  if (isLucky && !missing.IsEmpty()) SelectedTank = TankVariable::Get(RandomItem(missing));
  expedition->TryClaim(IsSuccess());
  ExpeditionExtension::GetUpdateTrigger()->Raise();
}

std::string ExpeditionClaimModel::Settle() {
  const std::string partID = IsSuccess() ? TankPartCollector().CollectPart(SelectedTank) : "";
  SaveGameExpedition::Get()->Claim(IsSuccess());
  ExpeditionExtension::GetUpdateTrigger()->Raise();
  return partID;
}

}  // namespace gearlock

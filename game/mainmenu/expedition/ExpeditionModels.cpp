/*
 * Keeps the sums and the saved state of an expedition. Coins move between purse and stake in
 * memory until Invest writes the purse to the stock and starts the expedition. Making the claim
 * model decides whether a tank is found, and Settle ends the expedition with that result. The
 * update trigger follows the change to the save, so listeners read the new state.
 */
#include "game/mainmenu/expedition/ExpeditionModels.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankPartCollector.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

DESCRIBE(ExpeditionExtension) { FIELDS(_baseMoney, _chanceIncrementPerBaseMoney, _bonusChanceEachFailure); }

ExpeditionTransferModel::ExpeditionTransferModel() : CurrentPurseMoney(MoneyRegulator().GetStockedMoney()) {}

bool ExpeditionTransferModel::HasPartsToFind() {
  return !SaveGameTankDiscoveryVariable::Get()->GetTankList(false).IsEmpty();
}

bool ExpeditionTransferModel::TransferMoney(int amount) {
  if (!HasPartsToFind()) return false;
  // With the default odds the limit is 1000: at 900 invested and 250 in the purse, a request for
  // 500 moves 100, and one for -1000 moves -900.
  const int room = std::min(CurrentPurseMoney, ExpeditionExtension::Get()->GetMaxInvestment() - CurrentInvestedMoney);
  const int moved = Clamp(amount, -CurrentInvestedMoney, room);
  if (moved == 0) return false;
  CurrentPurseMoney -= moved;
  CurrentInvestedMoney += moved;
  SetDirty();
  return true;
}

void ExpeditionTransferModel::Invest() {
  // The stock is overwritten with this model's figure, not reduced by the stake, so this must not
  // run once an expedition is under way.
  if (CurrentInvestedMoney <= 0 || SaveGameExpedition::Get()->IsStartedExpedition()) return;
  MoneyRegulator().SetStockMoney(CurrentPurseMoney);
  SaveGameExpedition::Get()->StartExpedition(CurrentInvestedMoney, PROGRESS_LENGTH);
  ExpeditionExtension::GetUpdateTrigger()->Raise();
}

ExpeditionClaimModel::ExpeditionClaimModel() {
  const Ref<SaveGameExpedition> expedition = SaveGameExpedition::Get();
  const Ref<ExpeditionExtension> odds = ExpeditionExtension::Get();
  const float chance =
      odds->GetChance(expedition->GetInvestedMoney()) + odds->BonusChance(expedition->GetFailedTimes());
  // By default, 300 coins after two failures give 30 + 10 = 40 percent; from 100 on there is no
  // roll.
  const bool isLucky = expedition->IsTriedClaim() ? expedition->GetTriedClaimResult()
                                                  : chance >= 100 || Random::Current().Range(0.0f, 100.0f) < chance;
  const List<std::string> missing = SaveGameTankDiscoveryVariable::Get()->GetTankList(false);
  if (!isLucky || missing.IsEmpty()) return;
  SelectedTank = TankVariable::Get(RandomItem(missing));
  // Recorded before Settle, so that a claim model made again keeps the success.
  expedition->TryClaim(true);
  ExpeditionExtension::GetUpdateTrigger()->Raise();
}

std::string ExpeditionClaimModel::Settle() {
  MoneyRegulator money;
  // The stake is read before Claim ends the expedition.
  if (IsNeedless()) money.SetStockMoney(money.GetStockedMoney() + SaveGameExpedition::Get()->GetInvestedMoney());
  const std::string partID = IsSuccess() ? TankPartCollector().CollectPart(SelectedTank) : "";
  SaveGameExpedition::Get()->Claim(IsSuccess());
  ExpeditionExtension::GetUpdateTrigger()->Raise();
  return partID;
}

}  // namespace gearlock

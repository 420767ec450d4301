/*
 * Works out what a run pays and passes unlocks on to the save and the drafting. The amounts come
 * from the run's purse and the current mission, the cut after a loss from MoneyRegulator.
 * SetReward and GetReward both replace ObtainedReward, the list that the screens read, so a caller
 * who needs an earlier result has to copy it first.
 */
#include "game/rewards/treasure/UITreasureModel.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TankBattleExtension.h"
#include "game/data/save/GameResultData.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"
#include "game/session/Role.h"

namespace gearlock {

UITreasureModel::RewardMoney UITreasureModel::GetRewardMoney(bool isLose) const {
  const MoneyRegulator money;
  // A loss brings no bonus, and without a fight no coins either.
  if (isLose) return {HasFought() ? money.GetCutMoney(money.GetCoinMoney()) : 0, 0};
  return {money.GetCoinMoney(), std::max(0, WinBonus())};
}

/// Whether a battle was won or lost. Else setting off and giving up at once would pay.
bool UITreasureModel::HasFought() {
  // Before the tank is there, both healths may be 0, which must not pass for a defeat: 0 of 0 is
  // no fight, 0 of 100 is a beaten tank.
  const bool isTankReady = TankBattleExtension::GetAllyMaxHealth()->Value() > 0;  // a run begins without one
  const bool isTankBeaten = isTankReady && TankBattleExtension::GetAllyCurrentHealth()->Value() <= 0;
  return isTankBeaten || GameResultData::PlaythroughWinTimes()->Value() > 0;
}

int UITreasureModel::WinBonus() const {
  // For a guest this is 0 until SetWinBonus has been called.
  return Role::IsGuestOnRun() ? _winBonus : MissionData::Current().MoneyReward();
}

Ref<UnlockableRewardDatabase> UITreasureModel::MissionReward() const { return MissionData::Current().Treasure; }
List<TreasureReward> UITreasureModel::MissionForcedReward() const { return MissionData::Current().ForceUnlockReward(); }
List<TreasureReward> UITreasureModel::MissionUnlockedBuyable() const { return MissionData::Current().UnlockBuyable(); }

void UITreasureModel::SetReward(const List<TreasureReward>& rewards) {
  ObtainedReward = rewards;
  for (const TreasureReward& reward : rewards) TreasureDrafting::ForceUnlockReward(reward);
}

void UITreasureModel::GetReward(Ref<UnlockableRewardDatabase> treasureDatabase, int tryRewardCount) {
  // Cleared first, so that a missing database or no draws leave an empty list and not the rewards
  // of the last chest.
  ObtainedReward.Clear();
  if (treasureDatabase && tryRewardCount > 0)
    ObtainedReward = TreasureDrafting(treasureDatabase).GetReward(tryRewardCount, false);
}

void UITreasureModel::UnlockBuyable(const List<TreasureReward>& buyables) {
  for (const TreasureReward& buyable : buyables) SaveGameShopVariable::Get()->UnlockShopItem(buyable);
}

int UITreasureModel::GetUnlockedMapPiece(const BiomeData& biome) {
  int count = 0;
  // Counts against the biome's own list, so unlocked pieces of other biomes do not matter.
  // UITreasureView takes the result as the fill of its progress, with the new piece already in it.
  for (const MapPieceData& piece : biome.MapPieces)
    if (SaveGameExtension::GetUnlockedMapPieces()->IsUnlocked(piece.PieceID)) ++count;
  return count;
}

int UITreasureModel::GetUnlockedEnginePiece(const EngineData& engine) {
  int count = 0;
  for (const EnginePartData& part : engine.Parts)
    if (SaveGameExtension::GetUnlockedEngineParts()->IsUnlocked(part.PartID)) ++count;
  return count;
}

}  // namespace gearlock

/*
 * Sends the rewards and the end of a run from the host to its peers, whose own screens then take
 * them in. The two Set methods check for authority, send what the host has to show and then call
 * back, even when there was nothing to send. The receiving bodies look up their controller on each
 * call and skip the update if that screen isn't there.
 */
#include "game/rewards/result/RunEndRelay.h"

#include "engine/data/ForeignNumber.h"
#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/rewards/faction/UIFactionController.h"
#include "game/rewards/faction/UIFactionModel.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/session/Role.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(RunEndRelay) {
  FIELDS(_giveUpMultiplayerTrigger);
  REMOTE(RPC_SetModelWinBonus, Host, Everyone);
  REMOTE(RPC_SetUpdatedFactions, Host, Everyone);
  REMOTE(RPC_UpdateFactionRewards, Host, Everyone);
  REMOTE(RPC_SetGameFinishedReward, Host, Everyone);
  REMOTE(RPC_EndWorldMapGame, Host, Everyone);
  REMOTE(RPC_QuitWorldMap, Host, Everyone);
}

// Null when no world map is open, so callers must check before they reach for the model.
static Ref<UIFactionController> Factions() {
  return WorldMapController::Instance ? WorldMapController::Instance->FactionController() : nullptr;
}

void RunEndRelay::SetBonusMoneyData(int winBonus, Callback<void()> onFinished) {
  if (!HasStateAuthority()) return;
  // Sent only if the host has a treasure screen itself. The callback below doesn't depend on it,
  // so the host's sequence goes on either way.
  if (UITreasureController::Instance) RPC_SetModelWinBonus(winBonus);
  onFinished();
}

void RunEndRelay::SetFactionRewardData(Callback<void()> onFinished) {
  if (!HasStateAuthority()) return;
  const auto factions = Factions();
  if (factions && factions->Model()->IsFactionRewardShouldBeDisplayed()) {
    // The two calls take their arguments in opposite order, here the flag before the id and below
    // the id before the reward.
    for (const auto& [id, isChanged] : factions->Model()->UpdatedFactions()) RPC_SetUpdatedFactions(isChanged, id);
    for (const auto& [id, reward] : factions->Model()->GetFactionRewards()) RPC_UpdateFactionRewards(id, reward);
  }
  onFinished();
}

void RunEndRelay::RPC_SetModelWinBonus(int winBonus) {
  REMOTE_CALL(RPC_SetModelWinBonus, winBonus);
  // The number came over the network, so it goes through CutForeignNumber before the screen gets
  // it.
  if (UITreasureController::Instance) UITreasureController::Instance->SetModelBonusMoney(CutForeignNumber(winBonus));
}

void RunEndRelay::RPC_SetUpdatedFactions(bool show, std::string factionID) {
  REMOTE_CALL(RPC_SetUpdatedFactions, show, factionID);
  if (const auto factions = Factions()) factions->Model()->NetworkUpdateFlagChangedFactions(show, factionID);
}

/// A client reckons with the mission's own rewards.
void RunEndRelay::RPC_UpdateFactionRewards(std::string factionID, int reward) {
  REMOTE_CALL(RPC_UpdateFactionRewards, factionID, reward);
}

void RunEndRelay::RPC_SetGameFinishedReward(int totalReward, int bonus) {
  REMOTE_CALL(RPC_SetGameFinishedReward, totalReward, bonus);
  if (UITreasureController::Instance) UITreasureController::Instance->SetStockedMoneyReward(totalReward, bonus);
}

void RunEndRelay::RPC_EndWorldMapGame() {
  REMOTE_CALL(RPC_EndWorldMapGame);
  WorldMapController::FinishRoom();
  // FinishRoom runs wherever this body does, but EndGameAction is for clients only; the host isn't
  // sent through it here.
  if (Role::IsClient() && WorldMapController::Instance) WorldMapController::Instance->EndGameAction();
}

// Unlike RPC_EndWorldMapGame this doesn't call EndGameAction; it raises the give-up trigger, which
// may be left unset.
void RunEndRelay::RPC_QuitWorldMap() {
  REMOTE_CALL(RPC_QuitWorldMap);
  WorldMapController::FinishRoom();
  RaiseIfSet(_giveUpMultiplayerTrigger);
}

}  // namespace gearlock

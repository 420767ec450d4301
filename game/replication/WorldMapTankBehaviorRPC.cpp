#include "game/replication/WorldMapTankBehaviorRPC.h"

#include "engine/data/ForeignNumber.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/rewards/faction/UIFactionController.h"
#include "game/rewards/faction/UIFactionModel.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/scenes/pause/PauseListItemController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/commands/GameplayCommands.h"
#include "game/worldmap/buildings/FactionBuildingController.h"
#include "game/worldmap/buildings/FactionBuildingView.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

using Relay = WorldMapTankBehaviorRPC;

DESCRIBE(WorldMapTankBehaviorRPC) {
  FIELDS(_giveUpMultiplayerTrigger);
  REPLICATED(worldMapCoin, ArenaInitiated, ArenaName);
  REMOTE(RPC_SetSection, Host, Clients);
  REMOTE(RPC_MoveTank, Host, Clients);
  REMOTE(RPC_BeginLongMove, Host, Clients);
  REMOTE(RPC_SetTankPos, Host, Clients);
  REMOTE(RPC_AllyFigetingAnim, Host, Clients);
  REMOTE(RPC_SetWorldMapCoin, Host, Everyone);
  REMOTE(RPC_WorldMapNpcFalse, Host, Clients);
  REMOTE(RPC_WorldMapGiftAction, Host, Clients);
  REMOTE(RPC_WorldMapCoinAction, Host, Clients);
  REMOTE(RPC_SendGiftData, Host, Clients);
  REMOTE(RPC_CheckTankDestroyed, Host, Clients);
  REMOTE(RPC_TankFidgetingAnim, Host, Clients);
  REMOTE(RPC_EnterBossArea, Host, Clients);
  REMOTE(RPC_GetTankBuilding, Clients, Host);
  REMOTE(RPC_SetTankBuilding, Host, Clients);
  REMOTE(RPC_GetMissionBuilding, Clients, Host);
  REMOTE(RPC_SetMissionBuilding, Host, Clients);
  REMOTE(RPC_SetMissionBuildingPassItem, Host, Clients);
  REMOTE(RPC_WorldMissionSpawnPassedObj, Host, Clients);
  REMOTE(RPC_FactionBuildingAnimation, Clients, Host);
  REMOTE(RPC_SetFactionBuildingAnimation, Host, Clients);
  REMOTE(RPC_SetFactionBuildingAnimationLoop, Host, Clients);
  REMOTE(RPC_SendCutscene, Host, Clients);
  REMOTE(RPC_HandleStuckCutscene, Host, Everyone);
  REMOTE(RPC_SendWorldNPCCutscene, Host, Clients);
  REMOTE(RPC_StopCutscene, Host, Everyone);
  REMOTE(RPC_SendFoundProjectile, Host, Clients);
  REMOTE(RPC_SendModifier, Host, Clients);
  REMOTE(RPC_RemoveModifier, Host, Clients);
  REMOTE(RPC_SetLevelModifier, Host, Clients);
  REMOTE(RPC_SetModelWinBonus, Host, Everyone);
  REMOTE(RPC_SetUpdatedFactions, Host, Everyone);
  REMOTE(RPC_UpdateFactionRewards, Host, Everyone);
  REMOTE(RPC_ShowQuestReward, Host, Clients);
  REMOTE(RPC_SetGameFinishedReward, Host, Everyone);
  REMOTE(RPC_EndWorldMapGame, Host, Everyone);
  REMOTE(RPC_QuitWorldMap, Host, Everyone);
  REMOTE(RPC_SendListItemObj, Host, Clients);
  REMOTE(RPC_SendListRemoveItemObj, Host, Clients);
}

template <class T>
static Ref<T> FindAt(const Vector3& position) {
  for (const Ref<T>& each : SceneManager::FindAll<T>())
    if (each->Position() == position) return each;
  return {};
}

static Ref<UIFactionController> Factions() {
  return WorldMapController::Instance ? WorldMapController::Instance->FactionController() : nullptr;
}

Ref<Relay> Relay::OnHost() { return Role::IsHost() && Instance && Instance->IsSpawned() ? *Instance : nullptr; }
Ref<Relay> Relay::OnClient() { return Role::IsClient() && Instance && Instance->IsSpawned() ? *Instance : nullptr; }

void Relay::OnWake() {
  if (!ClaimInstance(Instance, this)) return;
  SceneManager::KeepAcrossLoads(GetObject());
  if (Role::IsConnected()) Matchmaker::Instance->Runner()->Ended += {this, &Self::OnShutdown};
}

void Relay::OnShutdown(Ref<NetworkRunner>, SessionEnd reason) {
  if (IsSpawned()) ArenaInitiated = false;
  Instance = nullptr;
  Destroy(Ref<Component>(this));
  Logger::Log("Destroying WorldMapTankBehaviorRPC because shutdown: " + std::string(NameOf(reason)));
}

void Relay::SentArenaName(std::string name) {
  if (!HasStateAuthority()) return;
  ArenaName = NetworkText<64>(name);
  ArenaInitiated = true;
}

// The journey

void Relay::RPC_SetSection(int number, std::string biome, std::string nextBiome) {
  REMOTE_CALL(RPC_SetSection, number, biome, nextBiome);
  WorldMapController::FollowSection(number, biome, nextBiome);
}

void Relay::SendMove(const List<Vector3>& points, Vector3 start) {
  List<Vector3> piece;
  for (const Vector3& point : points) {
    if (piece.Count() == kMostStepsInAMove) RPC_BeginLongMove(std::exchange(piece, {}));
    piece.Add(point);
  }
  RPC_MoveTank(piece, start);
}

void Relay::RPC_BeginLongMove(List<Vector3> targetPositions) {
  REMOTE_CALL(RPC_BeginLongMove, targetPositions);
  _stepsAhead.AddRange(targetPositions);
}

void Relay::RPC_MoveTank(List<Vector3> targetPositions, Vector3 from_path) {
  REMOTE_CALL(RPC_MoveTank, targetPositions, from_path);
  List<Vector3> steps = std::exchange(_stepsAhead, {});
  steps.AddRange(targetPositions);
  if (!steps.IsEmpty()) _tankGoal = steps.Last();
  if (WorldMapController::Instance) WorldMapController::Instance->SetMoveTankFromRPC(steps, from_path);
}

void Relay::RPC_SetTankPos(Vector3 pos) {
  REMOTE_CALL(RPC_SetTankPos, pos);
  _tankGoal = pos;
  if (WorldMapController::Instance) WorldMapController::Instance->SetAllyTankPosFromRPC(pos);
}

void Relay::RPC_AllyFigetingAnim() {
  REMOTE_CALL(RPC_AllyFigetingAnim);
  if (WorldMapController::Instance) WorldMapController::Instance->SetFigetingAnimFromRPC();
}

void Relay::RPC_SetWorldMapCoin(int value) {
  REMOTE_CALL(RPC_SetWorldMapCoin, value);
  worldMapCoin = value;
  if (!HasStateAuthority()) MoneyRegulator::GetMoneyVariable()->SetValue(CutForeignNumber(value));
}

// Events

void Relay::RPC_WorldMapNpcFalse(Vector3 targetPositions) {
  REMOTE_CALL(RPC_WorldMapNpcFalse, targetPositions);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SetActionAnimator(targetPositions, "npc");
}

void Relay::RPC_WorldMapGiftAction(Vector3 targetPositions) {
  REMOTE_CALL(RPC_WorldMapGiftAction, targetPositions);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SetActionAnimator(targetPositions, "gift");
}

void Relay::RPC_WorldMapCoinAction(Vector3 targetPositions) {
  REMOTE_CALL(RPC_WorldMapCoinAction, targetPositions);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SetActionAnimator(targetPositions, "coin");
}

void Relay::RPC_SendGiftData(Vector3 targetPositions) {
  REMOTE_CALL(RPC_SendGiftData, targetPositions);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SetGiftData(targetPositions);
}

void Relay::RPC_CheckTankDestroyed(Vector3 from_path) {
  REMOTE_CALL(RPC_CheckTankDestroyed, from_path);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->CheckTankDestroyed(from_path);
}

void Relay::RPC_TankFidgetingAnim(Vector3 from_path) {
  REMOTE_CALL(RPC_TankFidgetingAnim, from_path);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->SetTankFidgetingAnim(from_path);
}

void Relay::RPC_EnterBossArea(Vector3 bossPosition) {
  REMOTE_CALL(RPC_EnterBossArea, bossPosition);
  if (MapEventInitiator::Instance) MapEventInitiator::Instance->EnterBossArea(bossPosition);
}

// Buildings

void Relay::RPC_GetTankBuilding(Vector3 pos) {
  REMOTE_CALL(RPC_GetTankBuilding, pos);
  if (!MayAsk(RemoteSender())) return;
  if (const auto building = FindAt<FactionBuildingAsTankController>(pos))
    RPC_SetTankBuilding(pos, building->VisualUsed());
}

void Relay::RPC_SetTankBuilding(Vector3 pos, std::string tankName) {
  REMOTE_CALL(RPC_SetTankBuilding, pos, tankName);
  if (const auto building = FindAt<FactionBuildingAsTankController>(pos)) building->SetTankVisual(tankName);
}

void Relay::RPC_GetMissionBuilding(Vector3 pos) {
  REMOTE_CALL(RPC_GetMissionBuilding, pos);
  if (!MayAsk(RemoteSender())) return;
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos))
    RPC_SetMissionBuilding(pos, building->GetVisualItemname());
}

void Relay::RPC_SetMissionBuilding(Vector3 pos, std::string objname) {
  REMOTE_CALL(RPC_SetMissionBuilding, pos, objname);
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos)) building->SetItemVisualFromRPC(objname);
}

void Relay::RPC_SetMissionBuildingPassItem(Vector3 pos, Vector3 initialPosition, Vector3 targetPosition,
                                           float duration) {
  REMOTE_CALL(RPC_SetMissionBuildingPassItem, pos, initialPosition, targetPosition, duration);
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos))
    building->Fly(initialPosition, targetPosition, duration);
}

void Relay::RPC_WorldMissionSpawnPassedObj(Vector3 initialPos, Vector3 targetPos, std::string itemName,
                                           float duration) {
  REMOTE_CALL(RPC_WorldMissionSpawnPassedObj, initialPos, targetPos, itemName, duration);
  if (const auto item = FactionBuildingAsItemController::NewFlyingItem(itemName, initialPos))
    item->Fly(initialPos, targetPos, duration);
}

void Relay::RPC_FactionBuildingAnimation(Vector3 pos) {
  REMOTE_CALL(RPC_FactionBuildingAnimation, pos);
  if (!MayAsk(RemoteSender())) return;
  const Ref<FactionBuildingView> view = FindAt<FactionBuildingView>(pos);
  if (!view) return;
  if (view->GetIsAnimOntime())
    RPC_SetFactionBuildingAnimation(pos, view->GetAnimationName(), view->GetOnCompleteAnimationName());
  else
    RPC_SetFactionBuildingAnimationLoop(pos, view->GetAnimationName());
}

void Relay::RPC_SetFactionBuildingAnimation(Vector3 pos, std::string animationName, std::string onCompleteAnimation) {
  REMOTE_CALL(RPC_SetFactionBuildingAnimation, pos, animationName, onCompleteAnimation);
  if (const auto view = FindAt<FactionBuildingView>(pos))
    view->PlayAnimationOneTime(animationName, onCompleteAnimation);
}

void Relay::RPC_SetFactionBuildingAnimationLoop(Vector3 pos, std::string animationName) {
  REMOTE_CALL(RPC_SetFactionBuildingAnimationLoop, pos, animationName);
  if (const auto view = FindAt<FactionBuildingView>(pos)) view->PlayAnimationLoop(animationName);
}

// Cutscenes

void Relay::RPC_SendCutscene(std::string cutsceneID) {
  REMOTE_CALL(RPC_SendCutscene, cutsceneID);
  if (CutscenePlayer::instance) CutscenePlayer::instance->PlayWithHost(cutsceneID);
}

void Relay::RPC_HandleStuckCutscene(std::string cutsceneID) {
  REMOTE_CALL(RPC_HandleStuckCutscene, cutsceneID);
  if (!cutsceneID.empty()) StartRoutine(CutscenePlayer::HandleStuckCutscene(cutsceneID));
}

void Relay::RPC_SendWorldNPCCutscene(std::string index_opening, std::string index_closing, Vector3 pos) {
  REMOTE_CALL(RPC_SendWorldNPCCutscene, index_opening, index_closing, pos);
  if (CutscenePlayer::instance) CutscenePlayer::instance->SetCutsceneFromRPC(index_opening, index_closing);
}

void Relay::RPC_StopCutscene() {
  REMOTE_CALL(RPC_StopCutscene);
  if (CutscenePlayer::instance) CutscenePlayer::instance->EndWithHost();
}

void Relay::RPC_SendFoundProjectile(std::string projectileID) {
  REMOTE_CALL(RPC_SendFoundProjectile, projectileID);
  if (CutscenePlayer::instance) CutscenePlayer::instance->Find<GameplayCommands>()->SetFoundProjectile(projectileID);
}

// Modifiers

void Relay::RPC_SendModifier(std::string itemID) {
  REMOTE_CALL(RPC_SendModifier, itemID);
  VariableGetter::GetAddModifierTrigger()->Raise(itemID);
}

void Relay::RPC_RemoveModifier(std::string itemID) {
  REMOTE_CALL(RPC_RemoveModifier, itemID);
  VariableGetter::GetRemoveModifierTrigger()->Raise(itemID);
}

void Relay::SetLevelModifier(const std::string& id, bool holds) {
  (holds ? FactionExtension::GetAddModifierTrigger() : FactionExtension::GetRemoveModifierTrigger())->Raise(id);
  if (const Ref<Relay> relay = OnHost()) relay->RPC_SetLevelModifier(id, holds);
}

void Relay::RPC_SetLevelModifier(std::string id, bool holds) {
  REMOTE_CALL(RPC_SetLevelModifier, id, holds);
  SetLevelModifier(id, holds);
}

// The end of the run

void Relay::SetBonusMoneyData(int winBonus, Callback<void()> onFinished) {
  if (!HasStateAuthority()) return;
  if (UITreasureController::Instance) RPC_SetModelWinBonus(winBonus);
  onFinished();
}

void Relay::SetFactionRewardData(Callback<void()> onFinished) {
  if (!HasStateAuthority()) return;
  const auto factions = Factions();
  if (factions && factions->Model()->IsFactionRewardShouldBeDisplayed()) {
    for (const auto& [id, isChanged] : factions->Model()->UpdatedFactions()) RPC_SetUpdatedFactions(isChanged, id);
    for (const auto& [id, reward] : factions->Model()->GetFactionRewards()) RPC_UpdateFactionRewards(id, reward);
  }
  onFinished();
}

void Relay::RPC_SetModelWinBonus(int winBonus) {
  REMOTE_CALL(RPC_SetModelWinBonus, winBonus);
  if (UITreasureController::Instance) UITreasureController::Instance->SetModelBonusMoney(CutForeignNumber(winBonus));
}

void Relay::RPC_SetUpdatedFactions(bool show, std::string factionID) {
  REMOTE_CALL(RPC_SetUpdatedFactions, show, factionID);
  if (const auto factions = Factions()) factions->Model()->NetworkUpdateFlagChangedFactions(show, factionID);
}

void Relay::RPC_UpdateFactionRewards(std::string factionID, int reward) {
  REMOTE_CALL(RPC_UpdateFactionRewards, factionID, reward);
}

void Relay::RPC_ShowQuestReward(List<TreasureReward> rewards) {
  REMOTE_CALL(RPC_ShowQuestReward, rewards);
  if (UITreasureController::Instance) UITreasureController::Instance->ShowHostReward(rewards);
}

void Relay::RPC_SetGameFinishedReward(int totalReward, int bonus) {
  REMOTE_CALL(RPC_SetGameFinishedReward, totalReward, bonus);
  if (UITreasureController::Instance) UITreasureController::Instance->SetStockedMoneyReward(totalReward, bonus);
}

void Relay::RPC_EndWorldMapGame() {
  REMOTE_CALL(RPC_EndWorldMapGame);
  WorldMapController::FinishRoom();
  if (Role::IsClient() && WorldMapController::Instance) WorldMapController::Instance->EndGameAction();
}

void Relay::RPC_QuitWorldMap() {
  REMOTE_CALL(RPC_QuitWorldMap);
  WorldMapController::FinishRoom();
  RaiseIfSet(_giveUpMultiplayerTrigger);
}

void Relay::RPC_SendListItemObj(std::string iconName, std::string category, bool clear) {
  REMOTE_CALL(RPC_SendListItemObj, iconName, category, clear);
  CallLater(0.5f, [=] { PauseListItemController::ReceiveItem(category, iconName, clear); });
}

void Relay::RPC_SendListRemoveItemObj(std::string iconName, std::string category) {
  REMOTE_CALL(RPC_SendListRemoveItemObj, iconName, category);
  CallLater(0, [=] { PauseListItemController::ReceiveRemoval(category, iconName); });
}

}  // namespace gearlock

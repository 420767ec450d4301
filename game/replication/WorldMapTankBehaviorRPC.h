#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/PlayerAllowances.h"
#include "engine/net/Replicated.h"
#include "engine/net/Session.h"
#include "engine/net/Words.h"
#include "game/core/Core.h"

namespace engine {
class NetworkRunner;
}  // namespace engine

namespace gearlock {

class GameEvent;
struct TreasureReward;

/// Repeats the host's world map on the clients. One for each session. Things on the map are named by their position.
/// It only hands on what arrives: what a call does is written with whom it concerns.
class WorldMapTankBehaviorRPC : public NetworkBehaviour {
  ENGINE_CLASS(WorldMapTankBehaviorRPC, NetworkBehaviour)

 public:
  static constexpr int kMostStepsInAMove = 40;  // what fits into one call
  static inline GameLocal<Ref<WorldMapTankBehaviorRPC>> Instance;
  // None in any other role.
  static Ref<WorldMapTankBehaviorRPC> OnHost();
  static Ref<WorldMapTankBehaviorRPC> OnClient();

  Replicated<int> worldMapCoin;
  Replicated<bool> ArenaInitiated;  // the host has chosen the arena of the coming battle
  Replicated<NetworkText<64>> ArenaName;
  void SentArenaName(std::string name);

  // The journey.
  void RPC_SetSection(int number, std::string biome, std::string nextBiome);
  /// A move of any length.
  void SendMove(const List<Vector3>& points, Vector3 start);
  void RPC_MoveTank(List<Vector3> targetPositions, Vector3 from_path);
  /// The steps that follow come before those of the next move.
  void RPC_BeginLongMove(List<Vector3> targetPositions);
  void RPC_SetTankPos(Vector3 pos);
  /// Where the host's tank stands or is driving to, for a client whose map comes later.
  const Vector3& TankGoal() const { return _tankGoal; }
  void RPC_AllyFigetingAnim();
  void RPC_SetWorldMapCoin(int value);

  // Events.
  void RPC_WorldMapNpcFalse(Vector3 targetPositions);
  void RPC_WorldMapGiftAction(Vector3 targetPositions);
  void RPC_WorldMapCoinAction(Vector3 targetPositions);
  void RPC_SendGiftData(Vector3 targetPositions);
  void RPC_CheckTankDestroyed(Vector3 from_path);
  void RPC_TankFidgetingAnim(Vector3 from_path);
  void RPC_EnterBossArea(Vector3 bossPosition);

  // Buildings. A client asks, and the host answers all.
  void RPC_GetTankBuilding(Vector3 pos);
  void RPC_SetTankBuilding(Vector3 pos, std::string tankName);
  void RPC_GetMissionBuilding(Vector3 pos);
  void RPC_SetMissionBuilding(Vector3 pos, std::string objname);
  void RPC_SetMissionBuildingPassItem(Vector3 pos, Vector3 initialPosition, Vector3 targetPosition, float duration);
  void RPC_WorldMissionSpawnPassedObj(Vector3 initialPos, Vector3 targetPos, std::string itemName, float duration);
  void RPC_FactionBuildingAnimation(Vector3 pos);
  void RPC_SetFactionBuildingAnimation(Vector3 pos, std::string animationName, std::string onCompleteAnimation);
  void RPC_SetFactionBuildingAnimationLoop(Vector3 pos, std::string animationName);

  // Cutscenes.
  void RPC_SendCutscene(std::string cutsceneID);
  void RPC_HandleStuckCutscene(std::string cutsceneID);
  void RPC_SendWorldNPCCutscene(std::string index_opening, std::string index_closing, Vector3 pos);
  void RPC_StopCutscene();
  /// The shot that the running cutscene has given, for the clients to see it too.
  void RPC_SendFoundProjectile(std::string projectileID);

  // Modifiers.
  void RPC_SendModifier(std::string itemID);
  void RPC_RemoveModifier(std::string itemID);
  /// A faction's power begins or ends, here and on the clients. Needs no session.
  static void SetLevelModifier(const std::string& id, bool holds);
  void RPC_SetLevelModifier(std::string id, bool holds);

  // The end of the run. On a client the first three do nothing, and don't call back.
  void SetRewardsDataNetworked(int winBonus, Callback<void()> onFinished) { SetBonusMoneyData(winBonus, onFinished); }
  void SetBonusMoneyData(int winBonus, Callback<void()> onFinished);
  void SetFactionRewardData(Callback<void()> onFinished);
  void RPC_SetModelWinBonus(int winBonus);
  void RPC_SetUpdatedFactions(bool show, std::string factionID);
  void RPC_UpdateFactionRewards(std::string factionID, int reward);
  void RPC_ShowQuestReward(List<TreasureReward> rewards);
  void RPC_SetGameFinishedReward(int totalReward, int bonus);
  void RPC_EndWorldMapGame();
  void RPC_QuitWorldMap();

  // The host's lists of what the crew owns. The category is "projectile" or "mod".
  void RPC_SendListItemObj(std::string iconName, std::string category, bool clear);
  void RPC_SendListRemoveItemObj(std::string iconName, std::string category);

 private:
  void OnWake() override;
  void OnShutdown(Ref<NetworkRunner> runner, SessionEnd reason);
  bool MayAsk(PlayerRef client) { return _questions.Take(client, 1, Time::NowExact()); }

  Ref<GameEvent> _giveUpMultiplayerTrigger;
  List<Vector3> _stepsAhead;
  Vector3 _tankGoal;
  engine::PlayerAllowances _questions{5, 60};  // each costs the host a search of the whole map
};

}  // namespace gearlock

/*
 * Passes the host's journey over the map to the other peers and keeps what a latecomer needs. Most
 * remote calls hand their arguments straight to the map's controller or its event initiator, and
 * do nothing where that doesn't exist. Moves are the exception: a long one is cut into pieces by
 * the sender and gathered by the receiver, and the final piece sets it going. The relay outlives
 * scene loads and removes itself when the session ends.
 */
#include "game/replication/WorldMapTankBehaviorRPC.h"

#include "engine/data/ForeignNumber.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

using Relay = WorldMapTankBehaviorRPC;

DESCRIBE(WorldMapTankBehaviorRPC) {
  REPLICATED(worldMapCoin, ArenaInitiated, ArenaName);
  REMOTE(RPC_SetSection, Host, Clients);
  REMOTE(RPC_MoveTank, Host, Clients);
  REMOTE(RPC_BeginLongMove, Host, Clients);
  REMOTE(RPC_SetTankPos, Host, Clients);
  REMOTE(RPC_AllyFigetingAnim, Host, Clients);
  // This one runs on the host too, because its body writes the replicated coin value.
  REMOTE(RPC_SetWorldMapCoin, Host, Everyone);
  REMOTE(RPC_WorldMapNpcFalse, Host, Clients);
  REMOTE(RPC_WorldMapGiftAction, Host, Clients);
  REMOTE(RPC_WorldMapCoinAction, Host, Clients);
  REMOTE(RPC_SendGiftData, Host, Clients);
  REMOTE(RPC_CheckTankDestroyed, Host, Clients);
}

Ref<Relay> Relay::OnHost() { return Role::IsHost() && Instance && Instance->IsSpawned() ? *Instance : nullptr; }
Ref<Relay> Relay::OnClient() { return Role::IsClient() && Instance && Instance->IsSpawned() ? *Instance : nullptr; }

void Relay::OnWake() {
  // A relay that can't claim the instance stops here, before it is kept across loads or listens
  // for the end of the session.
  if (!ClaimInstance(Instance, this)) return;
  SceneManager::KeepAcrossLoads(GetObject());
  if (Role::IsConnected()) Matchmaker::Instance->Runner()->Ended += {this, &Self::OnShutdown};
}

void Relay::OnShutdown(Ref<NetworkRunner>, SessionEnd reason) {
  // The replicated flag is touched only while the relay is spawned; the end of a session may find
  // it in either state.
  if (IsSpawned()) ArenaInitiated = false;
  // Cleared before the destruction, so that `OnHost` and `OnClient` give none from here on.
  Instance = nullptr;
  Destroy(Ref<Component>(this));
  Logger::Log("Destroying WorldMapTankBehaviorRPC because shutdown: " + std::string(NameOf(reason)));
}

void Relay::SentArenaName(std::string name) {
  if (!HasStateAuthority()) return;
  // The name is written before the flag that announces it.
  ArenaName = NetworkText<64>(name);
  ArenaInitiated = true;
}

// The journey

void Relay::RPC_SetSection(int number, std::string biome, std::string nextBiome) {
  REMOTE_CALL(RPC_SetSection, number, biome, nextBiome);
  WorldMapController::FollowSection(number, biome, nextBiome);
}

// A full piece leaves only when another point is waiting, so the closing call still has steps to
// carry. With 95 points, two calls take 40 each and `RPC_MoveTank` the last 15; with 80, one call
// takes 40 and `RPC_MoveTank` the other 40.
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
  // Only gathered, nothing moves yet. The pieces must arrive in the order in which they were sent,
  // since they are simply appended.
  _stepsAhead.AddRange(targetPositions);
}

void Relay::RPC_MoveTank(List<Vector3> targetPositions, Vector3 from_path) {
  REMOTE_CALL(RPC_MoveTank, targetPositions, from_path);
  // Taking the gathered steps also empties the list, so the next move doesn't start with old ones.
  List<Vector3> steps = std::exchange(_stepsAhead, {});
  steps.AddRange(targetPositions);
  // Noted even without a map, for `TankGoal`. A move without steps leaves the former goal in
  // place.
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
  // The host's own money variable is left alone; the other peers take the value over, passed
  // through `CutForeignNumber` because it comes from another peer.
  if (!HasStateAuthority()) MoneyRegulator::GetMoneyVariable()->SetValue(CutForeignNumber(value));
}

// Events

void Relay::RPC_WorldMapNpcFalse(Vector3 targetPositions) {
  REMOTE_CALL(RPC_WorldMapNpcFalse, targetPositions);
  // The calls for npc, gift and coin differ only in this word; the position says which event is
  // meant.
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

}  // namespace gearlock

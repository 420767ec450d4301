/*
 * Carries the host's modifiers, cutscenes and final reward to the other machines of a session.
 * DESCRIBE states for each call who sends and who receives it, and the methods pass their own name
 * and arguments to REMOTE_CALL before acting. The local part hands the data to a channel, the
 * cutscene player or the treasure controller. The object outlives scene loads and goes when the
 * session ends.
 */
#include "game/worldmap/model/WorldMapTankBehaviorRPC.h"

#include "engine/net/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/treasure/UITreasureController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(WorldMapTankBehaviorRPC) {
  REPLICATED(ArenaInitiated);
  REMOTE(RPC_RemoveModifier, Host, Clients);
  REMOTE(RPC_SendModifier, Host, Clients);
  REMOTE(RPC_RemoveModifier, Host, Clients);
  REMOTE(RPC_SetGameFinishedReward, Host, Everyone);
  REMOTE(RPC_SendCutscene, Host, Clients);
  REMOTE(RPC_StopCutscene, Host, Everyone);
  REMOTE(RPC_HandleStuckCutscene, Host, Everyone);
}

// The player may be absent from the current scene; the request is then dropped, not kept for
// later.
void WorldMapTankBehaviorRPC::RPC_SendCutscene(std::string cutsceneId) {
  REMOTE_CALL(RPC_SendCutscene, cutsceneId);
  if (CutscenePlayer::instance) CutscenePlayer::instance->PlayCutscene(cutsceneId);
}

void WorldMapTankBehaviorRPC::RPC_StopCutscene() {
  REMOTE_CALL(RPC_StopCutscene);
  if (CutscenePlayer::instance) CutscenePlayer::instance->StopCutsceneFromRPC();
}

void WorldMapTankBehaviorRPC::RPC_HandleStuckCutscene(std::string cutsceneId) {
  REMOTE_CALL(RPC_HandleStuckCutscene, cutsceneId);
  // The call goes out to everyone, but the role check lets only the host play the cutscene.
  if (CutscenePlayer::instance && Role::IsHost()) CutscenePlayer::instance->PlayCutscene(cutsceneId);
}

void WorldMapTankBehaviorRPC::OnWake() {
  // If the claim fails, the rest is skipped, so a second object neither outlives a load nor
  // listens for the session's end.
  if (!ClaimInstance(Instance, this)) return;
  SceneManager::KeepAcrossLoads(GetObject());
  if (Role::IsConnected()) Matchmaker::Instance->Runner()->Ended += {this, &Self::OnShutdown};
}

void WorldMapTankBehaviorRPC::OnShutdown(Ref<NetworkRunner>, SessionEnd reason) {
  // A replicated value belongs to a spawned object, so it is reset only while this one still is.
  // Instance is cleared before the destruction, so that nobody finds the dying object through it.
  if (IsSpawned()) ArenaInitiated = false;
  Instance = nullptr;
  Destroy(Ref<Component>(this));
  Logger::Log("Destroying WorldMapTankBehaviorRPC because shutdown: " + std::string(NameOf(reason)));
}

void WorldMapTankBehaviorRPC::RPC_RemoveModifier(std::string id) {
  REMOTE_CALL(RPC_RemoveModifier, id);
  VariableGetter::GetRemoveModifierTrigger()->Raise(id);
}

void WorldMapTankBehaviorRPC::RPC_SendModifier(std::string id) {
  REMOTE_CALL(RPC_SendModifier, id);
  VariableGetter::GetAddModifierTrigger()->Raise(id);
}

void WorldMapTankBehaviorRPC::RPC_SetGameFinishedReward(int totalReward, int bonus) {
  REMOTE_CALL(RPC_SetGameFinishedReward, totalReward, bonus);
  // Without a treasure controller the reward is not stored anywhere.
  if (UITreasureController::Instance) UITreasureController::Instance->SetStockedMoneyReward(totalReward, bonus);
}

}  // namespace gearlock

#include "game/story/cutscene/CutsceneRelay.h"

#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/commands/GameplayCommands.h"

namespace gearlock {

DESCRIBE(CutsceneRelay) {
  REMOTE(RPC_SendCutscene, Host, Clients);
  REMOTE(RPC_HandleStuckCutscene, Host, Everyone);
  REMOTE(RPC_SendWorldNPCCutscene, Host, Clients);
  REMOTE(RPC_StopCutscene, Host, Everyone);
  REMOTE(RPC_SendFoundProjectile, Host, Clients);
}

void CutsceneRelay::RPC_SendCutscene(std::string cutsceneID) {
  REMOTE_CALL(RPC_SendCutscene, cutsceneID);
  if (CutscenePlayer::instance) CutscenePlayer::instance->PlayWithHost(cutsceneID);
}

void CutsceneRelay::RPC_HandleStuckCutscene(std::string cutsceneID) {
  REMOTE_CALL(RPC_HandleStuckCutscene, cutsceneID);
  if (!cutsceneID.empty()) StartRoutine(CutscenePlayer::HandleStuckCutscene(cutsceneID));
}

void CutsceneRelay::RPC_SendWorldNPCCutscene(std::string index_opening, std::string index_closing, Vector3 pos) {
  REMOTE_CALL(RPC_SendWorldNPCCutscene, index_opening, index_closing, pos);
  if (CutscenePlayer::instance) CutscenePlayer::instance->SetCutsceneFromRPC(index_opening, index_closing);
}

void CutsceneRelay::RPC_StopCutscene() {
  REMOTE_CALL(RPC_StopCutscene);
  if (CutscenePlayer::instance) CutscenePlayer::instance->EndWithHost();
}

void CutsceneRelay::RPC_SendFoundProjectile(std::string projectileID) {
  REMOTE_CALL(RPC_SendFoundProjectile, projectileID);
  if (CutscenePlayer::instance) CutscenePlayer::instance->Find<GameplayCommands>()->SetFoundProjectile(projectileID);
}

}  // namespace gearlock

#include "game/battle/sound/GameplaySoundController.h"

#include "engine/audio/Audio.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"

namespace gearlock {

DESCRIBE(GameplaySoundController) { OPERATIONS(SendAudioData); }

void GameplaySoundController::SendAudioData() {
  const Ref<GameplayPlayerCharacterRPC> relay = *GameplayPlayerCharacterRPC::instance;
  const Shared<PlayingSound> music = Audio::Current().CurrentMusic();
  if (music && relay && relay->HasStateAuthority()) relay->Rpc_BroadcastPlayMusic(music->Id(), true);
}

}  // namespace gearlock

#include "game/battle/sound/GameplaySoundController.h"

#include "engine/audio/Audio.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"

namespace gearlock {

DESCRIBE(GameplaySoundController) {
  FIELDS(_bellAudioID);
  OPERATIONS(SendAudioData);
}

void GameplaySoundController::SendAudioData() {
  const Ref<GameplayPlayerCharacterRPC> relay = *GameplayPlayerCharacterRPC::instance;
  const Shared<PlayingSound> music = Audio::Current().CurrentMusic();
  if (music && relay && relay->HasStateAuthority()) relay->Rpc_BroadcastPlayMusic(music->Id(), true);
}

void GameplaySoundController::PlayMusicFromRPC(const std::string& id, bool isMusic) {
  Audio& audio = Audio::Current();
  if (isMusic) {
    audio.StopMusic();
    audio.PlayMusic(id);
  } else {
    audio.Play(_bellAudioID);
  }
}

}  // namespace gearlock

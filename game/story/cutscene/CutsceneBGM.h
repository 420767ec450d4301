#pragma once
#include "game/core/Core.h"

namespace engine {
class PlayingSound;
}

namespace gearlock {

/// Plays a cutscene's own music, and afterwards lets the game's go on where it was interrupted.
class CutsceneBGM {
 public:
  void Play(const std::string& audioId);
  void Stop();

 private:
  void StopOwnTrack();

  std::string prevAudioID;
  float prevAudioTime = 0;  // seconds
  Shared<PlayingSound> _playingCutsceneBGM;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The music of a battle.
/// Unfinished: it relays music, but doesn't choose any by the course of the battle yet.
class GameplaySoundController : public Component {
  ENGINE_CLASS(GameplaySoundController, Component)

 public:
  /// The host tells the clients what is playing.
  void SendAudioData();
  /// On a client: the host's music, or else the bell.
  void PlayMusicFromRPC(const std::string& id, bool isMusic);

 private:
  std::string _bellAudioID;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The music of a battle. It turns once, with a bell: to panic when the players' tank is low on health, or to triumph
/// when the enemy is. The host chooses; clients play what it tells them.
class GameplaySoundController : public Component {
  ENGINE_CLASS(GameplaySoundController, Component)

 public:
  static inline GameLocal<Ref<GameplaySoundController>> Instance;

  void Begin();
  /// The host tells the clients what is playing.
  void SendAudioData();
  /// On a client: the host's music, or else the bell.
  void PlayMusicFromRPC(const std::string& id, bool isMusic);
  /// The id of this battle's music in a status; empty without a format.
  std::string GetAudio(const std::string& status) const;

 private:
  void OnWake() override { Instance = this; }
  void CheckHealth();
  bool UpdateStatus(bool isFirst);
  void PlayNewAudio(bool isFirst);
  static bool IsHealthBellowThreshold(bool isEnemy);
  static bool DeservesBossMusic();
  static void Broadcast(const std::string& id, bool isMusic);

  std::string _bgmFormat;  // {0} biome or the boss's music type, {1} type name, {2} status name
  std::string _bellAudioID;
  std::string _nonBossTypeName = "Battle", _bossTypeName = "Boss";
  std::string _normalStatusName = "Normal", _losingStatusName = "Panic", _winningStatusName = "Win";

  bool _hasRingTheBell = false;
  std::string _currentStatus;
};

}  // namespace gearlock

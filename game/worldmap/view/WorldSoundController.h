#pragma once
#include "engine/audio/Audio.h"
#include "game/core/Core.h"

namespace gearlock {

/// The music of the biome.
class WorldSoundController : public Component {
  ENGINE_CLASS(WorldSoundController, Component)

 public:
  /// A moment later, and once each time that the map is shown.
  void Begin();
  void ChangeSection() { PlayAudio(); }
  /// On a client, which may be told of the next section long after its map has opened.
  void FollowHost();
  void PlayAudio();
  void StopAudio(bool fades);
  std::string GetAudioIDs() const;

 private:
  void OnDisabled() override;
  Routine BeginMusic();

  bool _playMusic = false;
  Shared<PlayingSound> _lastAudio;
};

}  // namespace gearlock

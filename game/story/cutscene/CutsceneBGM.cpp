#include "game/story/cutscene/CutsceneBGM.h"

#include "engine/audio/Audio.h"

namespace gearlock {

constexpr float Fade_Out_Time = 0.5f, Fade_In_Time = 0.5f;

void CutsceneBGM::Play(const std::string& audioId) {
  const Shared<PlayingSound> current = Audio::Current().CurrentMusic();
  if (prevAudioID.empty() && current && current != _playingCutsceneBGM) {
    prevAudioID = current->Id();
    prevAudioTime = current->Position();
    current->Stop(Fade_Out_Time);
  }
  StopOwnTrack();
  _playingCutsceneBGM = Audio::Current().PlayMusic(audioId);
}

void CutsceneBGM::Stop() {
  Audio& audio = Audio::Current();
  const std::string interrupted = std::exchange(prevAudioID, {});
  StopOwnTrack();
  // Music that the game has started meanwhile, in a new scene for instance, is the one to stay.
  if (interrupted.empty() || audio.CurrentMusic()) return;
  audio.PlayMusic(interrupted, 1, 0, prevAudioTime);
  audio.FadeInCategory("Music", Fade_In_Time);
}

void CutsceneBGM::StopOwnTrack() {
  if (const Shared<PlayingSound> track = std::exchange(_playingCutsceneBGM, nullptr)) track->Stop(Fade_Out_Time);
}

}  // namespace gearlock

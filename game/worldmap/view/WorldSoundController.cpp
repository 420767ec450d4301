/*
 * Plays the music that belongs to the current biome. Begin starts it after a short wait. Every
 * start goes through PlayAudio, which leaves the music alone while the right track is already
 * playing, so it can be called repeatedly.
 */
#include "game/worldmap/view/WorldSoundController.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(WorldSoundController) { OPERATIONS(Begin, ChangeSection, PlayAudio, StopAudio); }

void WorldSoundController::Begin() {
  if (!std::exchange(_playMusic, true)) StartRoutine(BeginMusic());
}

Routine WorldSoundController::BeginMusic() {
  if (Role::IsClient()) co_await Seconds(0.5f);  // the host's word of a new land may still be on its way
  co_await NextFrame();
  PlayAudio();
}

std::string WorldSoundController::GetAudioIDs() const {
  return "BGM World " + VariableGetter::GetCurrentBiomeID()->Value();
}

void WorldSoundController::PlayAudio() {
  if (!_lastAudio || !_lastAudio->IsPlaying() || _lastAudio->Id() != GetAudioIDs())
    _lastAudio = Audio::Current().PlayMusic(GetAudioIDs());
}

void WorldSoundController::FollowHost() {
  // Changes only music that is already heard. If BeginMusic is still waiting, nothing is lost,
  // since it reads the biome when it gets to PlayAudio.
  if (_lastAudio && _lastAudio->IsPlaying()) PlayAudio();
}

void WorldSoundController::StopAudio(bool fades) {
  if (_lastAudio) std::exchange(_lastAudio, nullptr)->Stop(fades ? 1 : 0);
}

void WorldSoundController::OnDisabled() {
  _lastAudio = nullptr;
  // Lets Begin work again the next time the map is shown.
  _playMusic = false;
}

}  // namespace gearlock

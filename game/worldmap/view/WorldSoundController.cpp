#include "game/worldmap/view/WorldSoundController.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(WorldSoundController) { OPERATIONS(Begin, ChangeSection, PlayAudio, StopAudio); }

void WorldSoundController::Begin() {
  if (!std::exchange(_playMusic, true)) StartRoutine(GlobalFunction::WaitAFrame({this, &Self::PlayAudio}));
}

std::string WorldSoundController::GetAudioIDs() const {
  return "BGM World " + VariableGetter::GetCurrentBiomeID()->Value();
}

void WorldSoundController::PlayAudio() {
  if (!_lastAudio || !_lastAudio->IsPlaying() || _lastAudio->Id() != GetAudioIDs())
    _lastAudio = Audio::Current().PlayMusic(GetAudioIDs());
}

void WorldSoundController::FollowHost() {
  if (_lastAudio && _lastAudio->IsPlaying()) PlayAudio();
}

void WorldSoundController::StopAudio(bool fades) {
  if (_lastAudio) std::exchange(_lastAudio, nullptr)->Stop(fades ? 1 : 0);
}

void WorldSoundController::OnDisabled() {
  _lastAudio = nullptr;
  _playMusic = false;
}

}  // namespace gearlock

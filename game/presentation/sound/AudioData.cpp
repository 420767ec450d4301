/*
 * Plays or stops the sounds of a mapping: Apply takes one of the ids that GetAudioIDs returns, and
 * WorldAudioData changes only those ids and inherits the playing.
 */
#include "game/presentation/sound/AudioData.h"

#include "engine/audio/Audio.h"
#include "engine/data/Text.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(AudioData) {
  FIELDS(_audioID, TriggerList);
  SOUND_IDS(_audioID);
}
DESCRIBE(SingleAudioData) {}
DESCRIBE(StopAudioData) { FIELDS(_crossFadeTime); }
DESCRIBE(WorldAudioData) {}

void AudioData::CheckContent(ContentFaults& faults) const {
  for (const std::string& channel : TriggerList) faults.ExpectName("channel", channel);
}

void SingleAudioData::Apply(const std::string& id) const {
  Audio& audio = Audio::Current();
  const auto item = audio.FindItem(id);
  // An id that isn't found goes to Play as well.
  if (item && item->IsMusic()) {
    audio.StopMusic();
    audio.PlayMusic(id);
  } else {
    audio.Play(id);
  }
}

void StopAudioData::Apply(const std::string& id) const { Audio::Current().Stop(id, _crossFadeTime); }

List<std::string> WorldAudioData::GetAudioIDs() const {
  if (_audioID.IsEmpty()) return {};
  // "Theme_{0}" becomes "Theme_" followed by the biome's value; further ids are ignored.
  return {FormatPattern(_audioID.First(), VariableGetter::GetCurrentBiomeID()->Value())};
}

}  // namespace gearlock

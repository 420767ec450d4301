#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Ties sounds to the names of event channels. All of them lie in "Audio/Data".
class AudioData : public DataAsset {
  ENGINE_CLASS(AudioData, DataAsset)

 public:
  virtual List<std::string> GetAudioIDs() const { return _audioID; }
  /// Does with one of its ids what this kind of mapping is for.
  virtual void Apply(const std::string& id) const {}

  List<std::string> TriggerList;

 protected:
  List<std::string> _audioID;

 private:
  void CheckContent(ContentFaults& faults) const override;
};

/// Plays its sounds; music takes the place of what is playing.
class SingleAudioData : public AudioData {
  ENGINE_CLASS(SingleAudioData, AudioData)

 public:
  void Apply(const std::string& id) const override;
};

class StopAudioData : public AudioData {
  ENGINE_CLASS(StopAudioData, AudioData)

 public:
  void Apply(const std::string& id) const override;

 private:
  float _crossFadeTime = 0;  // seconds
};

/// Plays its first id, with the current biome in the place of "{0}".
class WorldAudioData : public SingleAudioData {
  ENGINE_CLASS(WorldAudioData, SingleAudioData)

 public:
  List<std::string> GetAudioIDs() const override;
};

}  // namespace gearlock

#pragma once
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/audio/AudioCatalogue.h"

namespace engine {

/// What goes to the loudspeakers. The game says each frame how loud everything is; two threads make and mix samples.
class AudioOutput {
 public:
  struct Voice {
    std::shared_ptr<const AudioClip> clip;
    double position = 0;  // frames
    float rate = 1;
    bool isMuffled = true;  // by the mixer's cutoff

    std::atomic<float> gain{0};
    std::atomic<bool> isPaused{false}, isOver{false};
    std::atomic<bool> isReady{false};  // its samples are made

    float heardGain = 0;
    std::shared_ptr<const AudioSamples> samples;
  };

  /// Null without a usable sound device.
  static std::unique_ptr<AudioOutput> Open();
  /// Without a device: somebody else calls Mix.
  AudioOutput();
  ~AudioOutput();

  std::shared_ptr<Voice> Start(std::shared_ptr<const AudioClip> clip, float startSeconds, float rate, bool isMuffled);
  /// Makes samples in the background, urgent ones first.
  void Prepare(std::shared_ptr<const AudioClip> clip, bool isUrgent);
  void SetCutoff(float hertz) { _cutoff = hertz; }

  /// Each frame: when the sound server has ended, and there is one again, it is used.
  void KeepDevice();

  /// Adds up all voices for the next moment: left and right in turn.
  void Mix(float* frames, int count);

 private:
  uint32_t OpenDevice();
  void MakeSamples(bool makesLongClips);
  void Limit(float* frames, int count);

  uint32_t _device = 0;
  std::chrono::steady_clock::time_point _nextLook;
  std::mutex _voicesMutex;
  std::vector<std::shared_ptr<Voice>> _voices;
  std::vector<float> _muffled;
  std::atomic<float> _cutoff{22050};
  float _low[2][2] = {};
  float _limiterGain = 1;

  std::mutex _queueMutex;
  std::condition_variable _queueFilled;
  std::deque<std::shared_ptr<const AudioClip>> _queue;
  std::atomic<bool> _ends{false};
  std::thread _effectMaker, _musicMaker;
};

}  // namespace engine

#include "engine/audio/AudioOutput.h"

#include <SDL.h>

#include <numbers>

namespace engine {
namespace {
constexpr int kFramesAtOnce = 512;  // 12 ms
/// Milliseconds that a sound server has in store. SDL would let it have as little as is mixed at once, and it would run
/// dry while the processor draws the picture. Both lie between a press and its sound.
constexpr char kServerStore[] = "40";
}  // namespace

std::unique_ptr<AudioOutput> AudioOutput::Open() {
  setenv("PULSE_LATENCY_MSEC", kServerStore, false);
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return nullptr;
  auto output = std::make_unique<AudioOutput>();
  output->_device = output->OpenDevice();
  if (!output->_device) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return nullptr;
  }
  SDL_PauseAudioDevice(output->_device, 0);
  return output;
}

uint32_t AudioOutput::OpenDevice() {
  SDL_AudioSpec wanted{};
  wanted.freq = SoundBuffer::kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = kFramesAtOnce;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* bytes, int size) {
    static_cast<AudioOutput*>(self)->Mix(reinterpret_cast<float*>(bytes), size / static_cast<int>(2 * sizeof(float)));
  };
  return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

void AudioOutput::KeepDevice() {
  const auto now = std::chrono::steady_clock::now();
  if (!_device || now < _nextLook) return;
  _nextLook = now + std::chrono::seconds(2);
  if (SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) return;
  const uint32_t device = OpenDevice();
  if (!device) return;  // the lost one still lets sounds run on and end
  SDL_CloseAudioDevice(std::exchange(_device, device));
  SDL_PauseAudioDevice(_device, 0);
}

AudioOutput::AudioOutput() : _effectMaker([this] { MakeSamples(false); }), _musicMaker([this] { MakeSamples(true); }) {}

AudioOutput::~AudioOutput() {
  if (_device) {
    SDL_CloseAudioDevice(_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  {
    std::lock_guard lock(_queueMutex);
    _ends = true;
  }
  _queueFilled.notify_all();
  _effectMaker.join();
  _musicMaker.join();
}

std::shared_ptr<AudioOutput::Voice> AudioOutput::Start(std::shared_ptr<const AudioClip> clip, float startSeconds,
                                                       float rate, bool isMuffled) {
  auto voice = std::make_shared<Voice>();
  voice->clip = clip;
  voice->position = startSeconds * SoundBuffer::kRate;
  voice->rate = rate;
  voice->isMuffled = isMuffled;
  voice->samples = clip->Samples();
  voice->isReady = voice->samples != nullptr;
  if (!voice->samples) Prepare(std::move(clip), true);
  std::lock_guard lock(_voicesMutex);
  _voices.push_back(voice);
  return voice;
}

void AudioOutput::Prepare(std::shared_ptr<const AudioClip> clip, bool isUrgent) {
  if (clip->Samples()) return;
  {
    std::lock_guard lock(_queueMutex);
    _queue.insert(isUrgent ? _queue.begin() : _queue.end(), std::move(clip));
  }
  _queueFilled.notify_all();
}

// Music takes seconds to make: the sound of a press must not wait for it, nor the first piece for all the effects.
void AudioOutput::MakeSamples(bool makesLongClips) {
  const auto isMine = [&](const auto& waiting) { return (waiting->Seconds() > 10) == makesLongClips; };
  while (!_ends) {
    std::shared_ptr<const AudioClip> clip;
    {
      std::unique_lock lock(_queueMutex);
      _queueFilled.wait(lock, [&] { return _ends || std::ranges::any_of(_queue, isMine); });
      if (_ends) return;
      const auto next = std::ranges::find_if(_queue, isMine);
      clip = std::move(*next);
      _queue.erase(next);
    }
    clip->Make(&_ends);
  }
}

void AudioOutput::Mix(float* frames, int count) {
  std::fill(frames, frames + count * 2, 0.0f);
  _muffled.assign(static_cast<size_t>(count) * 2, 0.0f);
  std::vector<std::shared_ptr<Voice>> voices;
  {
    std::lock_guard lock(_voicesMutex);
    std::erase_if(_voices, [](const auto& voice) { return voice->isOver && voice->heardGain == 0; });
    voices = _voices;
  }
  for (const auto& voice : voices) {
    if (!voice->samples) {
      voice->samples = voice->clip->Samples();
      voice->isReady = voice->samples != nullptr;
    }
    if (!voice->samples || voice->samples->Frames() < 2) {
      if (voice->samples) voice->isOver = true;
      continue;
    }
    // Silent steps into and out of a pause or an end, or there would be clicks.
    const float wanted = voice->isPaused || voice->isOver ? 0 : voice->gain.load();
    if (voice->isPaused && voice->heardGain == 0) continue;
    if (voice->position == 0 && !voice->samples->isLoop) voice->heardGain = wanted;  // it has an attack of its own
    const float step = (wanted - voice->heardGain) / static_cast<float>(count);
    const std::vector<int16_t>& samples = voice->samples->frames;
    const size_t length = voice->samples->Frames();
    float* target = voice->isMuffled ? _muffled.data() : frames;
    float gain = voice->heardGain;
    bool hasEnded = false;
    for (int i = 0; i < count; ++i) {
      if (voice->position >= static_cast<double>(length)) {
        if (!voice->samples->isLoop) {
          voice->isOver = hasEnded = true;
          break;
        }
        voice->position = std::fmod(voice->position, static_cast<double>(length));
      }
      const size_t at = static_cast<size_t>(voice->position);
      const size_t next = at + 1 < length ? at + 1 : voice->samples->isLoop ? 0 : at;
      const float share = static_cast<float>(voice->position - static_cast<double>(at));
      gain += step;
      for (int side = 0; side < 2; ++side) {
        const float a = samples[at * 2 + side], b = samples[next * 2 + side];
        target[i * 2 + side] += (a + (b - a) * share) * (gain / 32768);
      }
      voice->position += voice->rate;
    }
    voice->heardGain = hasEnded ? 0 : wanted;
  }
  const float cutoff = _cutoff;
  const float pass = cutoff >= 20000 ? 1 : 1 - std::exp(-2 * std::numbers::pi_v<float> * cutoff / SoundBuffer::kRate);
  for (int i = 0; i < count * 2; ++i) {
    float sample = _muffled[static_cast<size_t>(i)];
    for (float& low : _low[i % 2]) sample = low += pass * (sample - low);
    frames[i] += sample;
  }
  Limit(frames, count);
}

// Turns everything down while it is too loud, since waves with their tops cut off crackle.
void AudioOutput::Limit(float* frames, int count) {
  constexpr float kCeiling = 0.8f, kRoom = 1 - kCeiling;
  constexpr float kAttack = 0.05f, kRelease = 0.0001f;  // shares of the way per sample: 0.2 ms and 0.1 s
  float peak = kCeiling;
  for (int i = 0; i < count * 2; ++i) peak = std::max(peak, std::abs(frames[i]));
  const float wanted = kCeiling / peak;
  for (int i = 0; i < count * 2; ++i) {
    _limiterGain += (wanted - _limiterGain) * (wanted < _limiterGain ? kAttack : kRelease);
    const float sample = frames[i] * _limiterGain;
    const float excess = std::abs(sample) - kCeiling;  // what comes faster than the attack is rounded off
    frames[i] = excess <= 0 ? sample : std::copysign(kCeiling + kRoom * std::tanh(excess / kRoom), sample);
  }
}

}  // namespace engine

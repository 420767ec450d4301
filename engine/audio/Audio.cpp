#include "engine/audio/Audio.h"

#include <filesystem>

#include "engine/asset/Assets.h"
#include "engine/audio/SampleKeeper.h"
#include "engine/math/Random.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

constexpr float kCrossFade = 0.5f;      // seconds
constexpr float kTwinSeconds = 0.03f;   // ears can't tell two beginnings apart that are nearer
constexpr float kHighestPitch = 20000;  // Hz; a mixer that lets this through muffles nothing

/// Catalogues are the same for all games of a process, and so are the samples made for them.
std::shared_ptr<const AudioCatalogue> SharedCatalogue(const std::string& folder) {
  static std::map<std::string, std::weak_ptr<const AudioCatalogue>> known;
  std::weak_ptr<const AudioCatalogue>& place = known[folder];
  std::shared_ptr<const AudioCatalogue> catalogue = place.lock();
  if (!catalogue) place = catalogue = AudioCatalogue::Open(folder);
  return catalogue;
}

}  // namespace

ENGINE_SYSTEM_NODE(Audio, 70)

static const NameKind soundIds("sound", [](std::string_view id) { return Audio::Current().FindItem(id) != nullptr; });

Audio::Audio() : _catalogue(std::make_shared<AudioCatalogue>()) {}
Audio::~Audio() = default;

Audio& Audio::Current() { return Game::Current().Get<Audio>(); }

void Audio::OnGameStarted() {
  const GameSettings& settings = Game::Current().Settings();
  if (!settings.contentFolder.empty()) _catalogue = SharedCatalogue(settings.contentFolder + "/sounds");
  if (!settings.hasWindow) return;
  SetOutput(AudioOutput::Open());
  if (!_output) LogWarning("No sound device: playing without sound.");
}

void Audio::SetCatalogue(std::shared_ptr<const AudioCatalogue> catalogue) {
  _catalogue = std::move(catalogue);
  _keeper = _output ? std::make_unique<SampleKeeper>(_catalogue, *_output) : nullptr;
}

void Audio::SetOutput(std::unique_ptr<AudioOutput> output) {
  _output = std::move(output);
  SetCatalogue(_catalogue);
}

// ---- One sound ----

void PlayingSound::Stop(float fadeOut) {
  if (_isStopping) return;
  _isStopping = true;
  const bool isHeard = _pause.now > 0 && _delay <= 0 && _position > 0;  // not if it began in this very frame
  _end.To(0, isHeard ? fadeOut : 0);
}

void PlayingSound::Pause(float fadeOut) { _pause.To(0, fadeOut); }
void PlayingSound::Unpause(float fadeIn) { _pause.To(1, fadeIn); }

std::shared_ptr<const AudioItem> Audio::FindItem(std::string_view id) const { return _catalogue->Find(id); }

Shared<PlayingSound> Audio::Play(std::string_view id, float volume, float delay, float startTime) {
  const std::shared_ptr<const AudioItem> item = FindItem(id);
  if (!item || item->clips.empty()) return nullptr;
  Shared<PlayingSound> sound = Make<PlayingSound>();
  sound->_id = id;
  sound->_item = item;
  // Chance that only ears notice leaves the game's own chance alone.
  static Random chance;
  sound->_clip = item->clips[static_cast<size_t>(chance.Range(0, static_cast<int>(item->clips.size())))];
  if (!item->IsMusic() && !sound->_clip->IsLoop() && IsCategoryPaused(item->category)) return nullptr;
  if (item->pitchSpread > 0) sound->_rate = std::pow(2.0f, chance.Range(-item->pitchSpread, item->pitchSpread) / 12);
  sound->_volume = volume;
  sound->_delay = delay;
  sound->_position = std::clamp(startTime, 0.0f, sound->Length());
  _sounds.push_back(sound);
  if (delay <= 0) StartVoice(*sound);
  return sound;
}

void Audio::StartVoice(PlayingSound& sound) {
  if (!_output) return;
  _keeper->Use(sound._item, SceneManager::ActiveName());
  // Twenty boarders that land together are heard once: copies of a sound add up to a bang.
  const auto isTwin = [&](const Shared<PlayingSound>& other) {
    return other->_item == sound._item && other->_voice && other->IsPlaying() && other->_position < kTwinSeconds;
  };
  if (!sound._clip->IsLoop() && !sound._item->IsMusic() && std::ranges::any_of(_sounds, isTwin)) return;
  const bool isMuffled = sound._item->category != "SFX_UI";
  sound._voice = _output->Start(sound._clip, sound._position, sound._rate, isMuffled);
  sound._voice->gain = GainOf(sound);
}

void Audio::Stop(std::string_view id, float fadeOut) {
  for (const auto& sound : _sounds)
    if (sound->Id() == id) sound->Stop(fadeOut);
}

bool Audio::IsPlaying(std::string_view id) const {
  return std::any_of(_sounds.begin(), _sounds.end(),
                     [&](const auto& sound) { return sound->Id() == id && sound->IsPlaying(); });
}

void Audio::Preload(std::string_view id) {
  const std::shared_ptr<const AudioItem> item = FindItem(id);
  if (!item || !_output) return;
  if (item->IsMusic())
    _keeper->Use(item, SceneManager::ActiveName());
  else
    _keeper->Hold(item);
  for (const auto& clip : item->clips) _output->Prepare(clip, false);
}

// ---- Music ----

Shared<PlayingSound> Audio::PlayMusic(std::string_view id, float volume, float delay, float startTime) {
  Shared<PlayingSound> music = Play(id, volume, delay, startTime);
  if (!music) return nullptr;
  StopMusic(kCrossFade);
  _music = music;
  return music;
}

Shared<PlayingSound> Audio::CurrentMusic() const { return _music && _music->IsPlaying() ? _music : nullptr; }

void Audio::StopMusic(float fadeOut) {
  if (_music) _music->Stop(fadeOut);
  _music = nullptr;
}
void Audio::PauseMusic(float fadeOut) {
  if (_music) _music->Pause(fadeOut);
}
void Audio::UnpauseMusic(float fadeIn) {
  if (_music) _music->Unpause(fadeIn);
}

// ---- Categories and the mixer ----

Audio::Category& Audio::FindCategory(std::string_view name) {
  for (Category& category : _categories)
    if (category.name == name) return category;
  return _categories.emplace_back(Category{std::string(name)});
}

void Audio::SetCategoryVolume(std::string_view category, float volume) {
  FindCategory(category).volume = std::max(volume, 0.0f);
}
float Audio::CategoryVolume(std::string_view category) { return FindCategory(category).volume; }
void Audio::PauseCategory(std::string_view category, float fadeOut) { FindCategory(category).pause.To(0, fadeOut); }
void Audio::UnpauseCategory(std::string_view category, float fadeIn) { FindCategory(category).pause.To(1, fadeIn); }
bool Audio::IsCategoryPaused(std::string_view category) { return FindCategory(category).pause.target == 0; }

void Audio::FadeInCategory(std::string_view category, float seconds) {
  AudioFade& fade = FindCategory(category).fade;
  fade.now = 0;
  fade.To(1, seconds);
}

void Audio::BlendTo(const Map<std::string, float>& decibels, float cutoff, float seconds) {
  for (const auto& [name, value] : decibels) FindCategory(name);
  for (Category& category : _categories) category.mix.To(decibels.Get(category.name), seconds);
  _octaves.To(std::log2(kHighestPitch / std::clamp(cutoff, 100.0f, kHighestPitch)), seconds);
}

float Audio::HeardVolume(std::string_view name) {
  const Category& category = FindCategory(name);
  return category.volume * category.pause.now * category.fade.now * std::pow(10.0f, category.mix.now / 20);
}

float Audio::GainOf(const PlayingSound& sound) {
  // Ears want squares. At 0.7, where the players' sliders start, everything is as loud as its recipe says.
  // The mixer's decibels count once.
  const Category& category = FindCategory(sound._item->category);
  const float slider = category.volume * category.pause.now * category.fade.now;
  return 2 * slider * HeardVolume(sound._item->category) * sound._volume * sound._item->volume * sound._end.now *
         sound._pause.now;
}

void Audio::Animate() {
  if (_output) _output->KeepDevice();
  const float seconds = Time::UnscaledDelta();
  for (Category& category : _categories)
    for (AudioFade* fade : {&category.pause, &category.fade, &category.mix}) fade->Advance(seconds);
  _octaves.Advance(seconds);
  if (_output) {
    _output->SetCutoff(kHighestPitch / std::exp2(_octaves.now));
    _keeper->Enter(SceneManager::ActiveName());
  }

  for (const auto& entry : _sounds) {
    PlayingSound& sound = *entry;
    sound._pause.Advance(seconds);
    sound._end.Advance(seconds);
    const bool isPaused = sound._pause.now == 0 || FindCategory(sound._item->category).pause.now == 0;
    if (sound._isStopping && (sound._end.now == 0 || isPaused)) sound._isOver = true;
    if (!isPaused && !sound._isOver) Advance(sound, seconds);
    if (!sound._voice) continue;
    sound._voice->gain = GainOf(sound);
    sound._voice->isPaused = isPaused;
    if (sound._isOver) sound._voice->isOver = true;
  }
  std::erase_if(_sounds, [](const auto& sound) { return sound->_isOver; });
  if (_music && _music->_isOver) _music = nullptr;
}

void Audio::Advance(PlayingSound& sound, float seconds) {
  if (sound._delay > 0) {
    sound._delay -= seconds;
    if (sound._delay > 0) return;
    seconds = -sound._delay;
    StartVoice(sound);
  }
  if (sound._voice && !sound._voice->isReady) return;  // still being made
  sound._position += seconds * sound._rate;
  if (sound._position < sound.Length()) return;
  if (sound._clip->IsLoop()) {
    sound._position = std::fmod(sound._position, sound.Length());
  } else {
    sound._position = sound.Length();
    sound._isOver = !sound._voice || sound._voice->isOver;
  }
}

}  // namespace engine

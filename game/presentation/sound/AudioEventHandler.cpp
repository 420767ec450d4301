/*
 * Plays the sounds tied to event channels and keeps the volumes and pauses of the sound categories
 * up to date. On waking it indexes the mappings by channel name; a raised name is looked up there
 * and its mappings are applied, or the name is queued while the game lacks the focus. A change of
 * a followed flag first sets the categories and then, with the focus back, replays the queue.
 */
#include "game/presentation/sound/AudioEventHandler.h"

#include "engine/audio/Audio.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Singleton.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/sound/AudioData.h"

namespace gearlock {

namespace {

constexpr const char* kMusicCategory = "Music";
constexpr const char* kUICategory = "SFX_UI";
constexpr const char* kSfxCategories[] = {
    "SFX_Character", "SFX_Character_Conveyor", "SFX_Character_Scrap", "SFX_Gameplay",
    "SFX_Gremlin",   "SFX_Modifier",           "SFX_Screen",          "SFX_WorldMap"};

bool HasFocus() { return PauseExtension::GetIsFocusVariable()->Value(); }

void SetPaused(const char* category, bool isPaused) {
  if (isPaused)
    Audio::Current().PauseCategory(category);
  else
    Audio::Current().UnpauseCategory(category);
}

}  // namespace

DESCRIBE(AudioEventHandler) {
  FIELDS(_sceneCreatedEvent, _preloaded);
  OPERATIONS(PlayEvent, UpdateSound, StopAllBGM);
}

void AudioEventHandler::OnWake() {
  if (!ClaimInstance(_instance, this)) return;
  KeepAcrossLoadsIfRoot(GetObject());

  if (_sceneCreatedEvent) _sceneCreatedEvent->Raise(GetSceneName(), this);
  UpdateSound();
  SaveGameSettingVariable::Get()->OnUpdate += {this, &Self::UpdateSound};
  // A mapping is listed under each of its channels, and one channel may play several mappings.
  for (const Ref<AudioData>& mapping : AssetStore::LoadFolder<AudioData>("Audio/Data"))
    for (const std::string& eventName : mapping->TriggerList) SingleAudioDatas.GetOrAdd(eventName).Add(mapping);
  for (const Ref<AudioData>& mapping : _preloaded)
    for (const std::string& id : mapping->GetAudioIDs()) Audio::Current().Preload(id);
}

void AudioEventHandler::OnEnabled() {
  WhileEnabled(GameEventRelayer::OnRelay(), {this, &Self::OnEventRaised});
  for (const Ref<BoolVariable>& flag : PauseExtension::Reasons())
    Follow(flag->OnValueChange(), {this, &Self::OnGameStateChanged});
}

void AudioEventHandler::OnEventRaised(std::string eventName) {
  const auto* mappings = SingleAudioDatas.Find(eventName);
  if (!mappings) return;
  if (HasFocus()) {
    for (const Ref<AudioData>& mapping : *mappings) PlayEvent(mapping);
    return;
  }
  // A session goes on without the focus: all that it raised meanwhile would sound in one blast. The last ones count.
  constexpr int kMostDelayedOfOneName = 2;
  // A third raise of a name makes room first, so at most two of that name wait.
  if (std::ranges::count(_delayedAudioEventForUnfocus, eventName) >= kMostDelayedOfOneName)
    _delayedAudioEventForUnfocus.Remove(eventName);
  _delayedAudioEventForUnfocus.Add(std::move(eventName));
}

void AudioEventHandler::PlayEvent(Ref<AudioData> audioData) {
  for (const std::string& id : audioData->GetAudioIDs()) audioData->Apply(id);
}

void AudioEventHandler::UpdateSound() {
  const SettingData& settings = SaveGameSettingVariable::Get()->Data();
  // Switching effects off leaves the stored volume alone: at 0.7, off gives 0 and on gives 0.7
  // again.
  const float effects = settings.SFX ? settings.SFX_Volume : 0;
  Audio& audio = Audio::Current();
  audio.SetCategoryVolume(kMusicCategory, settings.BGM ? settings.BGM_Volume : 0);
  audio.SetCategoryVolume(kUICategory, effects);
  for (const char* category : kSfxCategories) audio.SetCategoryVolume(category, effects);
}

void AudioEventHandler::StopAllBGM() { Audio::Current().StopMusic(0.3f); }

void AudioEventHandler::OnGameStateChanged() {
  PauseCategories();
  if (!HasFocus()) return;
  // The queue is emptied before the replay, so a name that has to wait again goes into the new
  // queue and not into the one being walked.
  for (const std::string& eventName : std::exchange(_delayedAudioEventForUnfocus, {})) OnEventRaised(eventName);
}

// Music plays on through a plain pause and stops only without the focus or a controller; the
// effects rest in all three cases. The UI category isn't touched, so a pause doesn't silence it.
void AudioEventHandler::PauseCategories() {
  const bool isStopped = !HasFocus() || PauseExtension::GetIsControllerDisconnectedVariable()->Value();
  SetPaused(kMusicCategory, isStopped);
  const bool isResting = isStopped || PauseExtension::GetPauseVariable()->Value();
  for (const char* category : kSfxCategories) SetPaused(category, isResting);
}

}  // namespace gearlock

// Records that travel on event channels.
#pragma once
#include "game/core/Core.h"

namespace engine {
// Declared in its own namespace, because a declaration inside gearlock would name a different
// class.
class Quest;
}

namespace gearlock {

ENGINE_ENUM(EReplaceAnimType, None, SetOverrideOneTime, SetOverrideLoop, RemoveOverrideOneTime, RemoveOverrideLoop);

struct AnimationReplacer {
  EReplaceAnimType Type = EReplaceAnimType::None;
  std::string AnimationName;
  ENGINE_STRUCT(AnimationReplacer, Type, AnimationName)
};

struct QuestEventData {
  // The qualified type keeps the class apart from the member of the same name.
  Ref<engine::Quest> Quest;
  Callback<void()> Action;
};

/// Hears the id of the sound that was started.
using SoundCallbackEvent = Callback<void(int)>;

struct SoundEvent {
  std::string EventName;
  // Starts at 0, so a sender that sets no volume sends 0.
  float Volume = 0;
  bool Loop = false;
  bool Persist = false;
  float FadeInSeconds = 0;
  float FadeOutSeconds = 0;
  float CurrentMusicfadeOutSeconds = 0;
  Ref<SceneObject> SourceTransform;
  SoundCallbackEvent ResultCallback;
  // ResultCallback is the one member that is not listed here.
  ENGINE_STRUCT(SoundEvent, EventName, Volume, Loop, Persist, FadeInSeconds, FadeOutSeconds, CurrentMusicfadeOutSeconds,
                SourceTransform)
};

}  // namespace gearlock

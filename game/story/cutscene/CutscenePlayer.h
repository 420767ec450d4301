#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
}

namespace gearlock {

class CutsceneData;

/// Plays the cutscenes. The first one lives as long as the game.
/// Unfinished: it loads cutscenes, but can't play them yet.
class CutscenePlayer : public Component {
  ENGINE_CLASS(CutscenePlayer, Component)

 public:
  static inline GameLocal<Ref<CutscenePlayer>> instance;

  static void PreloadCutsceneData(const std::string& cutsceneName);
  /// Loads one that was not preloaded; none for an unknown name.
  static Ref<CutsceneData> TryGetPreloadCutsceneData(const std::string& cutsceneName);
  static void ClearAllPreloadedCutsceneData() { _preloaded->Clear(); }

  /// Lifts the player's own fader.
  void FadeIn(float duration);

 private:
  void OnWake() override;

  static inline GameLocal<Map<std::string, Ref<CutsceneData>>> _preloaded;

  Ref<Image> fader;
};

}  // namespace gearlock

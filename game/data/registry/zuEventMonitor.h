#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Flags that tutorials and screens set and others read to block input. They last as long as the game and are never
/// saved.
class zuEventMonitor {
 public:
  static inline GameLocal<bool> IsNowBattle, IsWorldMapVisible, IsWorldMapSelecting, IsPauseView, IsUISetting;

  static bool IsLanguageSettingAndRemappingDisable() { return IsNowBattle || IsWorldMapVisible; }
  /// True while the projectile info must not open.
  static bool IsShowProjectileInfo() { return IsPauseView || IsUISetting; }

  /// Holds only during the opening tutorials.
  static void SetInputLock();
  static void ReleaseInputLock() { InputLock = false; }
  static bool IsTutorialInputLock() { return *InputLock; }

  // The research screen hides its way back between two cutscenes of its tutorial.
  static void SetResearchStartFlag() { *Search_Tutrial_Event_Moniter |= kResearchOpened; }
  static void SetResearchEndFlag() { Search_Tutrial_Event_Moniter = 0; }
  /// Hears the name of every raised channel.
  static void SetResearchEventFlag(std::string_view eventName);
  static bool IsTutrialCancelDisable() { return HasResearchBits(kResearchOpened | kTabletCutsceneEnded); }
  static bool IsTutrialCancelVisible() { return HasResearchBits(kResearchOpened | kBoughtItemCutsceneEnded); }
  static void SetTutrialCancelVisible() { *Search_Tutrial_Event_Moniter &= ~kTabletCutsceneEnded; }
  static void SetTutrialCancelDisiable() { *Search_Tutrial_Event_Moniter &= ~kBoughtItemCutsceneEnded; }

  /// Counts only for the tutorial that shows the menu after the opening.
  static void MainMenuTutrialInputSkip(const std::string& tutorialName, bool value) {
    if (tutorialName == "Tutorial_Opening_Done") _IsMainMenuTutrialInputSkip = value;
  }

 private:
  enum ResearchBit { kResearchOpened = 1, kTabletCutsceneEnded = 2, kBoughtItemCutsceneEnded = 4 };

  static bool HasResearchBits(int bits) { return (*Search_Tutrial_Event_Moniter & bits) == bits; }

  static inline GameLocal<bool> InputLock, _IsMainMenuTutrialInputSkip;
  static inline GameLocal<int> Search_Tutrial_Event_Moniter;
};

}  // namespace gearlock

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

  /// Hears the name of every raised channel.
  static void SetResearchEventFlag(std::string_view eventName);

 private:
  enum ResearchBit { kTabletCutsceneEnded = 2, kBoughtItemCutsceneEnded = 4 };

  static inline GameLocal<bool> InputLock;
  static inline GameLocal<int> Search_Tutrial_Event_Moniter;
};

}  // namespace gearlock

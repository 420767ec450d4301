#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Where achievements meet a platform's service. No platform has one yet, so all only note what they were told.
class PlatformAchievement : public Component {
  ENGINE_CLASS(PlatformAchievement, Component)

 public:
  virtual bool IsReady() const { return true; }
  /// `progress` is 0 to 1.
  virtual void SetAchievementProgress(const std::string& stringId, int intId, float progress);

  std::string debugs;  // of this frame

 private:
  void OnLateUpdate() override { debugs.clear(); }
};

class GenericAchievementController : public PlatformAchievement {
  ENGINE_CLASS(GenericAchievementController, PlatformAchievement)
};

class PS4AchievementController : public PlatformAchievement {
  ENGINE_CLASS(PS4AchievementController, PlatformAchievement)
};

class XboxAchievementController : public PlatformAchievement {
  ENGINE_CLASS(XboxAchievementController, PlatformAchievement)
};

}  // namespace gearlock

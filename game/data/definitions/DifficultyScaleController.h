#pragma once
#include "game/core/Core.h"

namespace gearlock {

class MissionSingle;

/// Lets a scene's events move the run's difficulty on.
class DifficultyScaleController : public Component {
  ENGINE_CLASS(DifficultyScaleController, Component)

 public:
  /// The mission's stars come on top, after the first section's span has been set.
  void GameStart();
  void BattleWin();
  void SectionDone();

 private:
  Ref<MissionSingle> _currentMission;  // the run's mission when not set
};

}  // namespace gearlock

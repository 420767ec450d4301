#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A place on the stage to which the crew comes back.
/// Unfinished: nobody comes back to it yet.
class StageCheckpoint : public Component {
  ENGINE_CLASS(StageCheckpoint, Component)

 public:
  /// A checkpoint has no menu to open.
  void OpenMenu() {}

  int ID = 0;
};

}  // namespace gearlock

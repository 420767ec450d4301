#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The scale of the whole picture, for displays that cut off its edges.
/// Unfinished: there is no screen to choose a scale on, and nothing draws through the material yet.
class ScreenAdjustController : public Component {
  ENGINE_CLASS(ScreenAdjustController, Component)

 public:
  /// Writes it into the material through which the picture is shown; 1 is unscaled.
  static void ApplyScale(float scale);

  /// Stores 1 where no scale was ever chosen, and completes at once.
  void StartAdjust(Callback<void()> onComplete);
};

}  // namespace gearlock

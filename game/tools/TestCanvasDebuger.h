#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Switches for trying out how heroes handle.
/// Unfinished: it has one switch and no panel yet.
class TestCanvasDebuger {
 public:
  static bool IsSkiddingEnabled() { return !*_isSkiddingDisabled; }
  static void ToggleSkidding() { _isSkiddingDisabled = IsSkiddingEnabled(); }

 private:
  static inline GameLocal<bool> _isSkiddingDisabled;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Reports when the first finger comes down anywhere.
class TapTouchInputDetect : public Component {
  ENGINE_CLASS(TapTouchInputDetect, Component)

 public:
  void RegisterSwipeAction(Callback<void()> action) { onTapEvent += std::move(action); }
  void UnregisterSwipeAction(const Callback<void()>& action) { onTapEvent -= action; }
  /// Takes effect two frames later, so that the tap that opened a screen doesn't answer it. Calls in between are
  /// ignored.
  void SetDetectInput(bool detect);

 private:
  void OnUpdate() override;
  void OnDisabled() override { _detectInputCorout.Stop(); }
  Routine SetLater(bool detect);

  bool _detectInput = true;
  WiredEvent<> onTapEvent;

  Routine _detectInputCorout;
};

}  // namespace gearlock

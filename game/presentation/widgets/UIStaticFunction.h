#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// The sounds of buttons, by way of the channels that the sound scene listens for.
class UIStaticFunction {
 public:
  static void OnButtonSelect();
  static void OnButtonConfirm();
  static void OnButtonNegative() { OnButtonRefused(UICancelTrigger()); }
  /// The same by a channel of one's own.
  static void OnButtonRefused(const Ref<GameEvent>& channel);
  /// In this frame.
  static bool WasRefused();
  static void OnButtonPositive();
  /// Before a control is selected by code: that one selection makes no sound.
  static void SkipFirstSelect() { _skipFirstSelect = true; }
  /// Selects a control without the sound, and leaves the next selection its own.
  static void SelectQuietly(const Ref<Component>& control);

 private:
  ASSET(GameEvent, UISelectTrigger, "EventTrigger/UI/Trigger_UI_Select");
  ASSET(GameEvent, UIConfirmTrigger, "EventTrigger/UI/Trigger_UI_Confirm");
  ASSET(GameEvent, UICancelTrigger, "EventTrigger/UI/Trigger_UI_Cancel");
  ASSET(GameEvent, UIPositiveTrigger, "EventTrigger/UI/Trigger_UI_Positive");

  static inline GameLocal<bool> _skipFirstSelect;
  static inline GameLocal<uint64_t> _lastRefusal;  // frame
};

}  // namespace gearlock

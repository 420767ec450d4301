#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// The sounds of buttons, by way of the channels that the sound scene listens for.
class UIStaticFunction {
 public:
  static void OnButtonSelect();
  static void OnButtonConfirm();
  static void OnButtonNegative();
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
};

}  // namespace gearlock

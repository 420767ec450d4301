#pragma once
#include "game/core/AssetPath.h"
#include "game/core/input/InputButtons.h"

namespace gearlock {

/// Which action of content/input/Controls.json stands behind each button.
class InputData : public DataAsset {
  ENGINE_CLASS(InputData, DataAsset)

 public:
  ASSET(InputData, Get, "Variable/Input/Variable_Control_Input");

  /// -1 for a button without an action.
  int GetInputIntByEnum(InputButtons button) const;
  /// What the mixer source calls the button; empty for those that it lacks.
  static std::string GetMixerButtonName(InputButtons button);

  int Horizontal = -1, Vertical = -1, Attack = -1, Grab = -1, Throw = -1, RotateLeft = -1;
  int ShowProjectileInfo = -1, Ping = -1, PreviousTutorial = -1, NextTutorial = -1, Pause = -1;
  int UIHorizontal = -1, UIVertical = -1, UISubmit = -1, UICancel = -1, UIJumpPrevious = -1, UIJumpNext = -1;
  int ZoomInOut = -1, BuyMod = -1;
};

}  // namespace gearlock

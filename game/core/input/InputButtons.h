#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// What a player can press or push, whatever the device. `Action` is the grab button.
ENGINE_ENUM(InputButtons, Horizontal, Vertical, Attack, Action, Help, Throw, RotateRight, RotateLeft,
            ShowProjectileInfo, PreviousTutorial, NextTutorial, Ping, UIHorizontal, UIVertical, UISubmit, UICancel,
            Pause, UIJumpPrevious, UIJumpNext, ZoomInOut, BuyMod);

}  // namespace gearlock

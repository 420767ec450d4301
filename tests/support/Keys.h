#pragma once
#include "engine/input/Input.h"

namespace engine {

/// On the keyboard of the current game.
inline void SetKeyDown(KeyCode key, bool isDown) {
  Input::Current().Keyboard()->SetElement(static_cast<int>(key), isDown);
}

}  // namespace engine

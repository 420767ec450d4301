#pragma once
#include "engine/input/Input.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

/// Player 1 joins the current game with the keyboard.
inline void SitDown() {
  VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(1));
  Input::Current().GetPlayer(0)->AddController(Input::Current().Keyboard());
}

/// Player 2 joins with the first gamepad, which must have been there for a frame.
inline void SeatFriend() {
  VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(2));
  Input::Current().GetPlayer(1)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
}

}  // namespace gearlock

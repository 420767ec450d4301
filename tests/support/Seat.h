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

}  // namespace gearlock

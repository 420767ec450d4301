#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class IntVariable;
class StringsVariable;

/// Counts the outcome of battles, for this run and for all time. Scenes wire it to their events.
class GameResultData : public Component {
  ENGINE_CLASS(GameResultData, Component)

 public:
  ASSET(IntVariable, PlaythroughWinTimes, "Variable/Gamestate/Variable_State_PlaytroughWinCount");
  ASSET(StringsVariable, PlaythroughDefeatedTanks, "Variable/Gamestate/Variable_State_PlaytroughDefeatedTanks");

  void Win();
  void Lose();
  void NewPlaythrough();
};

}  // namespace gearlock

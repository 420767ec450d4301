/*
 * Keeps four curves over the number of players and reads them at a given count. Each share has its
 * own curve, so changing one leaves the other three as they are.
 */
#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// How the battle difficulty is shared out, in percent.
class DifficultyDistributionSettingVariable : public DataAsset {
  ENGINE_CLASS(DifficultyDistributionSettingVariable, DataAsset)

 public:
  float MonsterRatioPerPlayer(int playerCount) const { return _monsterDistirbutionPerPlayer.Evaluate(playerCount); }
  float TankAIRatioPerPlayer(int playerCount) const { return _tankAIDistributionPerPlayer.Evaluate(playerCount); }
  float LevelRatioPerPlayer(int playerCount) const { return _levelDistributionPerPlayer.Evaluate(playerCount); }
  // Reads the break delay curve, which is handled as a share like the others.
  float ConveyorRatioPerPlayer(int playerCount) const { return _conveyorBreakDelayPerPlayer.Evaluate(playerCount); }

 private:
  Curve _monsterDistirbutionPerPlayer;
  Curve _tankAIDistributionPerPlayer;
  Curve _levelDistributionPerPlayer;
  Curve _conveyorBreakDelayPerPlayer;
};

}  // namespace gearlock

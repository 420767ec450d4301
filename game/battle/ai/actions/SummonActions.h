#pragma once
// Actions of a tank's AI that send boarders to the players' tank.
#include "engine/math/Curve.h"
#include "game/battle/ai/TankAIAction.h"

namespace gearlock {

class TankAIActionSummonEnemy : public TankAIAction {
  ENGINE_CLASS(TankAIActionSummonEnemy, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;
  TankAIActionThreatData GetActionThreatLevel() const override { return {TankAIActionThreatType::monster, 1}; }

 private:
  List<std::string> SpawnEnemy;
  bool countedAsMonsterValueBufferReduction = true;  // they are paid from the battle's budget for boarders
  bool isLimitedByMaxEnemy = true;
};

/// Sends whatever the battle's budget for boarders pays for.
class TankAIActionSummonEnemyFromBuffer : public TankAIAction {
  ENGINE_CLASS(TankAIActionSummonEnemyFromBuffer, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  bool isForced = false;
};

/// Begins a special attack, which the players cancel by destroying the drone before the pattern's time is up.
class TankAIActionSummonDrone : public TankAIAction {
  ENGINE_CLASS(TankAIActionSummonDrone, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  std::string DroneSpawned;  // an enemy's id
  Curve DroneStatingHealthPerPlayer, DroneStartingSpeedPerPlayer;
  float DroneAdditionalHealthPerDifficulty = 0, DroneAdditionalSpeedPerDifficulty = 0;
  std::string ImageOnDroneName;                        // a projectile's sprite
  bool isUsingWindup = true, isUsingRecovery = false;  // which of the pattern's waits the attack takes
};

/// Time is up: the drones stomp and go.
class TankAIActionClearDrone : public TankAIAction {
  ENGINE_CLASS(TankAIActionClearDrone, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;
};

}  // namespace gearlock

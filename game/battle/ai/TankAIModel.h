#pragma once
#include "game/battle/ai/TankAIVar.h"
#include "game/core/ui/BaseModel.h"
#include "game/core/util/StackableEffector.h"

namespace gearlock {

class GameEventAnimParam;
class IntVariable;
class TankData;

/// Where a tank's AI stands in a battle. The AI itself is the working copy in the tank's slot.
class TankAIModel : public IBaseModel {
 public:
  explicit TankAIModel(bool isEnemy);

  bool IsEnemy() const { return _isEnemy; }
  TankData& Slot() const;
  bool HasTank() const;
  bool HasAI() const { return static_cast<bool>(AIData()); }
  Ref<TankAIVar> AIData() const;
  Ref<IntVariable> Health() const;
  Ref<GameEventAnimParam> AnimationRequest() const;
  /// Gives the slot a working copy of the tank's AI for that section, and the enemy side that AI's modifiers.
  void UsingSectionAI(int section);
  void Shoot(Ref<ItemResourceData> projectile, bool isTop) const;

  // States. An index past the last one stands for the default state.
  int CurrentStateIndex() const { return _currentStateIndex; }
  TankAIStateData GetCurrentStateData() const { return AIData()->GetStateData(_currentStateIndex); }
  Ref<TankAIState> GetCurrentState() const { return AIData()->GetState(_currentStateIndex); }
  Ref<TankAIState> GetNextState() const { return AIData()->GetState(_currentStateIndex + 1); }
  bool IsCurrentStateFlipping() const { return AIData()->IsStateFlipping(_currentStateIndex); }
  bool IsNextCanInterrupt() const { return GetNextState() && GetNextState()->IsInterupting; }
  /// Whether the health has fallen to the next state's threshold.
  bool CheckNextStateRequirement() const;
  bool IsCurrenttAutoContinue() const;
  /// False when there is no state at that index: then nothing changes.
  bool MoveToStateIndex(int index);
  void ResetState() { _currentStateIndex = 0; }

  // Patterns of the current state. Where there is none, the default pattern stands in.
  int CurrentPatternIndex() const { return _currentPatternIndex; }
  void SetCurrentPatternIndex(int index) { _currentPatternIndex = index; }
  TankAIPaternData GetCurrentPatternData() const;
  Ref<TankAIPattern> GetCurrentPattern() const { return GetCurrentPatternData().pattern; }
  bool IsMoveToNextPatternValid() const;
  float GetCurrentPatternWindUpTime() const;
  float GetCurrentPatternRecoveryTime() const;

  /// How fast its waits pass: 2 halves them.
  float ShootSpeed() const { return _shootSpeed; }
  /// Holds until an effector comes or goes.
  void SetSpeed(float speed) { _shootSpeed = speed; }
  PairEffectorManager& ShootSpeedEffector() { return _shootSpeedEffector; }

  int currentStateLoopCount = 0;  // how often in a row the current state has begun again

 private:
  void UpdateSpeedBasedOnEffector(const PairEffectorManager::Effectors& applied);

  bool _isEnemy;
  int _currentStateIndex = 0, _currentPatternIndex = 0;
  float _shootSpeed = 1;
  PairEffectorManager _shootSpeedEffector;
};

}  // namespace gearlock

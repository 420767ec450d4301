#pragma once
#include <optional>

#include "engine/math/Curve.h"
#include "game/battle/ai/TankAIConstant.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

class StackableEffectorAdditionMultiplicationPair;
class TankAIModel;
class TankAIStateController;

/// Drives one of the two tanks of a battle.
class TankAIController : public BaseControllerScenebound {
  ENGINE_CLASS(TankAIController, BaseControllerScenebound)

 public:
  using Effector = Ref<StackableEffectorAdditionMultiplicationPair>;

  /// Gives the enemy tank its health, and chooses the AI for this section.
  void PrepareAI();
  /// A tutorial that is played without a session keeps the tank silent.
  void StartAI();
  /// Starts it also in a tutorial.
  void OpenFire();
  void StopAI();

  // How fast its waits pass. These do nothing before PrepareAI.
  void AddSpeedEffector(Effector effector);
  void RemoveSpeedEffector(Effector effector);
  void RemoveAllSpeedEffector(Effector effector);
  void ClearSpeedEffector();
  void SetSpeed(float newSpeed);
  /// To what the effectors make of it.
  void ResetSpeed();

  bool IsEnemy() const { return _isEnemy; }
  /// Counts from the next battle preparation.
  void ChangeTarget(bool isEnemy) { _isEnemy = isEnemy; }
  /// When set, the tank fires by it instead of running states.
  const std::optional<TankAIConstant>& ConstantAi() const { return _constantAi; }
  void SetConstantAi(std::optional<TankAIConstant> value) { _constantAi = std::move(value); }

  const Shared<TankAIModel>& Model() const { return _model; }

 private:
  void OnUpdate() override;
  void OnDestroyed() override { StopAI(); }
  void SetStartingHealth() const;
  Routine IEConstantShot(TankAIConstant volley);
  void OnStateChanged();

  bool _isEnemy = true;

  std::optional<TankAIConstant> _constantAi;
  Shared<TankAIModel> _model;
  Shared<TankAIStateController> _stateController;
  int _prevStateIndex = -1;
  Curve _intensityGraph;  // for balancing: how much trouble the players were in, second by second
  float _aiTimer = 0, _lastNotedTimer = 0;
};

}  // namespace gearlock

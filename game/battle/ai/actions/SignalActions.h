#pragma once
// Actions of a tank's AI that others carry out.
#include "game/battle/ai/TankAIAction.h"
#include "game/core/events/EventPayloads.h"

namespace gearlock {

class GameEvent;
class VFXSpawnerData;

/// Breaks something aboard the players' tank.
class TankAIActionInternalInteruption : public TankAIAction {
  ENGINE_CLASS(TankAIActionInternalInteruption, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;
  TankAIActionThreatData GetActionThreatLevel() const override {
    return {TankAIActionThreatType::interuption, _interuptionStrength};
  }

 private:
  float _interuptionStrength = 1;
};

/// Gives the enemy side a modifier, or takes it away.
class TankAIActionAddMod : public TankAIAction {
  ENGINE_CLASS(TankAIActionAddMod, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  std::string _modifierID;
  bool _isRemoving = false;
};

class TankAIActionRaiseEvent : public TankAIAction {
  ENGINE_CLASS(TankAIActionRaiseEvent, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  Ref<GameEvent> eventRaised;
};

/// Puts an effect on its tank, or takes it off.
class TankAIActionAddVFX : public TankAIAction {
  ENGINE_CLASS(TankAIActionAddVFX, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  Shared<VFXSpawnerData> spawnData;
};

class TankAIActionAnimate : public TankAIAction {
  ENGINE_CLASS(TankAIActionAnimate, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  List<AnimationReplacer> AnimationReplacers;
};

}  // namespace gearlock

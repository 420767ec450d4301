#pragma once
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// Raises channels when it is switched on and off. Switched off again within the same frame, it raises none.
class GameEventRaiser : public Component {
  ENGINE_CLASS(GameEventRaiser, Component)

 private:
  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;

  List<Ref<GameEvent>> _eventOnEnable;
  List<Ref<GameEvent>> _eventOnDisable;

  bool isJustEnabled = false;
};

/// Raises channels when it is switched on, unless it has done so a short while ago.
class GameEventRaiserWithCooldown : public Component {
  ENGINE_CLASS(GameEventRaiserWithCooldown, Component)

 private:
  void OnEnabled() override;

  List<Ref<GameEvent>> _eventOnEnable;
  float minutesBetweenAttempt = 10;

  bool isInitialized = false;
  double lastTrigerredTime = 0;  // real seconds since start-up
};

}  // namespace gearlock

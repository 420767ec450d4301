#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class InitiatorFunction;

/// Prepares its scene: resets run-time assets, runs the steps in order, then raises the end event.
/// Place it under a parent. As a root it outlives the scene, and the initiators of all later scenes remove themselves.
class GameInitiator : public Component {
  ENGINE_CLASS(GameInitiator, Component)

 public:
  static inline GameLocal<Ref<GameInitiator>> Instance;

  void RestartInitatorFunctions();

 private:
  void OnWake() override;
  void OnDestroyed() override;

  void ClearData();
  Routine RunAllAtOnce();
  Routine RunOneAfterAnother();
  void Finish();

  List<Ref<InitiatorFunction>> _orderedFunction;
  List<Ref<DataAsset>> _clearedData;  // when start-up begins, and again when the scene ends
  Ref<GameEvent> _initiateEndEvent;
  bool loadAsync = false;  // the steps' timed forms, one after another

  bool _waitsForStep = false;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct TickAction {
  int priority = 0;  // the higher wins; below 0 never runs
  Callback<void()> action;
};

/// Settles hits that come together: of the reactions buffered for one object in a frame, only those of the highest
/// priority run, after all updates.
class GameTickManager : public Component {
  ENGINE_CLASS(GameTickManager, Component)

 public:
  static inline GameLocal<Ref<GameTickManager>> instance;

  void AddAction(Ref<SceneObject> go, TickAction action);

 private:
  void OnWake() override;
  void OnLateUpdate() override;

  Map<Ref<SceneObject>, List<TickAction>> tickActionBuffer;
};

}  // namespace gearlock

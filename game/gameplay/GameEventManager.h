#pragma once
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(EventTriggerEnum, NONE, SINGLE_ENCOUNTER_FGN_02, TEST_STAGE1_ENTRANCE_VN, TEST_STAGE2_ENTRANCE_VN);

/// Remembers which of the fixed story triggers have happened.
class GameEventManager : public Component {
  ENGINE_CLASS(GameEventManager, Component)

 public:
  static inline GameLocal<Ref<GameEventManager>> instance;

  bool HasEventHappened(EventTriggerEnum evt) const { return completedTriggers.Contains(evt); }
  void TriggerEvent(EventTriggerEnum evt);

 private:
  void OnWake() override;

  List<EventTriggerEnum> completedTriggers;
};

/// Marks a story trigger as happened, in the gameplay scene only.
class EventTriggerer : public Component {
  ENGINE_CLASS(EventTriggerer, Component)

 public:
  void Trigger();

 private:
  EventTriggerEnum trigger = EventTriggerEnum::NONE;
};

// Marks for scene objects.
class GameEventCutsceneData : public Component {
  ENGINE_CLASS(GameEventCutsceneData, Component)
};
class GameEventScreenResolutionChange : public Component {
  ENGINE_CLASS(GameEventScreenResolutionChange, Component)
};

}  // namespace gearlock

#include "engine/object/Describe.h"
#include "game/gameplay/GameEventManager.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/effects/PlacementEffects.h"
#include "game/stage/GameStage.h"
#include "game/story/cutscene/CutsceneData.h"

namespace gearlock {

/// Tries out the machines of modifiers on a stage, without the modifiers.
class TestItemPushInstantiator : public Component {
  ENGINE_CLASS(TestItemPushInstantiator, Component)

  void OnStageEnter(Ref<ModifierData> data, Ref<GameStage> stage) {
    for (const Ref<ModifierEffect> effect : instantiatedModifier) effect->ExecuteEffectOnStage(stage, data, nullptr);
  }

  List<Ref<ModifierEffectStagePrefabInstantiator>> instantiatedModifier;
};

DESCRIBE(TestItemPushInstantiator) {
  FIELDS(instantiatedModifier);
  OPERATIONS(OnStageEnter);
}

/// Notes which cutscene belongs to a stage; it doesn't play it.
class ActionOnEnterStage : public Component {
  ENGINE_CLASS(ActionOnEnterStage, Component)

  void OnStart() override { LogWarning("\"" + Name() + "\" has an ActionOnEnterStage, which does nothing"); }

  Ref<CutsceneData> cutscene;
  Ref<GameStage> gameStage;
  EventTriggerEnum eventTriggerPrerequisite = EventTriggerEnum::NONE, eventTriggerTriggered = EventTriggerEnum::NONE;
};

DESCRIBE(ActionOnEnterStage) { FIELDS(cutscene, gameStage, eventTriggerPrerequisite, eventTriggerTriggered); }

/// A mark for scene objects.
class CurveMeshGenerator : public Component {
  ENGINE_CLASS(CurveMeshGenerator, Component)
};

DESCRIBE(CurveMeshGenerator) {}

}  // namespace gearlock

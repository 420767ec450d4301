#include "game/modifier/ModifierEffect.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierEffect) { FIELDS(_eventForUpdateMODStats); }

void ModifierEffect::ExecuteEffectOnProjectile(Shot, Data data, Controller controller) {
  ExecuteEffect(data, controller);
}

void ModifierEffect::ExecuteEffectOnStage(Ref<GameStage>, Data data, Controller controller) {
  ExecuteEffect(data, controller);
}

void ModifierEffect::ExecuteEffectOnModOnTank(Ref<ModifierOnTankController>, Data data, Controller controller) {
  ExecuteEffect(data, controller);
}

void ModifierEffect::ExecuteEffectOnMonster(Ref<EnemyBehaviour>, Data data, Controller controller) {
  ExecuteEffect(data, controller);
}

void ModifierEffect::UpdateModStats(Data data, Controller controller) {
  if (auto* handler = dynamic_cast<IModifierEffectBoolConditionHandler*>(this);
      handler && handler->IsUsedAsBoolConditionHandler()) {
    bool isActive = false;
    handler->GetBoolConditionHandlerInfo(data, controller, isActive);
    controller->OnModUpdateInEffect(data, isActive);
  }
  if (auto* handler = dynamic_cast<IModifierEffectConditionRangeHandler*>(this);
      handler && handler->IsUsedAsRangeConditionHandler()) {
    float current = 0, maximum = 1;
    handler->GetRangeConditionHandlerInfo(data, controller, current, maximum);
    controller->OnModUpdateFill(data, current, maximum);
  }
  if (auto* handler = dynamic_cast<IModifierEffectCounterHandler*>(this);
      handler && handler->IsUsedAsCounterHandler()) {
    int current = 0, max = 1;
    handler->GetCounterHandlerInfo(data, controller, current, max);
    controller->OnModUpdateCounter(data, current, max);
  }
  if (auto* handler = dynamic_cast<IModifierEffectStackHandler*>(this); handler && handler->IsUsedAsStackHandler()) {
    int current = 0;
    handler->GetStackHandlerInfo(data, controller, current);
    controller->OnModUpdateStack(data, current);
  }
}

void ModifierEffect::Flatten(const Effects& effects, Effects& into) {
  for (const Ref<ModifierEffect>& effect : effects)
    if (effect) effect->GetAllModifier(into);
}

}  // namespace gearlock

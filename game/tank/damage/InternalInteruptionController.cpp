#include "game/tank/damage/InternalInteruptionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

InternalBrokenResult InternalInteruptionModel::CalculateInteruption(float strength,
                                                                    const List<std::string>& stageModifiers) const {
  InternalBrokenResult result;
  strength = std::max(strength, 0.0f);
  if (stageModifiers.Contains("Modifier_Portal") && strength >= portalCost) {
    result.BrokenPortalCount = 1;
    strength -= std::max(portalCost, 0.0f);
  }
  if (stageModifiers.Contains("Modifier_WeightLimit"))
    result.ExtraMonsterBufferValue = std::exchange(strength, 0) * monsterBufferPerStrength;
  if (conveyorCost > 0) result.BrokenConveyorCount = RoundToInt(strength / conveyorCost);
  return result;
}

DESCRIBE(InternalInteruptionController) {
  FIELDS(_conveyorBreakInteruptionVariable, _portalBreakInteruptionValue, _hologramShuffleInteruptionVariable,
         _weightLimitConversionVariable);
  REQUIRED(_conveyorBreakInteruptionVariable, _portalBreakInteruptionValue, _weightLimitConversionVariable);
  OPERATIONS(OnInteruptionTriggered);
}

void InternalInteruptionController::OnInteruptionTriggered(float interuptionStrength) {
  const InternalInteruptionModel model{.conveyorCost = _conveyorBreakInteruptionVariable->Value(),
                                       .portalCost = _portalBreakInteruptionValue->Value(),
                                       .monsterBufferPerStrength = _weightLimitConversionVariable->Value()};
  const InternalBrokenResult result =
      model.CalculateInteruption(interuptionStrength, StageDataVariable::Get()->CurrentStageModifier());

  if (result.BrokenPortalCount > 0)
    GameplayExtension::GetInteruptionBreakPortalEvent()->Raise(result.BrokenPortalCount);
  if (result.ShuffleHologram) GameplayExtension::GetInteruptionHologramShuffleEvent()->Raise();
  if (result.ExtraMonsterBufferValue > 0)
    GameplayExtension::GetInteruptionExtraMonsterEvent()->Raise(result.ExtraMonsterBufferValue);
  if (result.BrokenConveyorCount > 0)
    GameplayExtension::GetInteruptionBreakConveyorEvent()->Raise(result.BrokenConveyorCount);
}

}  // namespace gearlock

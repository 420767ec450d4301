/*
 * Swaps the faction modifiers for the ones named by the mission's current section, and back again.
 * Forcing stores the ids it disables and the ids it adds, and reverting replays both lists the
 * other way round, so it depends on an earlier forcing call. Changes go by id through the
 * ModifierController, which announces each removal and undoes its effects.
 */
#include "game/modifier/MissionStageModifierReplacer.h"

#include "engine/object/Describe.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

DESCRIBE(MissionStageModifierReplacer) {
  REQUIRES(ModifierController);
  OPERATIONS(ForceFactionModReplaceWithMissionMod, RevertFactionMod);
}

List<std::string> MissionStageModifierReplacer::ForcedMissionModifier() const {
  // The index asked for is one below the section's ID: ID 3 reads entry 2.
  const Shared<MissionBiome> section =
      MissionData::Current().GetMissionSectionData(VariableGetter::GetCurrentSectionID()->Value() - 1);
  if (!section) return {};
  return BattleStateVariable::Get()->IsFightingBoss() ? section->StageModifiersOnBoss()
                                                      : section->StageModifiersOnNormalEnemy();
}

void MissionStageModifierReplacer::ForceFactionModReplaceWithMissionMod() {
  _replacedModifiers.Clear();
  _overridingModifiers = ForcedMissionModifier();
  // The empty list is kept, so a later revert does nothing either.
  if (_overridingModifiers.IsEmpty()) return;
  const Ref<ModifierController> controller = Find<ModifierController>();
  // Ids are collected first because disabling shortens the list walked here.
  for (const Ref<ModifierData>& power : controller->FactionModifier()->Modifiers()) _replacedModifiers.Add(power->ID());
  for (const std::string& id : _replacedModifiers) controller->DisableFactionModifier(id);
  for (const std::string& id : _overridingModifiers) controller->AddFactionModifier(id);
}

void MissionStageModifierReplacer::RevertFactionMod() {
  if (_overridingModifiers.IsEmpty()) return;
  const Ref<ModifierController> controller = Find<ModifierController>();
  for (const std::string& id : _overridingModifiers) controller->DisableFactionModifier(id);
  for (const std::string& id : _replacedModifiers) controller->AddFactionModifier(id);
}

}  // namespace gearlock

/*
 * Reads how many candidates a draft offers from shared variables, and filters modifiers down to
 * the new ones.
 */
#include "game/data/registry/DraftingExtension.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

int DraftingExtension::GetDraftingModifierCandidateCount() { return ModifierCount()->Value(); }

int DraftingExtension::GetDraftingMachineCandidateCount() { return MachineCount()->Value(); }

// Works on its own copy of the list. If b is not unlocked in this playthrough and c is already
// active, a, b, c becomes a.
List<std::string> DraftingExtension::GetNewModifiers(List<std::string> ids) {
  ids.RemoveWhere([](const std::string& id) {
    return !SaveGameExtension::GetUnlockedRelics()->IsUnlockedInThisPlaythrough(id) ||
           VariableGetter::GetAllyActiveModifier()->IsModifierActive(id);
  });
  return ids;
}

}  // namespace gearlock

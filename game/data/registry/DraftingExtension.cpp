#include "game/data/registry/DraftingExtension.h"

#include "game/core/observable/Variables.h"

namespace gearlock {

int DraftingExtension::GetDraftingModifierCandidateCount() { return ModifierCount()->Value(); }

int DraftingExtension::GetDraftingMachineCandidateCount() { return MachineCount()->Value(); }

}  // namespace gearlock

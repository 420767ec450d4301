/*
 * Forwards NPC lookups: definitions come from the hero lookup, unlocked ids from the save's list
 * without empty ids.
 */
#include "game/data/registry/NPCExtension.h"

#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

Ref<NPCData> NPCExtension::GetNPC(const std::string& ID) { return VariableGetter::GetHero(ID); }

Ref<SaveGameStringsVariable> NPCExtension::GetUnlockedNPCs() { return SaveGameExtension::GetUnlockedNPCs(); }

}  // namespace gearlock

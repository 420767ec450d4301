#include "game/data/definitions/RelicDatabase.h"

#include "engine/object/Describe.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(RelicDatabase) { FIELDS(_allBuyableMods); }

Ref<ModifierData> RelicDatabase::FindModifier(const std::string& ID) {
  return LoadData<ModifierData>("Variable/Modifiers/Type/" + ID);
}

Ref<ModifierData> RelicDatabase::GetModifier(const std::string& ID) {
  if (Ref<ModifierData> modifier = FindModifier(ID)) return modifier;
  Logger::Log("MOD " + ID + " not found");
  return FallbackModifier();
}

}  // namespace gearlock

/*
 * Finds modifiers by id under a common asset path and checks that the lists of ids name existing
 * ones. FindModifier is the strict lookup that the checks use; GetModifier builds on it and
 * substitutes a fallback.
 */
#include "game/data/definitions/RelicDatabase.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/data/registry/StringsVariable.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(RelicDatabase) { FIELDS(_allBuyableMods); }

std::string RelicDatabase::PlaceOf(const std::string& path) {
  const auto* entries = AssetStore::Current().Index().Find(DataPath(path));
  // An asset that isn't in the index is still named, by its bare path.
  if (!entries || entries->empty()) return path;
  // Lines below 1 are shown as 1, so a line of 0 reads "file:1".
  return fmt::format("{} ({}:{})", path, entries->front()->file, std::max(entries->front()->content.line(), 1));
}

void RelicDatabase::CheckContent(ContentFaults& faults) const {
  // A list that doesn't load is passed over without a fault here.
  for (const char* list : {kAllRelics, kMachinePool, kStartingRelics})
    if (const auto ids = LoadData<StringsVariable>(list))
      for (const std::string& id : ids->Values)
        if (!FindModifier(id))
          faults.Add(fmt::format("{} names \"{}\", which no modifier is called", PlaceOf(list), id));
}

Ref<ModifierData> RelicDatabase::FindModifier(const std::string& ID) {
  return LoadData<ModifierData>("Variable/Modifiers/Type/" + ID);
}

// Uses FindModifier because GetModifier would hide an unknown id behind the fallback.
static const NameKind modifierNames("modifier", [](std::string_view id) {
  return RelicDatabase::FindModifier(std::string(id)) != nullptr;
});

Ref<ModifierData> RelicDatabase::GetModifier(const std::string& ID) {
  if (Ref<ModifierData> modifier = FindModifier(ID)) return modifier;
  Logger::Log("MOD " + ID + " not found");
  return FallbackModifier();
}

}  // namespace gearlock

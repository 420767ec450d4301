/*
 * Loads factions by name and keeps the full list after its first use.
 */
#include "game/data/registry/FactionExtension.h"

#include "game/data/definitions/FactionData.h"
#include "game/data/registry/StringsVariable.h"

namespace gearlock {

Ref<FactionData> FactionExtension::GetFaction(const std::string& factionName) {
  return LoadData<FactionData>("Variable/Factions/" + factionName);
}

List<Ref<FactionData>> FactionExtension::GetAllFactionData() {
  // Filled only while empty, in the order of the names; names added later are not picked up once
  // it has entries.
  if (_databaseFactionData->IsEmpty())
    for (const std::string& name : GetAllFaction()->Values) _databaseFactionData->Add(GetFaction(name));
  return *_databaseFactionData;
}

}  // namespace gearlock

#include "game/worldmap/generation/WorldMapSectionFilter.h"

#include "game/core/observable/Variables.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/data/definitions/WorldMapSectionDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

using SectionMaps = List<Ref<WorldmapSectionSingle>>;

static SectionMaps OfBiomes(SectionMaps maps, const List<std::string>& biomes) {
  maps.RemoveWhere([&](const Ref<WorldmapSectionSingle>& map) { return !biomes.Contains(map->data->Biome()); });
  return maps;
}

void WorldMapSectionFilter::Clear() {
  VariableGetter::GetCurrentBiomeID()->SetValue("");
  VariableGetter::GetNextBiome()->SetValue("");
  _nextIndex = 0;
}

void WorldMapSectionFilter::SetupMap(const MissionSingle& mission) {
  SectionMaps active = WorldMapSectionDatabase::Get()->Datas();
  active.RemoveWhere([](const Ref<WorldmapSectionSingle>& map) { return !map->data->Active(); });

  _missionMaps.Clear();
  SectionMaps unused = active;
  for (const Shared<MissionBiome>& section : mission.Mission->Biomes) {
    Ref<WorldmapSectionSingle> map = section->SelectedMap();
    if (!map) {
      SectionMaps fitting = OfBiomes(unused, {section->BiomeType()});
      if (fitting.IsEmpty()) fitting = OfBiomes(active, {section->BiomeType()});
      map = fitting.IsEmpty() ? active.First() : RandomItem(fitting);
    }
    _missionMaps.Add(map);
    unused.Remove(map);
  }
}

Ref<WorldmapSectionSingle> WorldMapSectionFilter::IntoNewSection() {
  const auto mapAt = [this](int index) { return _missionMaps[std::min(index, _missionMaps.Count() - 1)]; };
  const Ref<WorldmapSectionSingle> current = mapAt(_nextIndex++);
  VariableGetter::GetCurrentBiomeID()->SetValue(current->data->Biome());
  VariableGetter::GetNextBiome()->SetValue(mapAt(_nextIndex)->data->Biome());
  return current;
}

std::string WorldMapSectionFilter::GetCurrentBiome() const { return VariableGetter::GetCurrentBiomeID()->Value(); }

List<Ref<NPCData>> WorldMapNPCModel::GetValidNPC(const std::string& biome) {
  List<Ref<NPCData>> valid;
  for (const std::string& id : SaveGameExtension::GetUnlockedNPCs()->UnlockedData)
    if (const Ref<NPCData> npc = NPCData::Get(id); npc && npc->IsAMerchant() && npc->Biomes.Contains(biome))
      valid.Add(npc);
  return valid;
}

}  // namespace gearlock

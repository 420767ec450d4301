#pragma once
#include "game/data/definitions/WorldMapSectionData.h"

namespace gearlock {

/// All drawn sections. What the section editor changes here lasts until the game ends.
class WorldMapSectionDatabase : public DataAsset {
  ENGINE_CLASS(WorldMapSectionDatabase, DataAsset)

 public:
  static Ref<WorldMapSectionDatabase> Get();

  const List<Ref<WorldmapSectionSingle>>& Datas() const { return _datas; }

  /// A new section with the map's first cell as its start. It joins the list once an author has made it an asset.
  Shared<WorldMapSectionData> Add(std::string name, std::string biome);
  void DeleteAt(int index) { _datas.RemoveAt(index); }
  void UpdateName(int index, std::string name) { _datas[index]->data->SetName(std::move(name)); }
  void UpdateActive(int index, bool active) { _datas[index]->data->SetActive(active); }
  void UpdateProcedural(int index, bool isProcedural) { _datas[index]->data->SetProcedural(isProcedural); }
  void UpdateBiome(int index, std::string biome) { _datas[index]->data->SetBiome(std::move(biome)); }
  /// A running game never writes its content back.
  void Save() {}

 private:
  List<Ref<WorldmapSectionSingle>> _datas;
};

}  // namespace gearlock

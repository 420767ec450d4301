#pragma once
#include "game/data/definitions/WorldMapSectionData.h"

namespace gearlock {

/// All sections of the world map. It has a file to itself, which the section editor writes.
class WorldMapSectionDatabase : public DataAsset {
  ENGINE_CLASS(WorldMapSectionDatabase, DataAsset)

 public:
  static Ref<WorldMapSectionDatabase> Get();

  const List<Ref<WorldmapSectionSingle>>& Datas() const { return _datas; }

  /// A new last section, with a start on the first cell.
  Shared<WorldMapSectionData> Add(std::string name, std::string biome);
  void DeleteAt(int index) { _datas.RemoveAt(index); }
  void UpdateName(int index, std::string name) { _datas[index]->data->SetName(std::move(name)); }
  void UpdateActive(int index, bool active) { _datas[index]->data->SetActive(active); }
  void UpdateProcedural(int index, bool isProcedural) { _datas[index]->data->SetProcedural(isProcedural); }
  void UpdateBiome(int index, std::string biome) { _datas[index]->data->SetBiome(std::move(biome)); }
  /// Replaces its file in the content as a whole. False, with the reason in the log, leaves the old one.
  bool Save() const;

 private:
  List<Ref<WorldmapSectionSingle>> _datas;
};

}  // namespace gearlock

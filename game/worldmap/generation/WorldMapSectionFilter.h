#pragma once
#include "game/core/Core.h"

namespace gearlock {

class MissionSingle;
class NPCData;
class WorldmapSectionSingle;

/// Chooses a section map for each section of a mission, and hands them out in order.
class WorldMapSectionFilter {
 public:
  void Clear();
  void SetupMap(const MissionSingle& mission);
  /// Also publishes its biome and that of the next. After the last it stays there.
  Ref<WorldmapSectionSingle> IntoNewSection();
  std::string GetCurrentBiome() const;

 private:
  List<Ref<WorldmapSectionSingle>> _missionMaps;
  int _nextIndex = 0;
};

class WorldMapNPCModel {
 public:
  /// The unlocked characters who may stand by the road there.
  static List<Ref<NPCData>> GetValidNPC(const std::string& biome);
};

}  // namespace gearlock

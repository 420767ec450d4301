#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A row of random rooms that ends with a boss's. It points the portals of the current room at its neighbours.
class ProceduralStageGenerator : public Component {
  ENGINE_CLASS(ProceduralStageGenerator, Component)

 public:
  /// The row is shorter than `stageCountBeforeBoss` asks when the pool runs out.
  void Generate();
  /// It may go one past the last room.
  void ModifyStageIndex(int increment);
  /// Portal 0 leads back, every other one on.
  void ModifyCurrentStagePortals();
  /// Empty outside the row.
  std::string GetCurrentStageName() const { return NameAt(stageIdx); }

 private:
  std::string NameAt(int index) const;

  List<std::string> stageNamesPool, bossStagesPool;

  List<std::string> randomizedStagePool;
  int stageIdx = 0;
};

}  // namespace gearlock

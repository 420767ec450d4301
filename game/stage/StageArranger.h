#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameStage;
class GameStagePortal;

/// For authors: lays rooms out side by side, as their doorways join them.
class StageArranger : public Component {
  ENGINE_CLASS(StageArranger, Component)

 public:
  /// The doorway of that id, else the one at that place among them; none if there is neither.
  static Ref<GameStagePortal> getConnectedPortal(const GameStage& stage, int id);
  static void SetDirectionalLightActive(const GameStage& stage, bool isActive);

  void RefreshDictionary();
  void ArrangeStages();
  /// All at the origin, and only the current one active.
  void ReturnToNormal();

 private:
  /// False, with a warning, when the target has no such doorway.
  bool PlaceBehind(const GameStagePortal& departure, GameStage& target) const;

  List<Ref<GameStage>> stages;  // doorways know them by their objects' names
  int currentActiveStageId = 0;
  float distangeBetweenStages = 20;

  Map<std::string, Ref<GameStage>> stageDicts;
};

}  // namespace gearlock

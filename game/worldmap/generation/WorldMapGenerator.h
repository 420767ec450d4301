#pragma once
#include "game/core/ui/BaseController.h"
#include "game/worldmap/generation/WorldMapEnemyGenerator.h"
#include "game/worldmap/generation/WorldMapPCGData.h"
#include "game/worldmap/generation/WorldMapSectionFilter.h"

namespace gearlock {

class PrefabDatabase;
class TankVariable;
class WorldMapEnemyEventModel;
class WorldMapPCGenerator;
class WorldMapSectionData;

/// Builds the current mission's map, section by section. A client builds nothing: here it lets in the host's tiles and
/// decorations, and reports when it has them.
class WorldMapGenerator : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapGenerator, BaseControllerScenebound)

 public:
  bool HasGenerated() const;
  void NewMap();
  void NewSection();
  void CleanMap();
  /// A client puts up the events that the host has sent.
  void EnabledNetworkMap();

  Chain<void()> OnSectionCreated;

 private:
  void OnEnabled() override { SetActiveNetworkWorldMap(true); }
  void OnDisabled() override { SetActiveNetworkWorldMap(false); }
  void OnDestroyed() override;

  // Sections count from 1 where they are called `number`.
  void GenerateNewSection(int startColumn, int number);
  /// Makes room for roads between these flat corners.
  void ClearGround(Vector2 first, Vector2 last, int startColumn, int number);
  // These two give the cell on which the section starts.
  Vector2Int LayRoads(int startColumn, int number);
  /// The drawn road must end in the row in which it begins.
  Vector2Int LayDrawnRoads(WorldMapSectionData& drawn, int startColumn, int number);
  void PaintDrawnScenery(WorldMapSectionData& drawn);
  void SetUpAllEvent(int number);
  /// False when no tank fits.
  bool SetUpEnemy(WorldMapEnemyEventModel& enemy, bool isBoss, int number);
  Ref<TankVariable> ChooseTank(WorldMapEnemyEventModel& enemy, int sectionIndex, const std::string& levelModifier);

  void SetActiveNetworkWorldMap(bool isActive);

  Ref<WorldMapPCGenerator> _mapProceduralGenerator;
  Ref<PrefabDatabase> _gridDatabase, _decorationDatabase;  // all that clients may have to build

  WorldMapSectionFilter _sectionFilter;
  WorldMapEnemyGenerator _enemyGenerator;
  Shared<WorldMapPCGData> _previousProceduralData;
};

}  // namespace gearlock

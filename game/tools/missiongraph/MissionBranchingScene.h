#pragma once
#include "game/tools/missiongraph/MissionBranchingInfoWindowView.h"
#include "game/tools/missiongraph/MissionBranchingItemView.h"

namespace engine {
class Toggle;
}  // namespace engine

namespace gearlock {

class ProjectileDatabase;
class StringsVariable;
class TankVariableDatabase;

/// Lays out all missions in columns, by the missions that they require.
class MissionBranchingScene : public Component {
  ENGINE_CLASS(MissionBranchingScene, Component)

 public:
  using Card = Ref<MissionBranchingItemView>;
  using Rows = MissionBranchingInfoWindowView::Rows;

  void Recalculate();
  void HighlighView(Card card);
  /// None for an unknown name.
  Card CardOf(const std::string& mqName) const { return activeView.Get(mqName); }

  // Who unlocks what. Things that nothing unlocks come first.
  Rows GetProjectilesInfo() const;
  Rows GetEnemyInfo() const;
  Rows GetNPCInfo() const;
  Rows GetRelicInfo() const;

 private:
  using Item = Shared<MissionBranchingItem>;

  void OnStart() override;
  void OnUpdate() override;

  /// Of all groups.
  List<std::string> RequiredMissions(const MissionBranchingItem& item) const;
  List<std::string> RequiredMissions(const struct ListRequirement& group) const;
  bool IsMissionValidForCompletedMission(const MissionData& mission, const List<std::string>& completed) const;
  /// Gives back those that never open.
  List<Item> SortIntoLayers();
  void Link();
  static void SendInfoToNexts(MissionBranchingItem& item);

  void DrawItemWithNext(const Item& item, Vector2Int cell);
  bool IsAllRequiredMissionsDrawed(const MissionBranchingItem& item) const;
  void DrawMissionView(Vector2Int cell, const Item& item);
  void DrawConnections();
  Ref<Image> DrawLine(const Ref<Image>& original, const Card& from, const Card& to, float thickness) const;
  Rows UnlockInfo(const List<std::string>& ids, const StringsVariable& starting, ETrasureType type) const;

  std::string _missionFolder = "Missions";
  Ref<ProjectileDatabase> projectileDatabase;
  Ref<TankVariableDatabase> tankDatabase;
  Ref<StringsVariable> projectileStarting, tankStarting, npcDatabase, npcStarting, relicStarting;
  Ref<GameplayEventValueGetter> correctValueGetter;  // asks whether a mission is completed
  Card uiItemTemplate;                               // its pivot is its upper left corner
  Vector2 uiDistance;
  Ref<Image> lineTemplate, lineTemplateStraight;
  Ref<Rectangle> itemParent;
  Ref<SceneObject> zoomParent;
  float uiMoveSpeed = 100, zoomSpeed = 10;
  Ref<Button> resetButton;
  Ref<Toggle> verticallyGroupedToggle, criticalFirstToggle;
  Ref<MissionBranchingInfoWindowView> infoWindowView;
  bool isUsingStraightLine = true;

  Map<std::string, Item> branchingDict;  // layer by layer, then those that never open
  Map<std::string, Card> activeView;
  List<Ref<Image>> activeConnection, highlightedConnections;
  List<Vector2Int> filledPositions;  // column and row, downwards
};

}  // namespace gearlock

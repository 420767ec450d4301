#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/MissionItem.h"
#include "game/worldmap/model/HexCoordinates.h"

namespace gearlock {

class MissionBiome;
class NPCData;

/// What waits for the tank on a cell of the world map. The controller of its object does the work.
class WorldMapEventModel : public IBaseModel {
 public:
  /// Has run and is not completed yet: after a battle, the enemy.
  static inline GameLocal<Shared<WorldMapEventModel>> LastWorldMapEventExecuted;

  WorldMapEventModel(int eventState, HexCoordinates coordinates, bool hasExecuted = false, bool needAnimated = false)
      : _eventState(eventState), _hasExecuted(hasExecuted), _needAnimated(needAnimated), _coordinates(coordinates) {}

  /// Its index in the event database.
  int EventState() const { return _eventState; }
  bool HasExecuted() const { return _hasExecuted; }
  bool NeedAnimated() const { return _needAnimated; }
  HexCoordinates Coordinates() const { return _coordinates; }

  /// Of the template that shows it; empty for none.
  virtual std::string GetPrefabPath() const { return {}; }
  /// The entry of the decoration database that is stamped around it.
  virtual std::string GetPatternOnMapName() const { return {}; }
  virtual std::string GetEventName() const { return "Event"; }

  /// Puts up what belongs to the event, whenever the map is shown.
  virtual void ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) {}
  virtual void Execute();
  virtual void Animate();
  virtual void EventCompleted(Callback<void()> onFinish);

  /// Tells the rules which kind of event is under way; -1 for none.
  static void SetState(int state);
  void SetTransformPosition(const Vector3& position) { TransformPosition = position; }

  Vector3 TransformPosition;
  Chain<void()> OnExecuted, OnAnimated;
  Callback<void(Callback<void()>)> OnEventCompleted;  // calls its argument when it is done

 private:
  int _eventState;
  bool _hasExecuted, _needAnimated;
  HexCoordinates _coordinates;
};

ENGINE_ENUM(WorldMapActionType, sectionOpening, sectionEnding);

/// The scripted scene at a section's start or end.
class WorldMapActionModel : public WorldMapEventModel {
 public:
  WorldMapActionModel(int eventState, HexCoordinates coordinates, WorldMapActionType actionType)
      : WorldMapEventModel(eventState, coordinates), _actionType(actionType) {}

  WorldMapActionType ActionType() const { return _actionType; }
  void SetupTargetSection(int sectionIndex);

  std::string GetPrefabPath() const override { return "World/Prefab_World_Action_Event"; }
  std::string GetEventName() const override { return "Action Event"; }
  void ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) override;
  void Execute() override;

 private:
  /// Null outside the mission's sections.
  const struct MissionItem* GetEventMissionItemData() const;

  WorldMapActionType _actionType;
  Shared<MissionBiome> _sectionData;
  bool _isSetUp = false;
};

class WorldMapEnemyEventModel : public WorldMapEventModel {
 public:
  WorldMapEnemyEventModel(int eventState, HexCoordinates coordinates, int difficultyAddition)
      : WorldMapEventModel(eventState, coordinates), _difficultyAddition(difficultyAddition) {}

  const std::string& EnemyId() const { return _enemyId; }
  /// -1 leaves the choice to the tank.
  int OverrideAIIndex() const { return _overrideAIIndex; }
  bool IsBoss() const { return _isBoss; }
  int DifficultyAddition() const { return _difficultyAddition; }
  int RewardValueAddition() const { return _rewardValueAddition; }
  /// The faction's power that holds in this battle; empty for none.
  const std::string& LevelModifier() const { return _levelModifierApplied; }
  bool IsShowIntro() const;

  void SetEnemy(std::string id) { _enemyId = std::move(id); }
  void SetOverrideAIIndex(int index) { _overrideAIIndex = index; }
  void SetIsBoss(bool isBoss) { _isBoss = isBoss; }
  void SetDifficultyAddition(int addition) { _difficultyAddition = addition; }
  void SetRewardValueAddition(int addition) { _rewardValueAddition = addition; }
  void SetLevelModifier(std::string id) { _levelModifierApplied = std::move(id); }
  void SetDrop(int projectileCount, int modCount, bool isMachine);
  void SetSection(int sectionIndex);

  std::string GetPrefabPath() const override { return "World/Prefab_World_Enemy_Event"; }
  std::string GetPatternOnMapName() const override { return "Level" + _levelModifierApplied; }
  std::string GetEventName() const override { return "Enemy Event " + _enemyId; }
  void ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) override;
  void Execute() override;
  void EventCompleted(Callback<void()> onFinish) override;

  int DropProjectileCount = 0, DropModCount = 0;
  bool IsDropMachine = false;

 private:
  /// Null when there are none.
  const struct WorldmapEnemyEncounterAction* Actions() const;
  /// Where the players' tank stops.
  Vector2Int Pivot() const { return {Coordinates().x - 1, Coordinates().z}; }

  std::string _enemyId, _levelModifierApplied;
  bool _isBoss = false;
  int _difficultyAddition;
  int _rewardValueAddition = 0;
  int _overrideAIIndex = -1;
  Shared<MissionBiome> _sectionData;
  bool _isSetUp = false;
};

class WorldMapNPCEventModel : public WorldMapEventModel {
 public:
  using WorldMapEventModel::WorldMapEventModel;

  const Ref<NPCData>& GetNPC() const { return _npcData; }
  void SetNPC(Ref<NPCData> npc);
  /// Empty without a character.
  std::string NPCId() const;
  bool IsDiscovered() const;

  std::string GetPrefabPath() const override { return "World/Prefab_World_NPC_Event"; }
  std::string GetEventName() const override { return "NPC Event " + NPCId(); }

 private:
  Ref<NPCData> _npcData;
};

class WorldMapCoinEventModel : public WorldMapNPCEventModel {
 public:
  using WorldMapNPCEventModel::WorldMapNPCEventModel;
  std::string GetPrefabPath() const override { return "World/Prefab_World_Coin_Event"; }
  std::string GetEventName() const override { return "Coin Event"; }
};

class WorldMapMechanicEventModel : public WorldMapNPCEventModel {
 public:
  WorldMapMechanicEventModel(int eventState, HexCoordinates coordinates);
  std::string GetEventName() const override { return "Mechanic Event"; }
};

/// The place at the road's end that the mission is about.
class WorldMapGetMissionItemModel : public WorldMapEventModel {
 public:
  using WorldMapEventModel::WorldMapEventModel;
  const struct MissionItem& MissionEndItem() const;

  std::string GetPrefabPath() const override { return "World/Prefab_World_GetMissionItem_Event"; }
  std::string GetEventName() const override { return "Get Mission Item Event"; }
  void ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) override;
};

class WorldMapHiddenTriggerModel : public WorldMapEventModel {
 public:
  using WorldMapEventModel::WorldMapEventModel;
  std::string GetPrefabPath() const override { return "World/Prefab_World_Hidden_Event"; }
  std::string GetEventName() const override { return "Hidden Event"; }
};

class WorldMapQueryTriggerModel : public WorldMapEventModel {
 public:
  using WorldMapEventModel::WorldMapEventModel;
  std::string GetPrefabPath() const override { return "World/Prefab_World_Random_Event"; }
  std::string GetEventName() const override { return "Query Event"; }
};

class WorldMapRelicTriggerModel : public WorldMapQueryTriggerModel {
 public:
  using WorldMapQueryTriggerModel::WorldMapQueryTriggerModel;
  std::string GetPrefabPath() const override { return "World/Prefab_World_Relic_Event"; }
  std::string GetEventName() const override { return "Relic Event"; }
};

}  // namespace gearlock

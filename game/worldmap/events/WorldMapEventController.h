#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseController.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

class GameEvent;
class NPCData;
class WorldMapEventView;

/// Runs the event of a cell when the tank arrives, and raises the finished event when the journey may go on.
class WorldMapEventController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapEventController, BaseControllerScenebound)

 public:
  void Init(Shared<WorldMapEventModel> model);

 protected:
  virtual void Execute();
  /// The view has played; the event's own work follows, and ends with Finish.
  virtual void OnFinishExecute() { Finish(); }
  /// Blocks the pause, and announces the event.
  void Begin();
  /// Counts once for each Begin.
  void Finish();
  void BlockPause(bool blocks);
  Ref<WorldMapEventView> EventView() const;
  Vector2Int Pivot() const { return _model->Coordinates().Vec2Coord(); }

  Shared<WorldMapEventModel> _model;

 private:
  void OnUpdate() override;
  void Animate();

  Ref<GameEvent> _executionFinishedEvent, _eventAnimationFinishedEvent;
  bool _isSetUp = false, _isExecuting = false;
};

/// The model has run the section's actions by the time this is told.
class WorldMapActionController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapActionController, WorldMapEventController)
};

class WorldMapCoinController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapCoinController, WorldMapEventController)

  void OnFinishExecute() override;

  Ref<GameEvent> _getCoinOnWorldmapEvent;
};

/// Starts the battle. The journey goes on when the map comes back.
class WorldMapEnemyEventController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapEnemyEventController, WorldMapEventController)

 public:
  void OnIntroFinished();

 private:
  void Execute() override;
  void OnFinishExecute() override;

  Ref<GameEvent> _worldBattleStartEvent;
  bool _inIntro = false;
};

class WorldMapGetMissionItemController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapGetMissionItemController, WorldMapEventController)

  void OnFinishExecute() override;
};

/// Asks the rules for a scripted event.
class WorldMapQueryTriggerEventController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapQueryTriggerEventController, WorldMapEventController)

 public:
  void OnCutsceneFinished();

 private:
  void OnFinishExecute() override;
  Routine AwaitCutscene();

  bool _inCutscene = false;
};

class WorldMapHiddenTriggerEventController : public WorldMapQueryTriggerEventController {
  ENGINE_CLASS(WorldMapHiddenTriggerEventController, WorldMapQueryTriggerEventController)
};

class WorldMapMechanicEventController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapMechanicEventController, WorldMapEventController)

  void OnFinishExecute() override;
};

/// A character talks about quests; then their greeting and farewell play, or their shop opens without a word.
class WorldMapNPCController : public WorldMapEventController {
  ENGINE_CLASS(WorldMapNPCController, WorldMapEventController)

 public:
  void ShowMerchantUI();

 private:
  ASSET(GameEventMerchant, MerchantOpenTrigger, "EventTrigger/UI/Merchant/Trigger_Merchant_Open");

  void OnFinishExecute() override;
  void OpenMerchant();
  Ref<NPCData> NPC() const { return _model.As<WorldMapNPCEventModel>()->GetNPC(); }
};

}  // namespace gearlock

#pragma once
#include "engine/tween/Ease.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Camera;
}

namespace gearlock {

class BoolVariable;
class GameEvent;
class TankController;

/// The timing of the scenes before and after a battle, in seconds, and where the tanks stand in them.
class TankSideBattleData : public DataAsset {
  ENGINE_CLASS(TankSideBattleData, DataAsset)

 public:
  float StartDelayDuration = 0, StartCameraPanDuration = 0, TankEnteringSceneDuration = 0, StartCamZoomDuration = 0;
  float FadeDuration = 0;  // the last of the zoom
  float WinCameraPanDuration = 0, LoseCameraZoomDuration = 0, ExplodingDuration = 0;
  Vector3 AllyTankOutPos, AllyTankInPos, EnemyTankOutPos, EnemyTankInPos;  // below the view
};

struct TankBattleSideModel {
  Ref<TankSideBattleData> _data;
  Ref<BoolVariable> _resultVar;  // true: won
  Ref<GameEvent> _startBattleSequenceStart, _startBattleSequenceDone;
  Ref<GameEvent> _loseBattleSequenceStart, _loseBattleSequenceDone;
  Ref<GameEvent> _winBattleSequenceStart, _winBattleSequenceDone;
  ENGINE_STRUCT(TankBattleSideModel, _data, _resultVar, _startBattleSequenceStart, _startBattleSequenceDone,
                _loseBattleSequenceStart, _loseBattleSequenceDone, _winBattleSequenceStart, _winBattleSequenceDone)
};

/// Both tanks seen from the side, over the whole screen: the intro of a battle, and the loser's end.
class TankBattleSideView : public BaseView {
  ENGINE_CLASS(TankBattleSideView, BaseView)

 public:
  void StartBattleSequence();
  /// By the battle's result.
  void StartEndSequence();
  void WinBattleSequence();
  void LoseBattleSequence();

 private:
  void PostAwake() override;
  Routine Intro();
  Routine Ending(Ref<Camera> from, Ref<Camera> to, float seconds, Ref<GameEvent> done);
  void Show(bool isShown);
  void CutTo(const Camera& pose);
  void MoveCameraTo(const Camera& pose, float seconds, Ease ease);

  TankBattleSideModel _model;
  Ref<TankController> allyTank, enemyTank;
  Ref<Camera> cam;
  Ref<Camera> camShowAlly, camShowEnemy, camZoomAlly;  // only their places and sizes count
};

}  // namespace gearlock

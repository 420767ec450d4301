#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameStage;
class StageDataVariable;
class StageVariable;

/// Holds the active stage.
class GameStageManager : public Component {
  ENGINE_CLASS(GameStageManager, Component)

 public:
  static inline GameLocal<Ref<GameStageManager>> instance;

  /// None without a manager.
  static Ref<GameStage> currentActiveStage();
  static void SetCurrentActiveStage(Ref<GameStage> stage);
  /// Where loose things belong: the active stage's object, or none for the top of the scene.
  static Ref<SceneObject> ActiveStageObject();
  /// A copy of the template takes the place of the active stage, unless that has its name and is not to be overridden.
  static Ref<GameStage> ChangeStageTo(const Ref<GameStage>& stageTemplate, bool overrideSame);

  void OnBossDefeated();

 private:
  void OnWake() override;

  Ref<StageVariable> currentStage;
  Ref<StageDataVariable> currentStageData;
};

}  // namespace gearlock

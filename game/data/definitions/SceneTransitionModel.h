#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class BaseControllerScenebound;
class StageDataVariable;
class StringVariable;
class TankData;

/// The values of the load-type variable.
ENGINE_ENUM(GearlockTransitionType, NormalFade, Versus, TutorialFade);

/// The controllers of the scenes that persist, by scene name. One that was destroyed frees its name.
class SceneRegistry : public Record {
 public:
  Ref<BaseControllerScenebound> Find(const std::string& sceneName) const { return _controllers.Get(sceneName); }
  /// The first one of a name stays.
  void Add(const std::string& sceneName, Ref<BaseControllerScenebound> controller) {
    if (!Find(sceneName)) _controllers.Set(sceneName, controller);
  }

 private:
  Map<std::string, Ref<BaseControllerScenebound>> _controllers;
};

/// Where the next transition "by model" leads.
class SceneTransitionModel : public IBaseModel {
 public:
  SceneTransitionModel();
  std::string GetSceneTarget() const;
  void ClearSceneTarget();

 private:
  Ref<StringVariable> _sceneTargetVariable;
};

/// Also who meets whom, and where.
class VersusTransitionModel : public SceneTransitionModel {
 public:
  VersusTransitionModel(Ref<StageDataVariable> stage, Ref<TankData> ally, Ref<TankData> enemy)
      : _stageVariable(stage), _allyTankData(ally), _enemyTankData(enemy) {}

  const Ref<StageDataVariable> _stageVariable;
  const Ref<TankData> _allyTankData, _enemyTankData;
};

}  // namespace gearlock

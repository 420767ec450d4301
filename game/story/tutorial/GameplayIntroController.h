#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class SpriteRenderer;
class TargetGroup;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

class GameEvent;
class StageDataVariable;

class GameplayIntroModel : public IBaseModel {
  ENGINE_CLASS(GameplayIntroModel, Record)

 public:
  /// The size of the stage's usual view.
  float StageOrtoSize() const;

  Ref<StageDataVariable> CurrentStageData;
  float StartOrtoSize = 8;  // during the tour
  // Seconds.
  float TimeShowDispenser = 2, TimeShowCanon = 2, OrtoTransitionTime = 1;
  Ref<engine::VirtualCamera> VirtualCamera;
};

/// Takes the camera to the dispenser and then to each cannon, with an arrow over them, and zooms out.
class GameplayIntroView : public View<GameplayIntroModel> {
  ENGINE_CLASS(GameplayIntroView, BaseView)

 public:
  void Init(Shared<GameplayIntroModel> model, Callback<void()> afterAnimation);
  void Invalidate() override;
  /// Once.
  void StartAnimation();

 private:
  Routine Tour();
  void PointAt(const Ref<SceneObject>& place);

  // Both are found below it unless set.
  Ref<SpriteRenderer> _arrowSprite;
  Ref<TargetGroup> _introTargetGroup;

  Callback<void()> _afterAction;
  Ref<SceneObject> _savedTargetTransform;
  bool _playedAnimation = false;
};

/// A tour of the tank at the start of a battle. Its object is inactive afterwards.
class GameplayIntroController : public Component {
  ENGINE_CLASS(GameplayIntroController, Component)

 public:
  void StartIntroAnimation();
  void InstantZoomout();

 private:
  void OnWake() override;
  void AnimationEnd();

  Shared<GameplayIntroModel> _model;
  Ref<GameEvent> _startIntroEvent, _endIntroEvent;

  Ref<GameplayIntroView> _view;
};

}  // namespace gearlock

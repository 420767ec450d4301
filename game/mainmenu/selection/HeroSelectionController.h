#pragma once
#include "game/core/Core.h"

namespace gearlock {

class HeroSelectionModel;
class MissionData;
class MissionList;
class MissionSelectionView;
class SwipeTouchInputDetect;

/// The mission selection: each mission belongs to a hero, and has a page.
class HeroSelectionController : public Component {
  ENGINE_CLASS(HeroSelectionController, Component)

 public:
  void SetupBackEvent(Callback<void()> backAction) { _backAction = backAction; }
  void Activate();
  void Deactivate();
  /// For tutorials.
  void SetActiveControl(bool isActive);

  // These wait for the page to be at rest.
  void ShowNext() { Turn(1); }
  void ShowPrevious() { Turn(-1); }
  void ButtonSelect();
  void ButtonBack();

  /// Makes it the mission of the run, with its quest, hero and tank.
  static void SelectMission(const Shared<MissionData>& mission);

 private:
  void OnStart() override;
  void OnUpdate() override;
  bool IsMoveable() const;
  void Turn(int step);

  Ref<MissionSelectionView> _view;
  Ref<MissionList> _generatedMissions;
  Ref<SwipeTouchInputDetect> _swipeTouchInputDetect;  // optional
  float _inputDelay = 0.5f;                           // seconds after opening

  Shared<HeroSelectionModel> _model;
  Callback<void()> _backAction;
  float _lockedUntil = 0;
  bool _isInTransition = false;
};

}  // namespace gearlock

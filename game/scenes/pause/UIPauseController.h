#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class UICompletePauseView;
class UIPauseView;

/// Shows the pause screen while the pause flag is set. It never writes the flag: it asks the flag's owner to toggle it.
class UIPauseController : public Component {
  ENGINE_CLASS(UIPauseController, Component)

 public:
  /// Tells whether the screen has opened or closed.
  ASSET(GameEventBool, PauseStateChangedEvent, "EventTrigger/UI/Pause/Trigger_Pause_State_Changed_Event");

  void SetActivePauseScreen(bool active);
  void CheckPauseState();
  void CheckIsUnfocused();

  void ButtonPauseUI();
  void OnResume();
  void OnSettingSelected();
  void BackFromSetting();
  void OnQuit();

  void SetExitbale(bool exitable);
  void SetNotExitbale(bool notExitable) { SetExitbale(!notExitable); }
  static bool IsFirstTimeTutorialDone();

 private:
  ASSET(SceneObject, BasicTemplate, "/UI/Pause/Prefab_Pause_View");
  ASSET(SceneObject, CompleteTemplate, "/UI/Pause/Prefab_Pause_Complete_View");

  void OnWake() override;
  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  bool TakePauseButton() const;
  bool IsBlocked() const;
  Ref<UIPauseView> ViewOfThisScene();
  void Wire(UIPauseView& view);

  Ref<UIPauseView> _viewBasic;
  Ref<UICompletePauseView> _viewComplete;
  std::string _startScene = "MainMenuScene";  // has the basic view
  bool _exitAble = true;
  Ref<GameEvent> _pauseRequestTrigger, _settingRequestTrigger, _surrenderRequestTrigger;
  bool _isMarkMissionFinishOnGiveUp = false;
  WiredEvent<> _onRefused;  // somebody has pressed a pause button in vain

  Ref<UIPauseView> _usedView;
  float _openedAt = 0;
  bool _isOpen = false, _inSetting = false, _hasQuit = false;
};

}  // namespace gearlock

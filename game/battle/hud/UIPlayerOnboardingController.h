#pragma once
#include "game/battle/hud/UIPlayerOnboardingView.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

/// Chooses the button prompts beside one player's hero, by what the hero can do just now. One who stands idle for a
/// while is reminded of all buttons.
class UIPlayerOnboardingController : public BaseControllerScenebound {
  ENGINE_CLASS(UIPlayerOnboardingController, BaseControllerScenebound)

 public:
  void Init(int playerID);
  void Activate();
  void Deactivate();
  void Refresh();

  // The switches of the groups of prompts. A change shows with the next report.
  void TurnOffAllButton() { _attackOn = _grabDropOn = _rotateOn = _throwOn = _moveOn = _debuffActionOn = false; }
  void AttackOn(bool isOn) { _attackOn = isOn; }
  void GrapDropOn(bool isOn) { _grabDropOn = isOn; }
  void RotateOn(bool isOn) { _rotateOn = isOn; }
  void ThrowOn(bool isOn) { _throwOn = isOn; }
  void MoveOn(bool isOn) { _moveOn = isOn; }
  void DebuffActionOn(bool isOn) { _debuffActionOn = isOn; }

  // These only note the hero's state.
  void PlayerSeeItemHander(bool sees) { _playerSeeItem = sees; }
  void PlayerSeeDebuffHander(std::string debuffId) { _seenDebuffId = std::move(debuffId); }
  void PlayerHoldItemHandler(bool holds) { _playerHoldItem = holds; }
  void PlayerAimThrowHandler(bool aims) { _playerThrowAim = aims; }
  void PlayerIdleHandle(bool isIdle) { _playerIdle = isIdle; }

  OnboardingPrompts ChoosePrompts() const;

 private:
  template <class Channel, class Value>
  void UpdateOn(const Ref<Channel>& channel, void (Self::*note)(Value));
  void OnIdleReported(bool isIdle);
  /// From the first idle report on it shows.
  void CreateView();
  void UpdateState();

  bool _attackOn = false, _grabDropOn = false, _rotateOn = false, _throwOn = false, _moveOn = false,
       _debuffActionOn = false;

  Shared<UIPlayerOnboardingModel> _initModel;
  Ref<UIPlayerOnboardingView> _view;
  OnboardingPrompts _shown;
  bool _hasAppeared = false;
  bool _playerHoldItem = false, _playerSeeItem = false, _playerThrowAim = false, _playerIdle = false;
  std::string _seenDebuffId;
};

}  // namespace gearlock

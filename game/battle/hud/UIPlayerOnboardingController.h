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
  void PlayerIdleHandle(bool isIdle) {
    _playerIdle = isIdle;
    _hasRoomForAll = true;
  }

  OnboardingPrompts ChoosePrompts() const;

 private:
  template <class Channel, class Value>
  void Follow(const Ref<Channel>& channel, void (Self::*note)(Value));
  void CreateView();
  void UpdateState();
  void OnUpdate() override;

  bool _attackOn = false, _grabDropOn = false, _rotateOn = false, _throwOn = false, _moveOn = false,
       _debuffActionOn = false;

  Shared<UIPlayerOnboardingModel> _initModel;
  Ref<UIPlayerOnboardingView> _view;
  OnboardingPrompts _shown;
  bool _playerHoldItem = false, _playerSeeItem = false, _playerThrowAim = false, _playerIdle = false;
  bool _hasRoomForAll = true;  // else an idle hero has only the buttons that do something just now
  bool _seesTarget = false;    // of a blow: a boarder, or the cannon's lever
  std::string _seenDebuffId;
};

}  // namespace gearlock

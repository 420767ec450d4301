#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
}

namespace gearlock {

class AtlasPicker;
class GameEvent;
class GameEventBool;
class NPCData;

/// The yard before the gate, where the mission's giver waits beside the tank and from where it sets off.
class HeroIntroductionView : public BaseView {
  ENGINE_CLASS(HeroIntroductionView, BaseView)

 public:
  void ShowHero(const Ref<NPCData>& hero);
  void PlayEnterAnimation(Callback<void()> onFinished);
  void SetFocusOnTank(bool isFocused);
  void SetFocusOnPlayer(bool isFocused);

  void PlayStartMissionAnimation(Callback<void()> onCompleted);
  // For that animation to call.
  void AnimateTankMove();
  void PlayOpenGateAnimation();

 private:
  void OnEnabled() override;
  Routine StartMission(Callback<void()> onCompleted);
  void SetTankBool(const char* name, bool value);

  Ref<Animator> _animator;
  Ref<SceneObject> _tankContainer, GateLeft, GateRight;
  Ref<SceneObject> _cameraMarker;
  Ref<AtlasPicker> _heroPicture;
  float _animationDuration = 0.4f;
  float _gateWay = 20;  // how far each leaf slides
  // Optional.
  Ref<GameEvent> _tankMoveChargeStart, _tankMoveChargeFinish;
  Ref<GameEventBool> _tankAllyMoveEvent;
};

}  // namespace gearlock

#pragma once
#include "game/presentation/transitions/SceneTransitionView.h"

namespace engine {
class Animator;
}

namespace gearlock {

/// The way into a battle. Without a session it opens by itself and waits for a press; in one it opens on every peer
/// when the host says so.
class VersusTransitionView : public SceneTransitionView {
  ENGINE_CLASS(VersusTransitionView, SceneTransitionView)

 public:
  void CloseAnimate();
  void OpenAnimate();
  /// The host's signal. A peer that is still loading opens as soon as it has its scene.
  void NetworkOpenVersus();
  /// For a scene that begins by itself: this transition ends without asking for a button.
  void SkipConfirmation() { _isConfirmed = true; }
  /// The session is lost: loads nothing more, and stays closed until `Release`.
  void Halt();
  void Release() { _mayOpen = true; }

 private:
  Routine Transition(Trip trip) override;
  Routine Approach(Trip trip);
  void ShowPrompt(bool isShown);

  Ref<Animator> _animator;
  Ref<GameEvent> _versusScreenContinueEvent;
  Ref<SceneObject> Confirmation_Panel;

  Routine _approach;  // to the scene behind the gates
  bool _mayOpen = false;
  bool _isConfirmed = false;
};

/// Lets the versus animation sound its gates.
class VersusTransitionAnimatorListener : public Component {
  ENGINE_CLASS(VersusTransitionAnimatorListener, Component)

 public:
  /// The versus screen begins, so its gates close. Animations call it by the name "OnStart".
  void OnScreenStart();
  /// The versus screen ends, so its gates open.
  void OnClose();

 private:
  Ref<GameEvent> _openEvent, _closeEvent;
};

}  // namespace gearlock

#pragma once
#include "game/character/control/IActionController.h"

namespace engine {
class NavMeshAgent;
}

namespace gearlock {

/// What the action controllers of heroes and enemies share: all but the walking.
class ActionController : public Component, public IActionController {
  ENGINE_CLASS(ActionController, Component)

 public:
  /// Makes a fresh routine for each command.
  using Action = Callback<Routine()>;

  /// Ignored for an action that this figure doesn't list.
  void SetExternalAction(CharacterExternalAction action, Action call);
  List<CharacterExternalAction> GetExternalActions() const { return _externalActions; }
  bool HasExternalAction(CharacterExternalAction action) const override { return extActionCalls.Contains(action); }
  void CommandExternalAction(CharacterExternalAction action, Callback<void()> onComplete) override;

  void CommandCustomAnimation(CutsceneAnimationType animType, Ref<AnimationClip> clip,
                              Callback<void()> onComplete) override;
  void ResetCustomAnimation() override;

  void SetRotationLock(bool isLocked) override { isRotationLocked = isLocked; }
  void SetMovementSpeed(float speed) { autoMoveSpeed = speed; }
  Routine SetDurationBasedSpeed(float duration) override;
  void InterruptCommand() override { interruptSignal = autoCoroutine.IsRunning(); }
  bool IsAutoMoving() const { return autoDestination.has_value(); }

  float autoMoveSpeed = 7.5f;
  bool interruptSignal = false;

 protected:
  Ref<NavMeshAgent> Agent() const;
  bool CanWalk() const;
  bool HasArrived() const;
  void SetSpeedModifier(float speedMod);
  void SetAnimatorBool(const std::string& name, bool value) const;

  bool isRotationLocked = false;
  std::optional<Vector3> autoDestination;
  float autoSpeedModifier = 1;
  Routine autoCoroutine;
  Callback<void()> autoOnCompleteAction;

 private:
  Routine Perform(Routine action, Callback<void()> onComplete);
  Routine PlayOnce(float seconds);

  List<CharacterExternalAction> _externalActions;
  Map<CharacterExternalAction, Action> extActionCalls;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace engine {
class AnimationClip;
}

namespace gearlock {

ENGINE_ENUM(CharacterExternalAction, punch, jump);
ENGINE_ENUM(CutsceneAnimationType, oneShot, loopStart, loopEnd);

/// A figure that cutscenes and arenas can direct.
class IActionController {
 public:
  virtual ~IActionController() = default;

  virtual void CommandMoveTo(Vector3 destination, Callback<void()> onComplete, float speedMod) = 0;
  /// On the floor: y is the world's z.
  virtual void CommandLookAt(Vector2 direction) = 0;
  virtual bool HasExternalAction(CharacterExternalAction action) const = 0;
  /// Without such an action nothing happens, and `onComplete` is not called.
  virtual void CommandExternalAction(CharacterExternalAction action, Callback<void()> onComplete) = 0;
  virtual void CommandCustomAnimation(CutsceneAnimationType animType, Ref<AnimationClip> clip,
                                      Callback<void()> onComplete) = 0;
  virtual void ResetCustomAnimation() = 0;
  virtual void SetRotationLock(bool isLocked) = 0;
  /// Started right after a move command, it makes the way take about that many seconds.
  virtual Routine SetDurationBasedSpeed(float duration) = 0;
  /// Ends the running move at its next frame, completion included.
  virtual void InterruptCommand() = 0;
};

}  // namespace gearlock

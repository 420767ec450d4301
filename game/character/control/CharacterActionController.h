#pragma once
#include "game/character/control/ActionController.h"

namespace gearlock {

class HelpingHandComponent;

/// Turns a character's picture to one of eight directions, and lets scripts take the character over.
class CharacterActionController : public ActionController {
  ENGINE_CLASS(CharacterActionController, ActionController)

 public:
  Vector2 GetDirection() const;
  void SetDirection(Vector2 newDirection);
  void ManageVisualRotation();
  void SetAnimatorFloat(const std::string& name, float value);

  /// Completes the move that it replaces. A character who is stuck gives up after a while, and completes too.
  void CommandMoveTo(Vector3 destination, Callback<void()> onComplete, float speedMod) override;
  void CommandLookAt(Vector2 way) override;
  /// Until `isAutoFollowing` is cleared, or the character has stood still for a while.
  void CommandFollow(Ref<SceneObject> target, float speedMod);
  /// Where the character was out of the picture, which ends all routines.
  void ContinueHaltedAutoCommand();
  void CommandHelpingHand();

  bool isControlledExternally = false;  // the player has no say meanwhile
  bool isAutoFollowing = false;
  Chain<void()> onMove, onStop, onHelpingHand;

 private:
  void OnEnabled() override { ContinueHaltedAutoCommand(); }
  void OnStart() override;
  void Begin(Routine command, float speedMod);
  Routine Move(Vector3 destination);
  Routine Follow();
  void Face(const Vector3& way);
  /// Once a frame during a command: counts the time in which the character stands still.
  bool GivesUp();
  void End();

  Ref<SceneObject> visual;            // drawn looking left, and mirrored to look right
  Ref<SceneObject> rotatedTransform;  // turned to the facing
  Ref<HelpingHandComponent> helpingHand;
  Vector2 direction;  // of a character that has no motion handler

  Ref<SceneObject> autoFollowedObject;
  Vector3 _lastPosition;
  float _standstill = 0;  // seconds
};

}  // namespace gearlock

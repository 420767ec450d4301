#pragma once
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(CharacterExternalAction, punch, jump);

/// Turns a character's picture to one of eight directions, and lets scripts take the character over.
/// Unfinished: scripts can't make the character walk yet.
class CharacterActionController : public Component {
  ENGINE_CLASS(CharacterActionController, Component)

 public:
  /// Makes a fresh routine for each command.
  using Action = Callback<Routine()>;

  Vector2 GetDirection() const;
  void ManageVisualRotation();
  void SetRotationLock(bool isLocked) { isRotationLocked = isLocked; }

  /// Ignored for an action that this character doesn't list.
  void SetExternalAction(CharacterExternalAction action, Action call);
  /// Without such an action nothing happens, and `onComplete` is not called.
  void CommandExternalAction(CharacterExternalAction action, Callback<void()> onComplete);

  float autoMoveSpeed = 7.5f;
  bool isControlledExternally = false;  // the player has no say meanwhile
  Chain<void()> onMove, onStop, onHelpingHand;

 private:
  Routine Perform(Routine action, Callback<void()> onComplete);

  Ref<SceneObject> visual;            // drawn looking left, and mirrored to look right
  Ref<SceneObject> rotatedTransform;  // turned to the facing
  List<CharacterExternalAction> _externalActions;
  Vector2 direction;  // of a character that has no motion handler

  Map<CharacterExternalAction, Action> extActionCalls;
  bool isRotationLocked = false;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// What a hero's player asks for in this frame: with the stick and buttons of this device, or as another peer tells.
class CharacterInput : public Record {
 public:
  explicit CharacterInput(Ref<CharacterView> hero) : _hero(hero) {}

  // Each frame one of these.
  void Detect();
  /// On other peers' copies: what the owner presses.
  void SetRelayedInput(bool grabPressed, bool grabHeld, bool attackPressed, bool rotatePressed, Vector2 axes);
  void LetGo();

  /// Turns the buttons into events of the action machine.
  void ManageActions();
  void SetAttackInput() { _attackInputPressed = true; }
  void SetManageThrow();
  void ThrowAction();

  float GetCurrentHorizontalInput() const;
  float GetCurrentVerticalInput() const;
  /// The stick as the hero takes it.
  Vector2 Stick() const { return {horizontal_move, vertical_move}; }
  bool IsPlayerInputMovement() const { return _isPlayerInputMovement; }
  bool IsPlayerIntentToMove(Vector3& dir) const;
  bool AttackInputPressed() const { return _attackInputPressed; }
  bool GrabInputHeld() const { return _grabInputHeld; }
  bool HasAny() const;

 private:
  void ManageAttack();
  void ManageRotateCarry();
  void ManageGrab();
  void ManageThrow();
  void ManagePointing();

  Ref<CharacterView> _hero;
  float horizontal_move = 0, vertical_move = 0;
  bool _isPlayerInputMovement = false;
  bool _attackInputPressed = false, _rotateInputPressed = false;
  bool _grabInputPressed = false, _grabInputHeld = false;
  bool _throwInputHeld = false, _throwInputHeldSinceLastThrow = false;
};

}  // namespace gearlock

/*
 * Holds one frame's wishes for a hero and turns them into events of the state machine. Detect
 * fills the fields from this device, SetRelayedInput from what another peer sent, and LetGo
 * empties them. One of these has to come before ManageActions, which reads the same fields. Attack
 * and rotate presses are used up when acted on, while grab and throw stay as they are until the
 * next filling.
 */
#include "game/character/CharacterInput.h"

#include "game/character/CharacterHands.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/core/input/InputController.h"
#include "game/stage/StageCheckpoint.h"

namespace gearlock {

void CharacterInput::Detect() {
  const InputController& input = *_hero->inputController();
  horizontal_move = GetCurrentHorizontalInput();
  vertical_move = GetCurrentVerticalInput();
  // The larger axis is compared, not the length of the stick. With a limit of 0.2, a stick at
  // (0.15, 0.15) is ignored although it is 0.21 long.
  _isPlayerInputMovement =
      std::max(std::abs(horizontal_move), std::abs(vertical_move)) >= _hero->constants->ignoredInput;

  _attackInputPressed = input.GetInputButtonDownByEnum(InputButtons::Attack);
  _rotateInputPressed = input.GetInputButtonDownByEnum(InputButtons::RotateLeft);
  // Keeps the state of the frame before while storing the new one. A button that is held now,
  // wasn't before and reports no press is recognised below by this.
  const bool wasThrowHeld = std::exchange(_throwInputHeld, input.GetInputButtonByEnum(InputButtons::Throw));
  // A fresh press allows a throw, unless the hero is already throwing. Then the flag stops the
  // same hold from starting another one afterwards.
  if (input.GetInputButtonDownByEnum(InputButtons::Throw))
    _throwInputHeldSinceLastThrow = _hero->IsInState("Throwing");
  else if (_throwInputHeld && !wasThrowHeld)
    _throwInputHeldSinceLastThrow = true;  // it went down for a screen, while the game stood still
  _grabInputPressed = input.GetInputButtonDownByEnum(InputButtons::Action);
  _grabInputHeld = input.GetInputButtonByEnum(InputButtons::Action);
}

// There is no dead zone here: any axis other than zero counts as moving. The throw fields are left
// alone.
void CharacterInput::SetRelayedInput(bool grabPressed, bool grabHeld, bool attackPressed, bool rotatePressed,
                                     Vector2 axes) {
  _grabInputPressed = grabPressed;
  _grabInputHeld = grabHeld;
  _attackInputPressed = attackPressed;
  _rotateInputPressed = rotatePressed;
  horizontal_move = axes.x;
  vertical_move = axes.y;
  _isPlayerInputMovement = axes.x != 0 || axes.y != 0;
}

void CharacterInput::LetGo() {
  SetRelayedInput(false, false, false, false, {});
  // Cleared separately, because SetRelayedInput doesn't touch it.
  _throwInputHeld = false;
}

float CharacterInput::GetCurrentHorizontalInput() const {
  return _hero->inputController()->GetInputAxisByEnum(InputButtons::Horizontal);
}

float CharacterInput::GetCurrentVerticalInput() const {
  return _hero->inputController()->GetInputAxisByEnum(InputButtons::Vertical);
}

bool CharacterInput::IsPlayerIntentToMove(Vector3& dir) const {
  // The caller's vector is overwritten in either case, with zero when the hero isn't meant to
  // move.
  dir = _isPlayerInputMovement ? Vector3(GetCurrentHorizontalInput(), 0, GetCurrentVerticalInput()) : Vector3();
  return _isPlayerInputMovement;
}

bool CharacterInput::HasAny() const {
  return _isPlayerInputMovement || _attackInputPressed || _rotateInputPressed || _grabInputPressed || _throwInputHeld;
}

// Poses as a button that has just gone down, so that the next ManageThrow lets a hero with an item
// throw.
void CharacterInput::SetManageThrow() {
  _throwInputHeld = true;
  _throwInputHeldSinceLastThrow = false;
}

void CharacterInput::ThrowAction() { _hero->TransitionFSM("Throw"); }

// The order counts: each step sees what the earlier ones did to the hero. An item dropped by the
// grab, for instance, is no longer there to throw.
void CharacterInput::ManageActions() {
  ManageAttack();
  ManageRotateCarry();
  ManageGrab();
  ManageThrow();
  ManagePointing();
}

void CharacterInput::ManageAttack() {
  // Taking the press out of the field keeps a second call from attacking again before new input
  // arrives.
  if (!std::exchange(_attackInputPressed, false)) return;
  _hero->GetWeapon()->isWielderMoving = _hero->Movement().IsMoving();
  // All three events are sent in turn, whatever came of the one before, so a later one meets the
  // state that an earlier one has led to.
  for (const char* event : {"Combo", "Attack", "Drop"}) _hero->TransitionFSM(event);
}

void CharacterInput::ManageRotateCarry() {
  // The press is used up only if something is carried, because the exchange isn't reached with
  // empty hands.
  if (_hero->IsHoldingItem() && std::exchange(_rotateInputPressed, false)) _hero->Hands().RotateCarry(0);
}

void CharacterInput::ManageGrab() {
  if (!_grabInputPressed) return;
  // At a checkpoint the button opens the menu and does nothing to items.
  if (_hero->currentCheckpoint) return _hero->currentCheckpoint->OpenMenu();
  _hero->TransitionFSM("Pickup");
  _hero->TransitionFSM("Drop");
}

void CharacterInput::ManageThrow() {
  if (_hero->IsHoldingItem() && _throwInputHeld && !_throwInputHeldSinceLastThrow) ThrowAction();
}

void CharacterInput::ManagePointing() {
  // Asks the device directly rather than a stored field, so it is limited to a hero owned here.
  // Otherwise this player's button would make other heroes point.
  if (_hero->IsOwnedHere() && _hero->inputController()->GetInputButtonDownByEnum(InputButtons::Ping))
    _hero->TransitionFSM("Point");
}

}  // namespace gearlock

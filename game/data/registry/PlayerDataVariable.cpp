/*
 * Holds one player's data and turns the id, which counts from 1, into the input index, which
 * counts from 0. The notifying setters store first, so listeners already read the new value.
 */
#include "game/data/registry/PlayerDataVariable.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/core/input/InputController.h"

namespace gearlock {

DESCRIBE(PlayerDataVariable) {
  FIELDS(_id, _mixerId, _usedCharacter, _isUsingMixer, _playerColor);
  OPERATIONS(SetUsedCharacter, SetUsingMixer, SetPlayerColor);
}

void PlayerDataVariable::SetId(int id) {
  _id = id;
  OnValueChange();
}

void PlayerDataVariable::SetMixerId(std::string mixerId) {
  _mixerId = std::move(mixerId);
  OnValueChange();
}

void PlayerDataVariable::SetUsedCharacter(std::string heroId) {
  _usedCharacter = std::move(heroId);
  OnValueChange();
}

void PlayerDataVariable::SetIsUsingMixer(bool isUsingMixer) {
  _isUsingMixer = isUsingMixer;
  OnValueChange();
}

const Shared<InputController>& PlayerDataVariable::PlayerInput() {
  // Id 1 gives index 0. The initial id 0 would give -1, so the id must be set before the first
  // call.
  if (!_playerInput) _playerInput = Make<InputController>(_id - 1);
  return _playerInput;
}

// Follows a changed id, unlike PlayerInput.
InputPlayer* PlayerDataVariable::Player() const { return Input::Current().GetPlayer(_id - 1); }

}  // namespace gearlock

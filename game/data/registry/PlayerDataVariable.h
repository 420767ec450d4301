#pragma once
#include "game/core/Core.h"

namespace engine {
class InputPlayer;
}

namespace gearlock {

class InputController;

/// One player: who they are, whom they play, and how their input is read.
class PlayerDataVariable : public DataAsset {
  ENGINE_CLASS(PlayerDataVariable, DataAsset)

 public:
  Chain<void()> OnValueChange;

  /// From 1.
  int id() const { return _id; }
  const std::string& mixerId() const { return _mixerId; }
  const std::string& usedCharacter() const { return _usedCharacter; }
  const std::string& CharacterUniqueName() const { return _usedCharacter; }
  bool isUsingMixer() const { return _isUsingMixer; }
  const Color& GetPlayerColor() const { return _playerColor; }

  // These notify, also when nothing changes.
  void SetId(int id);
  void SetMixerId(std::string mixerId);
  void SetUsedCharacter(std::string heroId);
  void SetIsUsingMixer(bool isUsingMixer);
  // These don't.
  void SetUsingMixer(bool usingMixer) { _isUsingMixer = usingMixer; }
  void SetPlayerColor(Color newColor) { _playerColor = newColor; }

  /// Made on first use; it stays with the player whose id this had then.
  const Shared<InputController>& PlayerInput();
  /// Null when this device has no player of that id.
  InputPlayer* Player() const;

 private:
  int _id = 0;
  std::string _mixerId;
  std::string _usedCharacter;
  bool _isUsingMixer = false;
  Color _playerColor = Color::White();

  Shared<InputController> _playerInput;
};

}  // namespace gearlock

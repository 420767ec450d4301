#pragma once
#include "game/core/Core.h"

namespace engine {
class TextInput;
}  // namespace engine

namespace gearlock {

/// Lets a player without a keyboard enter a room code: each button below it types its own name.
class RoomCodeKeypad : public Component {
  ENGINE_CLASS(RoomCodeKeypad, Component)

 public:
  void Erase();
  /// Back into the field, so that a wrong code can be mended at once; not for one who is using the keypad.
  void ResumeTyping();

 private:
  void OnStart() override;
  void Type(const std::string& letter);

  Ref<TextInput> _field;

  bool _isInUse = false;
};

}  // namespace gearlock

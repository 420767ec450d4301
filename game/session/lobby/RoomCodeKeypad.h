#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class TextInput;
}  // namespace engine

namespace gearlock {

/// Lets a player without a keyboard enter a room code: each button below it types its own name.
class RoomCodeKeypad : public Component {
  ENGINE_CLASS(RoomCodeKeypad, Component)

 public:
  void Erase();

 private:
  void OnStart() override;
  void OnEndEdit(std::string code);
  void Type(const std::string& letter);

  Ref<TextInput> _field;
  Ref<Button> _join;  // selected once a code has been typed into the field itself
};

}  // namespace gearlock

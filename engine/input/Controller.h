#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/KeyCode.h"

namespace engine {

enum class ControllerType { Keyboard, Mouse, Joystick, Custom };

/// A device that players hold: gamepad, keyboard, mouse or one that the game draws itself.
/// Lives as long as the running game. A gamepad that is pulled out and put back is the same controller again.
class Controller {
 public:
  /// A button, key, or axis. Its number is its place in the list; keys are numbered by their key code.
  struct Element {
    std::string name;
    bool isAxis = false;
  };

  ControllerType Type() const { return _type; }
  const std::string& Name() const { return _name; }
  /// The same for all devices of one model.
  const std::string& HardwareTypeId() const { return _hardwareTypeId; }
  bool IsConnected() const { return _connected; }

  /// Seconds since start-up, as frames count them; -1 before its first press.
  double LastActive() const { return _lastActive; }
  int ElementCount() const { return static_cast<int>(_states.size()); }
  std::string ElementName(int element) const;
  bool IsAxis(int element) const;
  /// -1 when it has none of that name.
  int FindElement(std::string_view name) const;

  /// This frame's value: axes -1..1, buttons 0 or 1.
  float Value(int element) const { return Has(element) ? _states[element].now : 0; }
  float PreviousValue(int element) const { return Has(element) ? _states[element].before : 0; }
  /// Went down since the last frame, also when it is up again by now.
  bool WasPressed(int element) const { return Has(element) && _states[element].pressed; }
  /// Any key or button.
  bool WasAnyPressed() const;

  /// What the device does from now on; the game sees it from the next frame.
  /// The on-screen controller's buttons and sticks call this.
  void SetElement(int element, float value);
  /// For one that is gone: from the next frame on it is the one used last.
  void StandIn() { _isStirred = true; }

 private:
  friend class Input;
  friend class InputPlayer;

  struct State {
    float now = 0, before = 0;
    bool pressed = false;
    bool isStuck = false;  // under what lies on a forgotten gamepad
    float live = 0;
    float tap = 0;  // where a press since the last frame went
  };
  struct Motor {
    float level = 0;
    double end = 0;  // real seconds
  };

  Controller(ControllerType type, std::string name, std::string hardwareTypeId, std::vector<Element> elements);
  bool Has(int element) const { return element >= 0 && element < ElementCount(); }
  /// Whatever lies on one that is forgotten does nothing until it is lifted.
  void Sample(bool isForgotten);
  void Rest();

  ControllerType _type;
  std::string _name, _hardwareTypeId;
  std::vector<Element> _elements;  // empty for the keyboard
  std::vector<State> _states;
  bool _connected = true;
  double _lastActive = -1;
  bool _isStirred = false;  // pressed since the last frame

  // Gamepads only.
  int _instance = -1;  // SDL's number while it is plugged in
  void* _device = nullptr;
  std::string _unit;  // tells devices of one model apart, where they let us
  Motor _motors[2];
};

}  // namespace engine

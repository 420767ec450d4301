#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/input/ControllerMap.h"
#include "engine/object/Callback.h"

namespace engine {

class Input;
class InputPlayer;

struct ControllerNotice {
  Controller* controller = nullptr;
  InputPlayer* player = nullptr;  // who holds it
};

/// A person at this device with the controllers in their hands. Lives as long as the running game.
class InputPlayer {
 public:
  /// From 0; -1 for the system player, who holds what nobody else does.
  int Id() const { return _id; }
  bool IsPlaying() const { return _isPlaying; }
  void SetPlaying(bool playing) { _isPlaying = playing; }

  // This frame's actions, by id or by name. An unknown action answers 0 and false.
  float GetAxis(int actionId) const;
  bool GetButton(int actionId) const;
  bool GetButtonDown(int actionId) const;
  float GetAxis(std::string_view action) const;
  bool GetButton(std::string_view action) const;
  bool GetButtonDown(std::string_view action) const;
  /// A button serves several actions, but a press is meant for one. Whoever acts on it takes it: until the button is
  /// let go, it is up for everybody else.
  bool TakePress(int actionId);
  bool TakePress(std::string_view action);

  /// Those plugged in. Another type than the given one is left out.
  List<Controller*> Controllers() const;
  List<Controller*> Controllers(ControllerType type) const;
  bool Has(ControllerType type) const;
  bool Has(const Controller* controller) const { return _held.Contains(controller); }
  /// With neither gamepad nor keyboard.
  bool HasEmptyHands() const { return !Has(ControllerType::Joystick) && !Has(ControllerType::Keyboard); }
  /// All gamepads that they hold are off.
  bool MissesGamepad() const;
  void AddController(Controller* controller, bool takeFromOthers = true);
  /// What nobody holds afterwards goes to the system player.
  void RemoveController(Controller* controller);
  void RemoveAllControllers();
  /// The one pressed last, none before the first press.
  Controller* LastActiveController() const;

  /// One map for each controller held so far and each category; those of keyboard and mouse are always there.
  List<ControllerMap*> Maps() const;
  void SetAllMapsEnabled(bool enabled);
  void SetMapsEnabled(bool enabled, std::string_view category);
  /// Gives the maps of a controller, or all of them, their first bindings back.
  void ResetMaps(Controller* controller = nullptr);

  /// Motor 0 is the heavy one, 1 the light one; level 0..1, duration in seconds.
  void SetVibration(int motor, float level, float duration);

  /// A controller has come into this player's hands.
  Chain<void(const ControllerNotice&)> OnControllerAdded;

 private:
  friend class Input;

  struct ActionState {
    float now = 0;
    bool down = false;
    bool held = false;
    bool isTaken = false;  // until it is let go
  };

  InputPlayer(Input& input, int id) : _input(input), _id(id) {}
  const ActionState& State(int actionId) const;
  void CreateMaps(Controller* controller);
  void Sample();

  Input& _input;
  int _id;
  bool _isPlaying = false;
  List<Controller*> _held;  // also those pulled out, until somebody takes them over
  std::vector<std::unique_ptr<ControllerMap>> _maps;
  std::vector<ActionState> _actions;
};

}  // namespace engine

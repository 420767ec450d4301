#pragma once
#include "engine/input/InputPlayer.h"
#include "game/core/input/InputButtons.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

class InputData;

/// Reads what one player at this device does. Held as `Shared<InputController>`.
/// Without such a player, or without the table of actions, everything is at rest.
class InputController : public BaseController {
 public:
  static constexpr std::string_view virtualControllerGuid = "5be44990-9dc2-4dcb-a59e-bb8e0a40f7c2";

  /// From 0: the player's id less 1.
  explicit InputController(int playerID);

  int PlayerID() const { return _playerID; }
  /// Null when there is no player of that number.
  InputPlayer* player() const;

  float GetInputAxisByEnum(InputButtons button) const { return GetInputAxis(ActionOf(button)); }
  /// Went down this frame.
  bool GetInputButtonDownByEnum(InputButtons button) const { return GetInputButtonDown(ActionOf(button)); }
  /// The same for whoever acts on it: nobody else gets the press.
  bool TakePress(InputButtons button) const;
  /// Is held.
  bool GetInputButtonByEnum(InputButtons button) const { return GetInputButtonByEnum(ActionOf(button)); }

  float GetInputAxis(int actionId) const;
  bool GetInputButtonDown(int actionId) const;
  bool GetInputButtonByEnum(int actionId) const;

  /// The last thing that the player used was the controller on the screen.
  bool IsUsingVirtualController() const;

  void ToggleMixerControlled(bool isMixerControlled) { _isMixerControlled = isMixerControlled; }

 private:
  int ActionOf(InputButtons button) const;
  bool CanRead() const;

  int _playerID;
  Ref<InputData> _inputData;
  bool _isMixerControlled = false;
};

}  // namespace gearlock

#pragma once
#include <optional>
#include <set>

#include "engine/input/VirtualGamepad.h"
#include "tests/support/Playthrough.h"

namespace gearlock {

/// The keyboard and the gamepads of one game, taken out of its scripted players' hands. Use it inside that game.
class Desk {
 public:
  Desk(Playthrough& road, int device);

  void SetKey(const std::string& name, bool isDown);
  /// Empty while it is pulled out.
  std::optional<VirtualGamepad>& Pad(int number) { return _pads[number]; }
  int PadCount() const { return static_cast<int>(_pads.size()); }
  void AddPad() { _pads.emplace_back(std::in_place); }
  void LetGo();

  static constexpr const char* kButtons[] = {"a",    "b",      "x",      "y",       "start",        "back",
                                             "dpup", "dpdown", "dpleft", "dpright", "leftshoulder", "rightshoulder"};
  static constexpr const char* kAxes[] = {"leftx", "lefty", "rightx", "righty", "lefttrigger", "righttrigger"};

 private:
  std::deque<std::optional<VirtualGamepad>> _pads;
  std::set<std::string> _heldKeys;
  bool _isOnlyGame;
};

}  // namespace gearlock

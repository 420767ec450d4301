#pragma once
#include <map>

#include "tests/support/Desk.h"

namespace gearlock {

/// Presses, holds, clicks and touches anything, pulls gamepads out and switches to other windows. Each one has a temper
/// of its own: how hasty it is, and what it likes to use.
class RandomPlayer {
 public:
  RandomPlayer(Desk& desk, uint64_t seed);

  /// Before each frame, inside the desk's game.
  void Play();
  /// Ends all that it has begun: nothing is held, and every gamepad is back.
  void Stop();

 private:
  void PressKey();
  void PressButton();
  void PushStick();
  void Click();
  void Touch();
  void Type();
  void PullPad();
  void LeaveWindow();
  void MinimiseWindow();
  void ShapeWindow();

  /// A key, a button or a control.
  bool Shuns(std::string_view name);
  Vector2 SomePoint();
  int SomePad() { return _random.Range(0, _desk.PadCount()); }
  /// After a press's time: mostly short.
  void Soon(std::function<void()> ending);

  Desk& _desk;
  Random _random;
  float _haste;                                        // deeds a frame
  std::vector<void (RandomPlayer::*)()> _deeds;        // what it likes is in there more often
  std::multimap<int, std::function<void()>> _endings;  // by frame
  std::set<int> _fingers;
  bool _staysLong;  // seldom goes back, and so gets deep into a screen
  int _frame = 0;
};

}  // namespace gearlock

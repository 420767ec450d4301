#pragma once
#include "tests/support/Desk.h"

namespace gearlock {

/// Somebody who comes to a game in whatever state and wants to play on, with the keyboard and the gamepads in turn.
/// They confirm; where that brings nothing new they try the directions and go back. In a fight they walk about. They
/// neither give up a run nor leave a crew, which would hide a dead end.
class WayFinder {
 public:
  static constexpr float kFrame = 0.05f;  // seconds

  WayFinder(Desk& desk, uint64_t seed) : _desk(desk), _random(seed) {}

  /// Before each frame, inside the desk's game.
  void Play(bool isFighting);
  /// A hero of this device has followed the controls in the present fight.
  bool HasWalked() const { return _walked > 3; }

 private:
  enum Deed { Confirm, Back, Up, Down, Left, Right };

  Deed Choose(bool isFighting);
  Deed SomeDirection() { return static_cast<Deed>(_random.Range(Up, Right + 1)); }
  void Press(Deed deed);
  void WatchHeroes(bool isFighting);

  Desk& _desk;
  Random _random;
  std::set<std::string> _seenTexts;
  int _wait = 0, _presses = 0, _pressesInVain = 0;
  bool _isHolding = false;
  float _walked = 0;
  Map<Ref<CharacterView>, Vector3> _heroPlaces;
};

}  // namespace gearlock

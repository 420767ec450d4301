#pragma once
#include <deque>
#include <functional>

#include "tests/support/ScriptedPlayer.h"

namespace gearlock {

/// Local players who fight a duel well, with gamepads alone: they keep the cannon fed and the belts in place, fight
/// boarders, and choose the lane and the recipe.
///
///   ScriptedCrew crew(game, 2);
///   SceneManager::Load("GameplayScene");
///   const std::optional<bool> hasWon = crew.Fight();
class ScriptedCrew {
 public:
  /// Takes the next seats; do that before the scene loads.
  ScriptedCrew(TestGame& game, int players, int seed = 0);

  /// One frame. Outside a fight the players keep their hands still.
  void Step();
  bool PlayUntil(const std::function<bool()>& isMet, float seconds);
  /// Until a battle has ended with its last sequence: whether it was won. None when the time runs out.
  std::optional<bool> Fight(float seconds = 600);
  ScriptedPlayer& Player(int seat) { return _players.at(seat); }
  void SetIdle(bool isIdle) { _isIdle = isIdle; }

  /// Of the latest fight, from the end of the countdown until a tank was destroyed.
  float FightSeconds() const { return static_cast<float>(_fightFrames) / 60; }

 private:
  void Hear(const std::string& channel);

  TestGame& _game;
  std::deque<ScriptedPlayer> _players;
  Shared<Record> _hearing = Make<Record>();
  bool _isIdle = false, _isFighting = false;
  int _fightFrames = 0;
  std::optional<bool> _hasWon;
};

}  // namespace gearlock

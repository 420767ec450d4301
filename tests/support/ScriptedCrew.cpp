#include "tests/support/ScriptedCrew.h"

#include "game/core/events/GameEvent.h"

namespace gearlock {

ScriptedCrew::ScriptedCrew(TestGame& game, int players, int seed) : _game(game) {
  for (int i = 0; i < players; ++i) {
    ScriptedPlayer& player = _players.emplace_back(game, seed);
    player.mindsTheAim = player.mindsTheElements = true;
  }
  GameEventRelayer::OnRelay() += {_hearing.Get(), [this](const std::string& channel) { Hear(channel); }};
}

void ScriptedCrew::Hear(const std::string& channel) {
  if (channel == "Trigger_Gameplay_Start") {
    _isFighting = true;
    _fightFrames = 0;
    for (ScriptedPlayer& player : _players) player.beltsToKeep = BeltHome::OfAllBelts();
  }
  if (channel == "Trigger_Gameplay_GameOver_Start") _isFighting = false;
  if (channel == "Trigger_Gameplay_BattleEnd_True") _hasWon = true;
  if (channel == "Trigger_Gameplay_BattleEnd_False") _hasWon = false;
}

void ScriptedCrew::Step() {
  for (ScriptedPlayer& player : _players) {
    if (_isFighting && !_isIdle)
      player.Play();
    else
      player.LetGo();
  }
  _fightFrames += _isFighting;
  _game.Step();
}

bool ScriptedCrew::PlayUntil(const std::function<bool()>& isMet, float seconds) {
  for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) Step();
  return isMet();
}

std::optional<bool> ScriptedCrew::Fight(float seconds) {
  _hasWon.reset();
  PlayUntil([this] { return _hasWon.has_value(); }, seconds);
  return _hasWon;
}

}  // namespace gearlock

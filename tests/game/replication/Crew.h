#pragma once
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/game/replication/Sights.h"
#include "tests/support/Keys.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Yard.h"

namespace gearlock {

/// The real heroes, scrap and machines in the yard, 140 ± 40 ms and 5 % loss apart. A hero goes by the game that plays
/// it, and starts on its `kHomes` cell facing down. The recycler stands on (7, 5), the spawner on (10, 10).
struct CrewTest : testing::Test {
  static constexpr Vector2Int kHomes[] = {{5, 5}, {5, 8}, {7, 8}, {7, 2}};
  static constexpr const char* kHeroes[] = {"Pip", "Moss", "Wren", "Bolt"};

  void Begin(int games = 4) {
    room.AddGames(games);
    room.Join();
    for (int game = 0; game < games; ++game) Load(game);
    AwaitHeroes();
  }
  /// As a room leaves it: each device's own player is its player 1, listed after those on earlier cards.
  void Load(int game) {
    playing.Add(game);
    room.On(game, [&] {
      const auto players = VariableGetter::GetActivePlayerDataSet();
      players->Clean();
      for (int other = 2; other <= game + 1; ++other) players->Add(VariableGetter::GetPlayerData(other));
      players->Add(VariableGetter::GetPlayerData(1));
      VariableGetter::GetPlayerData(1)->SetUsedCharacter(kHeroes[game]);
      Input::Current().GetPlayer(0)->AddController(Input::Current().Keyboard());
      LoadYard(moreInYard + R"(
        { "name": "Three", "tag": "Respawn", "position": [22.5, 0, 25.5], "components": { "PlayerSpawner": { "playerID": 3 } } },
        { "name": "Four", "tag": "Respawn", "position": [22.5, 0, 7.5], "components": { "PlayerSpawner": { "playerID": 4 } } },
        { "template": "Tank/Recycler", "position": [22.5, 0, 16.5] },
        { "template": "Tank/ScrapSpawner", "position": [31.5, 0, 31.5] },
        { "name": "Sound", "components": { "GameplaySoundController": {} } })");
    });
  }
  /// Until every peer shows every hero, and they have dropped in.
  void AwaitHeroes(float seconds = 15) {
    ASSERT_TRUE(room.StepUntil(
        [&] {
          return !playing.Any([&](int game) {
            return room.On(game, [&] { return SceneManager::FindAll<CharacterView>().Count(); }) != playing.Count();
          });
        },
        seconds));
    room.StepSeconds(1.6f);
  }
  void Leave(int game) {
    playing.Remove(game);
    room.On(game, [&] { room.Keeper(game).CancelJoining(); });
  }

  // In the current game.
  static CharacterView& Hero(int game) { return HeroOfPlayer(game + 1); }
  static CharacterPosSynch& Synch(int game) { return *Hero(game).characterPosSynch; }
  static List<Ref<ProjectileScrapController>> Scrap() { return SceneManager::FindAll<ProjectileScrapController>(); }
  static int Recycled() {
    return LoadData<ScrapColorQueue>("Variable/Tank Battle/ProjectileScrapSet_OnQueue")->scraps().Count();
  }

  void SetKey(const List<int>& games, KeyCode key, bool isDown) {
    for (int game : games) room.On(game, [&] { SetKeyDown(key, isDown); });
  }
  /// In the same frames of all these games.
  void Press(const List<int>& games, KeyCode key, float after = 0.8f, float seconds = 0.05f) {
    SetKey(games, key, true);
    room.StepSeconds(seconds);
    SetKey(games, key, false);
    room.StepSeconds(after);
  }
  /// With the item in hand: steps the aim by these keys and lets fly.
  void Throw(int game, const List<KeyCode>& steps, float after = 2) {
    Press({game}, KeyCode::L, 0.2f);
    for (KeyCode step : steps) Press({game}, step, 0.15f);
    Press({game}, KeyCode::J, after);
  }
  void Place(int game, Vector3 position, Vector2 facing) {
    room.On(game, [&] {
      Hero(game).Warp(position);
      Hero(game).SetDirection(facing);
    });
    room.StepSeconds(0.5f);
  }
  Vector3 At(Vector2Int cell) {
    return room.On(0, [&] { return Cell(cell.x, cell.y); });
  }
  Vector3 PlaceOf(int hero, int seenIn) {
    return room.On(seenIn, [&] { return Hero(hero).Position(); });
  }
  void AddScrap(Vector2Int cell, int type = 0) {
    const Vector3 place = At(cell);
    room.On(0, [&] { ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place, type, {}); });
    room.StepSeconds(0.4f);
  }
  /// Each picks up a piece from the cell below the one on which he stands.
  void FillHands(const List<int>& games) {
    for (int game : games)
      AddScrap(room.On(game, [&] { return CellOf(Hero(game).Position()); }) - Vector2Int(0, 1), game);
    Press(games, KeyCode::K);
  }
  bool Holds(int game) {
    return room.On(0, [&] { return Hero(game).IsHoldingItem(); });
  }
  std::string StateOf(int hero, int seenIn) {
    return room.On(seenIn, [&] { return Hero(hero).stateMachine()->ActiveStateName(); });
  }
  int ScrapCount() {
    return room.On(0, [] { return Scrap().Count(); });
  }

  std::map<std::string, Sight> Look(int game) { return room.On(game, HeroesAndScrap); }
  std::string Differences() {
    // A dance begins a moment later for those who only hear of it.
    room.StepUntil([&] { return DifferencesOfHeroesAndScrap(room, playing).empty(); }, 0.3f);
    return DifferencesOfHeroesAndScrap(room, playing);
  }

  std::string moreInYard;  // each object ends with a comma
  List<int> playing;
  TestRoom room{kBadLine};
};

}  // namespace gearlock

/*
 * Boots one or two simulated games into the battle scene and gives parameterised tests the means
 * to drive and observe them. The seat parameter fixes how many peers run and which one the test
 * plays. A test calls Begin first, since it creates the games that the other helpers act on. After
 * that, input goes to the player's own peer, changes to the world go through the host, and results
 * are polled for while simulated time advances.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/Cells.h"
#include "tests/support/Keys.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Yard.h"

namespace gearlock {

enum class Seat { Alone, Host, Client, Couch };

inline void ForceStage(const std::string& stage) {
  StageDataVariable::Get()->ChangeGameStage(stage);
  StageDataVariable::Get()->LockArena = true;
}

// Loads the buff from the "Buffs/" path for each controller on the chosen side, so a side without
// a controller is silently left unchanged.
inline void Afflict(const std::string& buff, bool isAlly = true) {
  for (const auto& side : SceneManager::FindAll<TankBuffController>())
    if (side->IsAlly() == isAlly) side->TryAddBuff(LoadData<TankBuff>("Buffs/" + buff));
}

/// The real battle scene with belt wear, but without an enemy, boarders or scrap. The player under test plays alone, or
/// as the host or the client of two peers on a bad line. On a couch two players share a keyboard: both do the same.
struct StagePlay : testing::TestWithParam<Seat> {
  void Begin(const std::string& stage = "Workshop") {
    room.AddGames(peers);
    if (peers > 1) room.Join();
    for (int peer = 0; peer < peers; ++peer) {
      room.On(peer, [&] {
        VariableGetter::GetActivePlayerDataSet()->Clean();
        // Player indices follow the peer: the host adds player 0 and the client player 1, while
        // Couch has one peer that adds both 0 and 1. Player data is numbered from 1, hence the +
        // 1.
        for (int player = peer; player <= (GetParam() == Seat::Couch ? 1 : peer); ++player) {
          VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(player + 1));
          Input::Current().GetPlayer(player)->AddController(Input::Current().Keyboard(), player == peer);
        }
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this] { ++_started; });
        VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1);
        TankData::GetEnemyTank()->SetTank("Empty Enemy");
        if (peer == 0) ForceStage(stage);
        SceneManager::Load("GameplayScene");
      });
      room.Step(20);
    }
    // A failed assertion returns from Begin only, so the calling test carries on unless it checks
    // for fatal failures itself.
    ASSERT_TRUE(room.StepUntil([&] { return _started == peers; }, 20));
    room.StepSeconds(1.5f);
    OnHost([] {
      EnemyBehaviourManager::ReduceBuffer(1e6f);
      // Spawners are switched off before the scrap is cleared, so that they don't replace what is
      // destroyed.
      for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
      for (const auto& scrap : SceneManager::FindAll<ProjectileScrapController>()) Destroy(&scrap->GetObject());
    });
  }

  template <class Function>
  std::invoke_result_t<Function> OnHost(Function&& function) {
    return room.On(0, function);
  }
  template <class Function>
  std::invoke_result_t<Function> OnMine(Function&& function) {
    return room.On(me, function);
  }
  /// Within some seconds it holds on every peer.
  bool AllSee(const std::function<bool()>& holds, float seconds = 2) {
    // Asks the first and last peer, which covers both of two; a lone peer is asked twice, so the
    // predicate should have no side effects.
    return room.StepUntil([&] { return room.On(0, holds) && room.On(peers - 1, holds); }, seconds);
  }
  template <class T>
  bool AllCount(int count) {
    return AllSee([&] { return SceneManager::FindAll<T>().Count() == count; });
  }

  CharacterView& Hero() const { return HeroOfPlayer(me + 1); }
  void Stand(Vector3 place, Vector2 facing) {
    OnMine([&] {
      Hero().Warp(place);
      Hero().SetDirection(facing);
    });
    room.StepSeconds(0.6f);
  }
  void SetKey(KeyCode key, bool isDown) {
    OnMine([&] { SetKeyDown(key, isDown); });
  }
  // With the default, the key is down for 0.05 seconds and the call takes 1.05 simulated seconds
  // in total.
  void Hold(KeyCode key, float seconds = 0.05f) {
    SetKey(key, true);
    room.StepSeconds(seconds);
    SetKey(key, false);
    room.StepSeconds(1);
  }

  const int peers = GetParam() == Seat::Host || GetParam() == Seat::Client ? 2 : 1,
            me = GetParam() == Seat::Client ? 1 : 0;
  TestRoom room{kBadLine};

 private:
  // Shared by all peers: each one's start trigger raises it, and Begin waits until it equals the
  // peer count.
  int _started = 0;
};

// Couch is left out, so a suite that wants it must name it.
inline const auto kEverySeat = testing::Values(Seat::Alone, Seat::Host, Seat::Client);

inline std::string NameOfSeat(const testing::TestParamInfo<Seat>& seat) {
  // The names are indexed by enum value and must keep the order of Seat.
  return std::array{"Alone", "Host", "Client", "Couch"}[static_cast<int>(seat.param)];
}

}  // namespace gearlock

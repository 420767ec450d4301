// A whole duel of four peers on a bad line.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "engine/ui/Label.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/hud/TankDamageNumber.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/mirrors/DefaultItemMidAirNetwork.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestRoom.h"

namespace gearlock {

namespace {

constexpr int kPeers = 4;

/// What a peer has seen of the duel, whenever that was.
struct Witness {
  List<Ref<Component>> flying;
  std::multiset<std::string> shots;
  std::set<std::string> numbers;
  bool hasSeenBurning = false;
  std::map<std::string, int> raised;

  template <class Projectile>
  void Look() {
    for (const Ref<Projectile>& shot : SceneManager::FindAll<Projectile>()) {
      if (flying.Any([&](const Ref<Component>& known) { return known.IsSameAs(shot); })) continue;
      flying.Add(shot);
      shots.insert(fmt::format("{} {} {}", shot->template FindBelow<AtlasPicker>()->AssetName(),
                               shot->Position().x > 0 ? "theirs" : "ours",
                               shot->Position().y > 200 ? "top" : "bottom"));
    }
    for (const Ref<TankDamageNumber>& number : SceneManager::FindAll<TankDamageNumber>())
      if (number->text->IsActiveAndEnabled()) numbers.insert(number->text->GetText());
    hasSeenBurning = hasSeenBurning || SceneManager::FindByName("VFX_Buff_Burn(Clone)");
  }
};

TEST(SharedDuel, EveryPeerSeesTheSameShotsHealthBuffsAndWinner) {
  Witness seen[kPeers];
  TestRoom room{kBadLine};
  std::deque<ScriptedPlayer> crew;
  room.AddGames(kPeers);
  for (int peer = 0; peer < kPeers; ++peer)
    room.On(peer, [&] {
      GameEventRelayer::OnRelay() += [&seen, peer](const std::string& channel) { ++seen[peer].raised[channel]; };
      crew.emplace_back(room.Game(peer), peer);
      TankData::GetEnemyTank()->SetTank("Rust Bucket");
    });
  room.Join();
  room.On(0, [] {  // as the lobby does: the enemy fires for the whole crew
    for (int id = 2; id <= kPeers; ++id)
      VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
  });
  for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [] { SceneManager::Load("GameplayScene"); });
  const auto haveAllHeard = [&](const std::string& step) {
    return std::ranges::all_of(seen, [&](Witness& peer) { return peer.raised["Trigger_Gameplay_" + step] > 0; });
  };
  ASSERT_TRUE(room.StepUntil([&] { return haveAllHeard("Start"); }, 30));
  room.On(0, [] {
    TankData::GetTankHealth(true)->SetValue(25);  // keeps it short
    TankData::GetTankArmor(false)->SetValue(4);
    TankBuffController::TryAddBuff(AssetStore::Load<TankBuff>("Game/Buffs/Burn"), false);
  });

  const uint64_t bytesBefore = room.network.bytesSent;
  int frames = 0;
  for (; frames < 240 * 60 && !haveAllHeard("GameOver_Start"); ++frames) {
    for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [&] { crew[peer].Play(); });
    room.Step();
    if (frames % 4 != 0) continue;
    room.On(0, [&] { seen[0].Look<TankProjectileMidAirView>(); });
    for (int peer = 1; peer < kPeers; ++peer) room.On(peer, [&] { seen[peer].Look<DefaultItemMidAirNetwork>(); });
  }
  const double bytesASecond = static_cast<double>(room.network.bytesSent - bytesBefore) * 60 / frames / (kPeers - 1);
  fmt::print("{} s, {} shots, {:.0f} bytes a second\n", frames / 60, seen[0].shots.size(), bytesASecond);
  EXPECT_LT(bytesASecond, 40'000);
  ASSERT_TRUE(room.StepUntil([&] { return haveAllHeard("BattleEnd_True"); }, 15));

  const auto health = [] {
    return List<int>{TankData::GetTankHealth(false)->Value(), TankData::GetTankArmor(false)->Value(),
                     TankData::GetTankHealth(true)->Value()};
  };
  EXPECT_GT(seen[0].shots.size(), 10u);
  EXPECT_GT(seen[0].numbers.size(), 1u);
  for (int peer = 1; peer < kPeers; ++peer) {
    SCOPED_TRACE(peer);
    // What the host made in the last moment of the battle may never have been on a client's screen.
    EXPECT_TRUE(std::ranges::includes(seen[0].shots, seen[peer].shots));
    EXPECT_GE(seen[peer].shots.size(), seen[0].shots.size() - 2);
    EXPECT_TRUE(std::ranges::includes(seen[0].numbers, seen[peer].numbers));
    EXPECT_GE(seen[peer].numbers.size(), seen[0].numbers.size() - 1);
    EXPECT_TRUE(seen[peer].hasSeenBurning);
    EXPECT_EQ(room.On(peer, health), room.On(0, health));
    EXPECT_EQ(seen[peer].raised["Trigger_Gameplay_EnemyTank_Destroyed"], 1);
  }
}

}  // namespace

}  // namespace gearlock

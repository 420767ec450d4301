// The real gameplay scene, played by four peers on a bad line.
#include <deque>

#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/replication/Sights.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

constexpr int kPeers = 4;

std::string Difference(const Seen& client, const Seen& host) {
  std::string text;
  for (const std::string& thing : client)
    if (client.count(thing) > host.count(thing)) text += "only here: " + thing + "\n";
  for (const std::string& thing : host)
    if (host.count(thing) > client.count(thing)) text += "only on the host: " + thing + "\n";
  return text;
}

/// The parameter seeds the line, the games and the players.
struct SharedBattle : testing::TestWithParam<int> {
  void SetUp() override {
    room.AddGames(kPeers);
    for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [&] { Seat(peer); });
    room.Join();
    for (int peer : playing) {
      room.On(peer, [] { SceneManager::Load("GameplayScene"); });
      room.Step(20);
    }
    ASSERT_TRUE(room.StepUntil([&] { return !playing.Any([&](int peer) { return Raised(peer, "Start") == 0; }); }, 20));
    for (int peer : playing) crew[peer].beltsToKeep = room.On(peer, BeltHome::OfAllBelts);
  }
  void Seat(int peer) {
    const int seed = GetParam() * kPeers + peer;
    Random::Current().Seed(seed);
    GameEventRelayer::OnRelay() += [this, peer](const std::string& channel) { ++raised[peer][channel]; };
    crew.emplace_back(room.Game(peer), seed);
  }

  void Step() {
    for (int peer : playing) room.On(peer, [&] { crew[peer].Play(); });
    room.Step();
  }
  void Play(int seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) Step();
  }
  template <class Condition>
  bool PlayUntil(Condition isMet, float seconds) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) Step();
    return isMet();
  }
  /// The belts stop first, so that there are projectiles to compare.
  void SetResting(bool isResting) {
    for (ScriptedPlayer& player : crew) player.isResting = isResting;
    room.On(0, [&] {
      const Ref<FloatVariable> speed = BeltSystemManagerSetting::Instance()->currentConvBeltSpeed;
      if (isResting) beltSpeed = speed->Value();
      speed->SetValue(isResting ? 0 : beltSpeed);
      for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetSpawnActive(!isResting);
    });
  }
  void LeaveWithFullHands(int peer) {
    const auto isLaden = [&] {
      return !room.On(0, HeroesAndScrap)["hero " + std::to_string(peer + 1)].what.ends_with("holding 0");
    };
    ASSERT_TRUE(PlayUntil(isLaden, 60));
    playing.Remove(peer);
    room.On(peer, [&] { room.Keeper(peer).CancelJoining(); });
  }

  void ExpectAlikeAtRest() {
    EXPECT_TRUE(PlayUntil([&] { return !room.On(0, Projectiles).empty(); }, 60));
    SetResting(true);
    Play(14);
    // A dance begins a moment later for those who only hear of it.
    PlayUntil([&] { return DifferencesOfHeroesAndScrap(room, playing).empty(); }, 0.5f);
    EXPECT_EQ(DifferencesOfHeroesAndScrap(room, playing), "");
    for (int peer : playing) {
      SCOPED_TRACE(fmt::format("peer {}", peer));
      for (const auto look : {Projectiles, Belts, Cards})
        EXPECT_EQ(Difference(room.On(peer, look), room.On(0, look)), "");
      EXPECT_EQ(room.On(peer, Queues), room.On(0, Queues));
      for (const char* news : {"Scrap_Reloaded", "Blueprint_Success", "Blueprint_Fail"})
        EXPECT_EQ(Raised(peer, news), Raised(0, news)) << news;
    }
    room.On(0, [&] {
      const int scrap = SceneManager::FindAll<ProjectileScrapController>().Count();
      const int projectiles = static_cast<int>(Projectiles().size());
      EXPECT_EQ(Raised(0, "Scrap_Spawn"), Raised(0, "Scrap_Reloaded") + scrap);
      EXPECT_EQ(Raised(0, "Item_Dispensed"), Shots() + Raised(0, "Item_Landed") + projectiles);
      EXPECT_EQ(SceneManager::FindAll<GrabableComponent>().Count(), scrap + crew[0].beltsToKeep.Count());
      projectilesCompared += projectiles;
    });
  }

  /// Bytes a second for each client, both ways.
  double TrafficOf(int seconds) {
    const uint64_t before = room.network.bytesSent;
    Play(seconds);
    return static_cast<double>(room.network.bytesSent - before) / seconds / (playing.Count() - 1);
  }
  int Raised(int peer, const std::string& channel) { return raised[peer]["Trigger_Gameplay_" + channel]; }
  int Shots() { return raised[0]["Tank Ally Shoot Event"]; }

  std::map<std::string, int> raised[kPeers];
  TestRoom room{kBadLine, static_cast<uint32_t>(GetParam())};
  std::deque<ScriptedPlayer> crew;
  List<int> playing{0, 1, 2, 3};
  float beltSpeed = 0;
  int projectilesCompared = 0;
};

TEST_P(SharedBattle, EndsAlikeOnEveryPeerAlthoughOneLeavesWithFullHands) {
  const double busy = TrafficOf(35);
  ExpectAlikeAtRest();
  const double rest = TrafficOf(5);
  EXPECT_LT(busy, 40'000);
  EXPECT_LT(rest, 300);
  EXPECT_GT(Shots(), 5);

  SetResting(false);
  for (ScriptedPlayer& player : crew) player.mischief = 0.2f;
  Play(15);
  LeaveWithFullHands(1 + GetParam() % 3);
  Play(25);
  ExpectAlikeAtRest();
  fmt::print("{} dispensed, {} shots, {} compared; bytes a second: {:.0f} in play, {:.0f} at rest\n",
             Raised(0, "Item_Dispensed"), Shots(), projectilesCompared, busy, rest);
}

// GEARLOCK_BATTLE_SEEDS=50 plays fifty battles.
int SeedCount() {
  const char* wish = std::getenv("GEARLOCK_BATTLE_SEEDS");
  return wish ? std::atoi(wish) : 1;
}
INSTANTIATE_TEST_SUITE_P(Seeds, SharedBattle, testing::Range(0, SeedCount()));

}  // namespace
}  // namespace gearlock

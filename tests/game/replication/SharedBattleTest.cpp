// The real gameplay scene, played by four peers: in one process on a bad line, and in four over real sockets.
#include <deque>
#include <sstream>

#include "engine/net/Discovery.h"
#include "engine/net/OnlineRooms.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/replication/Sights.h"
#include "tests/support/OwnProcess.h"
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

/// On the host, so that there are projectiles to compare. Gives the speed that the belts had.
float SetMachinesRunning(float beltSpeed) {
  const Ref<FloatVariable> speed = BeltSystemManagerSetting::Instance()->currentConvBeltSpeed;
  const float before = speed->Value();
  speed->SetValue(beltSpeed);
  for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetSpawnActive(beltSpeed != 0);
  return before;
}

void EnterPeacefulBattle() {
  TankData::GetEnemyTank()->SetTank("Empty Enemy");
  SceneManager::Load("GameplayScene");
}

bool IsLaden(int peer) { return !HeroesAndScrap()["hero " + std::to_string(peer + 1)].what.ends_with("holding 0"); }

/// The parameter seeds the line, the games and the players.
struct SharedBattle : testing::TestWithParam<int> {
  void SetUp() override {
    room.AddGames(kPeers);
    for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [&] { Seat(peer); });
    room.Join();
    for (int peer : playing) {
      room.On(peer, EnterPeacefulBattle);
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
  void SetResting(bool isResting) {
    for (ScriptedPlayer& player : crew) player.isResting = isResting;
    beltSpeed = room.On(0, [&] { return SetMachinesRunning(isResting ? 0 : beltSpeed); });
  }
  void LeaveWithFullHands(int peer) {
    ASSERT_TRUE(PlayUntil([&] { return room.On(0, [&] { return IsLaden(peer); }); }, 60));
    playing.Remove(peer);
    room.On(peer, [&] { room.Keeper(peer).CancelJoining(); });
  }

  void ExpectAlikeAtRest() {
    EXPECT_TRUE(PlayUntil([&] { return !room.On(0, Projectiles).empty(); }, 60));
    SetResting(true);
    Play(14);
    // A dance begins a moment later for those who only hear of it, and so does a stagger.
    PlayUntil([&] { return DifferencesOfHeroesAndScrap(room, playing).empty(); }, 3);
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
      EXPECT_EQ(SceneManager::FindAll<GrabableComponent>().Count(),
                scrap + crew[0].beltsToKeep.Count() + 1);  // the anvil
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
  EXPECT_TRUE(PlayUntil([&] { return Shots() > 5; }, 30));
  ExpectAlikeAtRest();
  // A shot that has fallen off the belts has become a boarder, and those never rest.
  room.On(0, [] { EnemyBehaviourManager::instance->KillAllEnemy(); });
  Play(5);
  const double rest = TrafficOf(5);
  EXPECT_LT(busy, 40'000);
  EXPECT_LT(rest, 300);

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

/// A game with its player, on the real network.
struct Device {
  explicit Device(int seed) : game(WithContent(static_cast<uint64_t>(seed) + 1)), player(game, seed) {
    NetworkServices::Current() = OnlineRooms({});
    Copy(AssetStore::Load<SceneObject>("Session/Matchmaker"));
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++raised[channel]; };
  }
  std::map<std::string, int> raised;
  TestGame game;
  ScriptedPlayer player;
};

/// What a process is to do with its `device` and the `words` that come along. Gives a number or a text.
#define ORDER(...) [](Device& device, const std::string& words) { return fmt::format("{}", [&] { __VA_ARGS__; }()); }

/// The processes run side by side, but none gets more than a few frames ahead: a busy machine only makes it last
/// longer.
struct BattleOfProcesses : testing::TestWithParam<int> {
  using Process = OwnProcess<Device>;
  static constexpr int kStride = 4;  // frames

  void SetUp() override {
    for (int peer = 0; peer < kPeers; ++peer) crew[peer] = std::make_unique<Process>(GetParam() * kPeers + peer);
    const auto isInRoom = [&](int peer) {
      return Ask(peer, ORDER(return Matchmaker::Instance->IsRoomCreated())) == "true";
    };
    const std::string code = fmt::format("{:X}", MakeNonce()[0]);
    for (int peer = 0; peer < kPeers; ++peer) {
      const Process::Order host =
          ORDER(Matchmaker::Instance->TryConnectSharedSession(false, false, words, {}); return "");
      const Process::Order join =
          ORDER(Matchmaker::Instance->TryConnectSharedSession(false, true, words, {}); return "");
      Ask(peer, peer == 0 ? host : join, code);
      ASSERT_TRUE(PlayUntil([&] { return isInRoom(peer); }, 10)) << peer;
    }
    Play(0.5f);
    for (const auto& [peer, process] : crew) {
      Ask(peer, ORDER(EnterPeacefulBattle(); return ""));
      Play(0.3f);
    }
    for (const auto& [peer, process] : crew) {
      ASSERT_TRUE(PlayUntil([&] { return Raised(peer, "Start") > 0; }, 20));
      Ask(peer, ORDER(return (device.player.beltsToKeep = BeltHome::OfAllBelts()).Count()));
    }
  }
  void TearDown() override {
    for (const auto& [peer, process] : crew) EXPECT_EQ(Complaints(peer), "") << peer;
  }

  std::string Ask(int peer, Process::Order order, const std::string& words = {}) {
    return crew[peer]->Ask(order, words);
  }
  void AskAll(Process::Order order) {
    for (const auto& [peer, process] : crew) process->Tell(order);
    for (const auto& [peer, process] : crew) process->Answer();
  }
  bool PlayUntil(const std::function<bool()>& isMet, float seconds) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); frame += kStride)
      AskAll(ORDER(for (int i = 0; i < kStride; ++i) device.player.Play(), device.game.Step(); return ""));
    return isMet();
  }
  void Play(float seconds) {
    PlayUntil([] { return false; }, seconds);
  }

  int Count(int peer, Process::Order order, const std::string& words = {}) {
    return std::stoi(Ask(peer, order, words));
  }
  int Raised(int peer, const std::string& channel) {
    return Count(peer, ORDER(return device.raised["Trigger_Gameplay_" + words]), channel);
  }
  int Shots() { return Count(0, ORDER(return device.raised["Tank Ally Shoot Event"])); }
  int ProjectileCount() { return Count(0, ORDER(return Projectiles().size())); }
  std::string Complaints(int peer) {
    return Ask(peer, [](Device& device, const std::string&) {
      std::string text;
      for (const LogEntry& entry : device.game->Log().Entries())
        if (entry.level != LogLevel::Info) text += entry.text + "\n";
      return text;
    });
  }
  std::map<std::string, Sight> HeroesAndScrapOf(int peer) {
    std::istringstream lines(Ask(peer, [](Device&, const std::string&) {
      std::string text;
      for (const auto& [name, sight] : HeroesAndScrap())
        text += fmt::format("{} {} {}:{}:{}\n", sight.place.x, sight.place.y, sight.place.z, name, sight.what);
      return text;
    }));
    std::map<std::string, Sight> seen;
    std::string name;
    for (Vector3 at; (lines >> at.x >> at.y >> at.z).ignore() && std::getline(lines, name, ':');) {
      seen[name].place = at;
      std::getline(lines, seen[name].what);
    }
    return seen;
  }
  std::string DifferencesOfHeroesAndScrap() {
    std::string found;
    for (const auto& [peer, process] : crew)
      found += DifferencesOfSights(peer, HeroesAndScrapOf(peer), HeroesAndScrapOf(0));
    return found;
  }
  std::string Machines(int peer) {
    return Ask(peer, [](Device&, const std::string&) {
      std::string text = Queues();
      for (const auto look : {Projectiles, Belts, Cards})
        for (const std::string& thing : look()) text += "\n" + thing;
      return text;
    });
  }

  std::map<int, std::unique_ptr<Process>> crew;
};

TEST_P(BattleOfProcesses, EndsAlikeInEveryProcessAlthoughOneIsKilledWithFullHands) {
  ASSERT_TRUE(PlayUntil([&] { return Shots() >= 2; }, 90));
  const int leaver = 1 + GetParam() % 3;
  ASSERT_TRUE(
      PlayUntil([&] { return Ask(0, ORDER(return IsLaden(std::stoi(words))), std::to_string(leaver)) == "true"; }, 60));
  EXPECT_EQ(Complaints(leaver), "");
  crew.erase(leaver);
  const int shotsBefore = Shots();
  const auto isMissed = [&] { return Count(0, ORDER(return SceneManager::FindAll<CharacterView>().Count())) < kPeers; };
  ASSERT_TRUE(PlayUntil(isMissed, 70)) << "a friend may be silent for a minute";
  ASSERT_TRUE(PlayUntil([&] { return Shots() >= shotsBefore + 2 && ProjectileCount() > 0; }, 90));

  AskAll(ORDER(return device.player.isResting = true));
  Ask(0, ORDER(return SetMachinesRunning(0)));
  Play(14);
  PlayUntil([&] { return DifferencesOfHeroesAndScrap().empty(); }, 1);
  EXPECT_EQ(DifferencesOfHeroesAndScrap(), "");
  const int scrap = Count(0, ORDER(return SceneManager::FindAll<ProjectileScrapController>().Count()));
  EXPECT_EQ(std::ssize(HeroesAndScrapOf(0)), kPeers - 1 + scrap);
  for (const auto& [peer, process] : crew) {
    EXPECT_EQ(Machines(peer), Machines(0)) << peer;
    EXPECT_EQ(Raised(peer, "Scrap_Reloaded"), Raised(0, "Scrap_Reloaded")) << peer;
  }
  EXPECT_EQ(Raised(0, "Scrap_Spawn"), Raised(0, "Scrap_Reloaded") + scrap);
  EXPECT_EQ(Raised(0, "Item_Dispensed"), Shots() + Raised(0, "Item_Landed") + ProjectileCount());
  fmt::print("{} dispensed, {} shots, {} compared\n", Raised(0, "Item_Dispensed"), Shots(), ProjectileCount());
}
INSTANTIATE_TEST_SUITE_P(Seeds, BattleOfProcesses, testing::Range(0, SeedCount()));

}  // namespace
}  // namespace gearlock

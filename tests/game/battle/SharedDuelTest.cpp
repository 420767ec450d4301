// A whole duel of four peers on a bad line.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <deque>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/ai/TankAIController.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/hud/TankDamageNumber.h"
#include "game/battle/view/TankView.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/GameplayManager.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/mirrors/DefaultItemMidAirNetwork.h"
#include "game/replication/mirrors/EnemySyncController.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/environment/TankEnvironmentObject.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "tests/game/enemy/Deck.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {

namespace {

// Peer 0 is the host, on which the tests change the battle; 1 to 3 are the clients.
constexpr int kPeers = 4;

/// What a peer has seen of the duel, whenever that was.
struct Witness {
  // The shots already noted. One that is seen again in a later frame is skipped, so each is
  // described once, where it was first seen.
  List<Ref<Component>> flying;
  // A multiset, because two equal shots must count as two.
  std::multiset<std::string> shots;
  std::set<std::string> numbers;
  bool hasSeenBurning = false;
  // Collects the values that the animator flag has taken. It holds both false and true once the
  // gun has been seen in both states.
  std::set<bool> isEnemyLoading;
  std::map<std::string, int> raised;

  // The host and the clients show a shot through different classes, so the caller names the one to
  // look for. Side and lane come from the position at first sight: x above 0 is the enemy's half
  // and y above 200 the top lane. A shot first noticed after it crossed the middle would be put on
  // the wrong side.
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
    if (const Ref<TankView> enemy = TankView::OfSide(false))
      isEnemyLoading.insert(enemy->TankAnimator()->GetBool("FrontCannonStandby"));
  }
};

// Runs four games over one simulated network. Work for a game goes through room.On, which runs it
// on that peer; what the peers saw is gathered in their witnesses and compared at the end.
struct SharedDuel : testing::Test {
  // Each peer gets its listener, scripted player and enemy before the room is joined, and all load
  // the scene only after that. It returns when all four have heard the start of the battle, so a
  // test may then act on any of them.
  void Begin(const std::string& enemy, const std::string& mission = {}) {
    room.AddGames(kPeers, [] { Copy(AssetStore::Load<SceneObject>("Audio/Sound")); });
    for (int peer = 0; peer < kPeers; ++peer)
      room.On(peer, [&] {
        GameEventRelayer::OnRelay() += [this, peer](const std::string& channel) { ++seen[peer].raised[channel]; };
        crew.emplace_back(room.Game(peer), peer);
        if (!mission.empty())
          VariableGetter::GetCurrentMission()->Mission =
              AssetStore::Load<MissionSingle>("Missions/Mission_" + mission)->Mission;
        TankData::GetEnemyTank()->SetTank(enemy, 1);
      });
    room.Join();
    room.On(0, [] {  // as the lobby does: the enemy fires for the whole crew
      // Adds ids 2 to 4, one for each client.
      for (int id = 2; id <= kPeers; ++id)
        VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
    });
    for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [] { SceneManager::Load("GameplayScene"); });
    ASSERT_TRUE(room.StepUntil([&] { return HaveAllHeard("Start"); }, 30));
    room.On(0, [&] { crew[0].beltsToKeep = BeltHome::OfAllBelts(); });
  }

  // Asking the map for an event that a peer has not heard yet creates an entry of 0, so the
  // witness cannot be const here.
  bool HaveAllHeard(const std::string& step) {
    return std::ranges::all_of(seen, [&](Witness& peer) { return peer.raised["Trigger_Gameplay_" + step] > 0; });
  }

  /// Until a tank is destroyed or the time is up. Gives the bytes a second for each client, both ways.
  double Play(int seconds) {
    const uint64_t bytesBefore = room.network.bytesSent;
    int frames = 0;
    for (; frames < seconds * 60 && !HaveAllHeard("GameOver_Start"); ++frames) {
      // All four players act first, then the network and the games move on by one frame.
      for (int peer = 0; peer < kPeers; ++peer) room.On(peer, [&] { crew[peer].Play(); });
      room.Step();
      room.On(0, [&] { seen[0].Look<TankProjectileMidAirView>(); });  // always: some hit after three frames
      // The clients are looked at only in each fourth frame.
      if (frames % 4 != 0) continue;
      for (int peer = 1; peer < kPeers; ++peer) room.On(peer, [&] { seen[peer].Look<DefaultItemMidAirNetwork>(); });
    }
    // Sixty frames make a second, and the traffic is shared among the three clients: 1,200,000
    // bytes in 600 frames are 40,000 a second for each.
    const double bytes = static_cast<double>(room.network.bytesSent - bytesBefore) * 60 / frames / (kPeers - 1);
    fmt::print("{} s, {} shots, {:.0f} bytes a second\n", frames / 60, seen[0].shots.size(), bytes);
    return bytes;
  }

  // Raises the shoot event on the host alone, so whatever the clients show of the shot has come
  // over the network. Direction 0 is the top lane, 1 the bottom lane.
  void Fire(const std::string& id, bool isFromEnemy, bool isTop) {
    room.On(0, [&] {
      const auto shot = Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("Game/Projectiles/" + id));
      shot->SetInitialAirShotDirection(isTop ? 0 : 1);
      (isFromEnemy ? VariableGetter::GetEventEnemyShoot() : VariableGetter::GetEventAllyShoot())->Raise(shot);
    });
  }

  // Asks only peer 1, while the whole room keeps running until the condition holds or the time is
  // up.
  bool ComesOnAClient(const std::function<bool()>& isThere, float seconds = 10) {
    return room.StepUntil([&] { return room.On(1, isThere); }, seconds);
  }

  // Declared before the room and so destroyed after it, because the listeners in the games write
  // to it.
  Witness seen[kPeers];
  TestRoom room{kBadLine};
  // A deque leaves its elements where they are when it grows at the end, so references to earlier
  // players stay valid.
  std::deque<ScriptedPlayer> crew;
};

// Plays until the enemy is destroyed and then compares the witnesses. Lasting values such as
// health, armour and discoveries must be equal, while sightings may lack a little on a client but
// must not contain anything the host has not seen.
TEST_F(SharedDuel, EveryPeerSeesTheSameShotsHealthBuffsAndWinner) {
  Begin("Rust Bucket");
  for (int peer = 0; peer < kPeers; ++peer)
    EXPECT_EQ(room.On(peer, [] { return SceneManager::FindFirst<ItemResourceConsumer>()->GetAimDirectionInt(); }), 0)
        << "the cannon aims up before anybody touches its lever";
  room.On(0, [] {
    TankData::GetTankHealth(true)->SetValue(40);  // keeps it short
    TankData::GetTankArmor(false)->SetValue(4);
    TankBuffController::TryAddBuff(AssetStore::Load<TankBuff>("Game/Buffs/Burn"), false);
  });
  for (const bool isTop : {true, false})
    Fire("IceSpike", false, isTop);  // it is weak to these, and the crew may not make any
  // The limit is for each client, on average over the whole fight, which may end well before the
  // 240 s.
  EXPECT_LT(Play(240), 40'000);
  ASSERT_TRUE(room.StepUntil([&] { return HaveAllHeard("BattleEnd_True"); }, 15));

  const auto health = [] {
    return List<int>{TankData::GetTankHealth(false)->Value(), TankData::GetTankArmor(false)->Value(),
                     TankData::GetTankHealth(true)->Value()};
  };
  const auto learnt = [] {
    const auto enemy =
        SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(TankData::GetEnemyTank()->GetTankID());
    return std::pair{enemy->discoveredProjectile, enemy->discoveredWeakness};
  };
  EXPECT_FALSE(room.On(0, learnt).first.IsEmpty());
  EXPECT_FALSE(room.On(0, learnt).second.IsEmpty());
  EXPECT_GT(seen[0].shots.size(), 10u);
  EXPECT_GT(seen[0].numbers.size(), 1u);
  for (int peer = 1; peer < kPeers; ++peer) {
    SCOPED_TRACE(peer);
    // What the host made in the last moment of the battle may never have been on a client's screen.
    EXPECT_TRUE(std::ranges::includes(seen[0].shots, seen[peer].shots));
    // Up to two shots may be missing: if the host saw 14, a client needs at least 12.
    EXPECT_GE(seen[peer].shots.size(), seen[0].shots.size() - 2);
    EXPECT_TRUE(std::ranges::includes(seen[0].numbers, seen[peer].numbers));
    EXPECT_GE(seen[peer].numbers.size(), seen[0].numbers.size() - 1);
    EXPECT_TRUE(seen[peer].hasSeenBurning);
    EXPECT_EQ(seen[peer].isEnemyLoading, (std::set{false, true})) << "its gun tells of each shot";
    EXPECT_EQ(room.On(peer, health), room.On(0, health));
    EXPECT_EQ(room.On(peer, learnt), room.On(0, learnt));
    EXPECT_EQ(seen[peer].raised["Trigger_Gameplay_EnemyTank_Destroyed"], 1);
  }
}

TEST_F(SharedDuel, AFloorFullOfBoardersStaysWithinTheBytes) {
  Begin("Thornback");
  Play(10);  // belts and lanes fill
  // Five kinds with four each make 20 boarders. A maximum health of 999 keeps the crew from
  // thinning them out while the traffic is measured.
  room.On(0, [] {
    for (const char* kind : {"Mite", "Boar", "Spider", "Slinger", "Hopper"})
      for (int i = 0; i < 4; ++i) CallBoarder(kind)->health->SetMaxHealth(999);
  });
  EXPECT_LT(Play(10), 40'000);
  // At least 20, since the enemy tank may have sent boarders of its own.
  EXPECT_GE(room.On(1, [] { return SceneManager::FindAll<EnemySyncController>().Count(); }), 20);
}

// The parameter is the number of the players' shots still in the air at the win.
struct Pay : SharedDuel, testing::WithParamInterface<int> {};

/// A relic has paid 7 coins, and so many shots are left over at the win.
TEST_P(Pay, OfABattleIsTheSameForEverybody) {
  Begin("Rust Bucket");
  room.On(0, [&] {
    // Without the AI the enemy fires nothing that could break the waiting shots and change the
    // pay.
    SceneManager::FindFirst<TankAIController>()->StopAI();
    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay"), {});
    VariableGetter::GetCurrentMoneyVariable()->SetValue(7);
  });
  // The first shot takes the top lane and any other the bottom one.
  for (int shot = 0; shot < GetParam(); ++shot) Fire("EmberShell", false, shot == 0);
  // Gives the shots time to appear on the strip, yet not to reach the enemy, where they would no
  // longer be left over.
  room.StepSeconds(1);
  room.On(0, [] { GameplayManager::Instance()->InstantWin(); });
  const auto money = [] { return VariableGetter::GetCurrentMoneyVariable()->Value(); };
  const int bonus = room.On(0, [] { return GlobalConstant::instance()->BonusMoneyPerProjectileRemaining; });
  // With a bonus of 0, two shots would pay the same as none and the comparison below would prove
  // nothing.
  ASSERT_GT(bonus, 0);
  // Each peer must reach the sum within 3 s: 7 coins for no shots, and 7 plus twice the bonus for
  // two. The message tells which peer is off and what it has.
  for (int peer = 0; peer < kPeers; ++peer)
    EXPECT_TRUE(room.StepUntil([&] { return room.On(peer, money) == 7 + GetParam() * bonus; }, 3))
        << peer << ": " << room.On(peer, money);
}
INSTANTIATE_TEST_SUITE_P(Shots, Pay, testing::Values(0, 2));

// Sets things off on the host one after another and waits for the sound, effect or vibration on a
// client. The short limits tie an effect to its cause, as with the crush 0.2 s after the clash.
TEST_F(SharedDuel, AClientSeesHearsAndFeelsWhatHappensOnTheStrip) {
  Begin("Rust Bucket");
  room.On(0, [] { SceneManager::FindFirst<TankAIController>()->StopAI(); });
  // Both helpers return a condition to be asked again in each step. It keeps only the pointer to
  // the text, which is fine for the literals used here.
  const auto sounds = [](const char* id) { return [id] { return Audio::Current().IsPlaying(id); }; };
  const auto shows = [](const char* name) { return [name] { return bool(SceneManager::FindByName(name)); }; };

  room.On(0, [] { SceneManager::FindFirst<ProjectileBlueprintController>()->ForceDispenseBlueprint(0); });
  EXPECT_TRUE(ComesOnAClient(sounds("Dispense"), 1));
  // Both shots take the top lane, so they must meet.
  Fire("EmberShell", false, true);
  Fire("ThornBall", true, true);
  EXPECT_TRUE(ComesOnAClient(sounds("Enemy Cannon"), 1));
  EXPECT_TRUE(ComesOnAClient(sounds("Shot Clash")));
  EXPECT_TRUE(ComesOnAClient(shows("VFX_Crush(Clone)"), 0.2f));
  // One shot in each lane, so the chain has two members and its line needs two points.
  Fire("IceChain", false, true);
  Fire("IceSpike", false, false);
  EXPECT_TRUE(ComesOnAClient([] {
    const Ref<SceneObject> link = SceneManager::FindByName("VFX_ChainLink(Clone)");
    return link && link->Find<LineRenderer>()->Points().Count() == 2;
  }));
  // The limit is longer here because a shot has to cross the strip first.
  EXPECT_TRUE(ComesOnAClient(sounds("Enemy Struck"), 15));
  EXPECT_TRUE(ComesOnAClient(
      [] {
        const Ref<SceneObject> debris = SceneManager::FindByName("Strip")->FindChild("Enemy")->FindChild("Debris");
        return debris->FindBelow<ParticleSystem>()->ParticleCount() > 0;
      },
      0.5f));

  room.On(0, [] { AssetStore::Load<GameEvent>("Game/Variable/Tank Battle/EnemyTankParry")->Raise(); });
  EXPECT_TRUE(
      ComesOnAClient([] { return SceneManager::FindByName("Enemy parry")->FindChild("Shield")->IsActiveSelf(); }, 1));

  // Makes sure that the motor is still, so that the rumble below can be put down to the hit.
  EXPECT_EQ(crew[1].Pad().HeavyMotor(), 0);
  // Nothing of ours is fired against it, so it gets through to the players' tank.
  Fire("ThornBall", true, false);
  EXPECT_TRUE(ComesOnAClient([&] { return crew[1].Pad().HeavyMotor() > 0.5f; }, 15));
  EXPECT_TRUE(ComesOnAClient(
      [] {
        return SceneManager::FindAll<TankEnvironmentObject>().Any(
            [](const auto& fitting) { return fitting->template Find<Animator>()->StateName() == "shaking"; });
      },
      0.5f));
}

}  // namespace

}  // namespace gearlock

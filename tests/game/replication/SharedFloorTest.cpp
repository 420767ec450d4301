/*
 * Plays a small conveyor floor and the real gameplay scene in several networked games at once and
 * checks that the peers agree. Peer 0 is the host; room.On runs a lambda inside one peer's game,
 * so whatever the lambda looks up belongs to that game. A test acts, steps the room so that
 * messages can travel, and then compares the texts that Projectiles and Belts build in each game.
 * Checks on counts and changes stand beside those comparisons, because peers that all see nothing
 * would agree too.
 */
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/ui/Canvas.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/replication/mirrors/AmmoViewNetwork.h"
#include "game/replication/mirrors/VFXSpawnerNetwork.h"
#include "game/tank/belts/BeltSystemManager.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/belts/PipeStateChanger.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/cannon/TankCannonStateChanger.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintView.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/replication/MirrorRoom.h"
#include "tests/game/replication/Sights.h"
#include "tests/support/Keys.h"
#include "tests/support/TestFloor.h"

namespace gearlock {
namespace {

/// A line from the dispenser on cell (1, 0) east into the cannon on (6, 0), and a spare belt on (3, 3).
struct SharedFloorTest : MirrorRoom {
  void SetUp() override {
    // Cells are 3 units wide and positions are their centres, so cell (c, r) lies at x = 3c + 1.5,
    // z = 3r + 1.5. The dispenser on (1, 0) is thus at 4.5, 1.5 and the spare belt on (3, 3) at
    // 10.5, 10.5.
    Open(R"(
      { "components": { "GameStageManager": {}, "ItemGridPositionManager": {} } }, { "template": "Test/Floor" },
      { "template": "Pools/GlobalPool" },
      { "template": "Belts/Dispenser", "name": "Dispenser", "position": [4.5, 0, 1.5] },
      { "template": "Belts/Belt", "name": "First", "position": [7.5, 0, 1.5] },
      { "template": "Belts/Belt", "name": "Second", "position": [10.5, 0, 1.5] },
      { "template": "Belts/StaticBelt", "name": "Fixed", "position": [13.5, 0, 1.5] },
      { "template": "Belts/FeedBelt", "name": "Feed", "position": [16.5, 0, 1.5] },
      { "template": "Cannon/Cannon", "name": "Cannon", "position": [19.5, 0, 1.5] },
      { "template": "Cannon/AimSwitch", "name": "Switch", "position": [19.5, 0, 10.5] },
      { "template": "Belts/Belt", "name": "Spare", "position": [10.5, 0, 10.5] })",
         [] {
           test_floor::AddFloor();
           SetBeltSpeed(1);
         });
  }

  // Static, because the gameplay scene test below borrows it without this fixture.
  static void SetBeltSpeed(float speed) { BeltSystemManagerSetting::Instance()->currentConvBeltSpeed->SetValue(speed); }
  // Loads the kind by its asset name and wraps it in a fresh instance for the dispenser. The tests
  // run it only in the host's game; the clients have to learn of the projectile over the network.
  static void Dispense(const std::string& projectile = "EmberShell") {
    const auto kind = AssetStore::Load<ItemResourceData>("Game/Projectiles/" + projectile);
    Named<ItemDispenserView>("Dispenser")->DispenseItem(Make<ItemResourceInstanceData>(kind));
  }
};

// The newcomer joins after everything has happened, so it has to get kinds, places, the upgrade
// and the halted belts from the present state and not from the events that led there.
TEST_F(SharedFloorTest, EveryPeerSeesTheSameProjectilesOnTheBelts) {
  for (const char* kind : {"EmberShell", "IceSpike", "Glacier"}) {
    OnHost([&] { Dispense(kind); });
    // Half a second apart, so that the three lie at different places along the line.
    room.StepSeconds(0.5f);
  }
  OnHost([] { SceneManager::FindFirst<ItemResourceView>()->Upgrade(); });
  // Halts the belts before the newcomer comes in. Projectiles are compared by place to two
  // decimals, and moving ones would differ by the time a message is under way.
  OnHost([] {
    for (const auto& belt : SceneManager::FindAll<PipeAssembler>()) belt->SetSpeedMultiplier(0);
  });
  BringIn();
  // Without this count, floors that are empty everywhere would pass as alike.
  EXPECT_EQ(room.On(0, Projectiles).size(), 3);
  ExpectSameEverywhere(Projectiles);
  ExpectSameEverywhere(Belts);
}

TEST_F(SharedFloorTest, AnItemThatIsHandedOutAgainInTheSameFrameIsSeenOnce) {
  // With the belts at rest no projectile reaches the cannon, so none goes back to the pool by
  // itself and spoils the count of ten.
  OnHost([] { SetBeltSpeed(0); });
  for (int i = 0; i < 10; ++i) room.On(0, [] { Dispense(); });  // the pool is empty now
  // Consuming and dispensing happen in one lambda with no step between them, so the clients never
  // get a frame in which the object is out of use.
  OnHost([] {
    const auto used = SceneManager::FindFirst<ItemResourceView>();
    used->Consume();
    Dispense("IceSpike");
    // Proves the premise: the pool handed out the very object that was just consumed. A failed
    // ASSERT leaves only this lambda, not the whole test.
    ASSERT_TRUE(used->IsActiveAndEnabled());
  });
  room.StepSeconds(1);
  ExpectSameEverywhere(Projectiles);
}

// Goes through two rounds: first the line is taken apart before the newcomer joins, then it is
// closed again while the newcomer watches.
TEST_F(SharedFloorTest, BeltsThatWereMovedTurnedAndWornLookAlikeEverywhere) {
  OnHost([] {
    Named<GrabableComponent>("Second")->TossToPosition(Cell(5, 3));
    Named<PipeStateChanger>("Spare")->Rotate(0);
    Named<PipeAssembler>("First")->ForceBreak();
  });
  // A belt in flight must not block the way, and the clients have to know that before it lands.
  OnClients([] { EXPECT_FALSE(Named<NavMeshObstacle>("Second")->IsEnabled()); });
  room.StepSeconds(2.5f);
  BringIn();
  EXPECT_EQ(room.On(0, [] { return Named<PipeAssembler>("Second")->ConnectionStatus(); }),
            ConnectibleConnectionStatus::open);
  ExpectSameEverywhere(Belts);

  int linesCompleted = 0;
  // The listener writes to a local of this test by reference, so it may only be raised while the
  // test body runs. It is registered after the first round, so only the closing of the line
  // counts.
  room.On(kNewcomer, [&] { ConnectibleObject::GetConnectedEvent()->RegisterOnRaise([&] { ++linesCompleted; }); });
  OnHost([] {
    Named<PipeStateChanger>("Spare")->Rotate(1);
    // Cell (3, 0) is where Second lay at the start (10.5, 1.5), so the spare belt fills the gap
    // between First and Fixed.
    Named<GrabableComponent>("Spare")->TossToPosition(Cell(3, 0));
    Named<PipeAssembler>("First")->CopyBreakStateFrom(nullptr);
  });
  room.StepSeconds(2.5f);
  ExpectSameEverywhere(Belts);
  // One closed line has to be announced once: 0 would mean that the newcomer was not told, 2 that
  // the same change was raised again.
  EXPECT_EQ(linesCompleted, 1);
}

// Snapping puts the belt in its cell without a throw, so the peers get only a short limit to show
// it there. The newcomer is left out, as it has not joined.
TEST_F(SharedFloorTest, ABeltThatIsPutDownLiesInItsPlaceForAllAtOnce) {
  room.On(0, [] { AirborneComponent::ApplySnapToPosition(Named("First"), Cell(5, 3)); });
  for (int peer = 0; peer < kNewcomer; ++peer) {
    const auto isThere = [] { return Distance(Named("First")->Position(), Cell(5, 3)) < 0.01f; };
    EXPECT_TRUE(room.StepUntil([&] { return room.On(peer, isThere); }, 0.3f)) << peer;
  }
}

// The picks are random, so each peer choosing for itself would end with different belts. The
// broken First gives the client something to mend, and the rest of the line something to throw.
TEST_F(SharedFloorTest, AClientPicksNoBeltsToMendOrThrow) {
  OnHost([] { Named<PipeAssembler>("First")->ForceBreak(); });
  room.On(1, [] {
    // Taken in the same lambda as the check, with no step between, so a difference can only come
    // from the two calls.
    const auto before = Belts();
    const auto system = Copy(AssetStore::Load<BeltSystemManager>("Belts/BeltSystem"));
    system->TemporaryFixRandomConveyor(1);
    system->TossRandomConnectedConveyor(1);
    EXPECT_EQ(Belts(), before);
  });
}

TEST_F(SharedFloorTest, AProjectileThatFallsOffIsGoneForAllInAPuff) {
  OnHost([] {
    // Turned this way, First no longer leads into Second, and the projectile drops at its end.
    Named<PipeStateChanger>("First")->Rotate(0);
    Dispense();
  });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(2, [] { return Named("VFX_ProjectileLost(Clone)"); }) != nullptr; }));
  room.StepSeconds(3);
  // Neither count can be negative, so a sum of 0 means that the mirrors of projectiles and of
  // effects are both gone.
  OnClients([] { EXPECT_EQ(CountOf<AmmoViewNetwork>() + CountOf<VFXSpawnerNetwork>(), 0); });
}

TEST_F(SharedFloorTest, TheHostAloneAimsAndANewcomerSeesWhereTo) {
  // Pairs the cannon's direction with the picture of the switch, so a peer that turns one without
  // the other is found out.
  const auto aim = [] {
    return std::pair(Named<ItemResourceConsumer>("Cannon")->GetAimDirectionInt(),
                     Named<Animator>("Switch")->StateName());
  };
  const auto before = room.On(0, aim);
  OnHost([] { Named<TankCannonStateChanger>("Switch")->SendChangeStateSignal(); });
  // A client's signal must not move anything. If it turned the client's own cannon or switch, the
  // comparison at the end would show that peer apart from the others.
  room.On(1, [] { Named<TankCannonStateChanger>("Switch")->SendChangeStateSignal(); });
  BringIn();
  // Makes sure that the host's signal did turn the cannon or the switch; otherwise all peers would
  // agree on the old aim.
  EXPECT_NE(room.On(0, aim), before);
  ExpectSameEverywhere(aim);
}

TEST_F(SharedFloorTest, BusyPlayReachesEverybodyInFewBytesAndRestCostsNextToNothing) {
  // Joins before the measuring starts, so that the bytes for bringing a newcomer up to date don't
  // count as play.
  BringIn();
  constexpr int kProjectiles = 40;  // four a second: some twenty are under way
  int framesHeard[kPeers] = {};
  size_t mostSeen[kPeers] = {};
  // Steps at 60 frames a second and looks into each game after every frame: 0.25 seconds are 15
  // frames, 9 seconds 540.
  const auto watch = [&](float seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) {
      room.Step();
      for (int peer = 0; peer < kPeers; ++peer) {
        room.On(peer, [&] {
          const bool isFiring = Named<Animator>("Cannon")->StateName(1) == "firing";
          // Counts the frames in which the cannon both plays its firing state and is heard, so a
          // peer that only sees or only hears the shots stays at 0.
          framesHeard[peer] += isFiring && Audio::Current().IsPlaying("Cannon");
          mostSeen[peer] = std::max(mostSeen[peer], Projectiles().size());
        });
      }
    }
  };
  // The first argument has to match the time that the lambda steps, or the rate per second comes
  // out wrong: 40 projectiles at 0.25 seconds each are 10 seconds, and 40 / 4 is 10.
  const double busy = Traffic(kProjectiles / 4.0f, [&] {
    for (int i = 0; i < kProjectiles; ++i) {
      room.On(0, [&] {
        Dispense();
        // Every two seconds the spare belt is thrown to and fro. For i = 0, 8, 16, 24, 32 the
        // column is 3, 5, 3, 5, 3, so it ends on its first cell.
        if (i % 8 == 0) Named<GrabableComponent>("Spare")->TossToPosition(Cell(3 + i / 8 % 2 * 2, 3));
      });
      watch(0.25f);
    }
  });
  room.On(0, [] { Named<PipeAssembler>("Spare")->ForceBreak(); });  // it blinks from now on
  // Long enough for the projectiles still under way to run out, which the empty lists below rely
  // on.
  watch(9);
  room.On(0, [] {  // the shots have left more than this floor holds, and it would bounce about for ever
    for (const auto& scrap : SceneManager::FindAll<ProjectileScrapController>()) scrap->compGrabable()->Absorbed();
  });
  // Lets the news of the absorbed scrap go out before the bytes at rest are counted.
  room.StepSeconds(1);
  const double rest = Traffic(5, [&] { room.StepSeconds(5); });

  // Shows that play was really busy; the limit on bytes would mean little on an empty floor.
  EXPECT_GT(mostSeen[0], 15);
  for (int peer = 0; peer < kPeers; ++peer) {
    EXPECT_GT(framesHeard[peer], 0);
    // A client that drops or doubles projectiles for a while would have another peak than the
    // host, even if both end up empty.
    EXPECT_EQ(mostSeen[peer], mostSeen[0]);
    EXPECT_TRUE(room.On(peer, Projectiles).empty());
  }
  ExpectSameEverywhere(Belts);
  EXPECT_LT(busy, 40'000);
  EXPECT_LT(rest, 300);
  std::printf("bytes a second for each client: %.0f in busy play, %.0f at rest\n", busy, rest);
}

/// The real scene; game n plays player n + 1.
struct GameplaySceneInSessionTest : testing::Test {
  // The player set and the listeners have to be in place before the scene loads, as its start is
  // what they wait for. The games load one after another, 20 frames apart, so the peers don't
  // arrive together.
  void SetUp() override {
    room.AddGames(4);
    room.Join();
    for (int peer = 0; peer < 4; ++peer) {
      room.On(peer, [&] {
        VariableGetter::GetActivePlayerDataSet()->Clean();
        VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(peer + 1));
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this] { ++started; });
        // Shots of all four games go into one counter. The last test relies on a shot being raised
        // in one game only; raised in each, it would count four times.
        VariableGetter::GetEventAllyShoot()->RegisterOnRaise([this](Shared<ItemResourceInstanceData>) { ++shots; });
        SceneManager::Load("GameplayScene");
      });
      room.Step(20);
    }
    ASSERT_TRUE(room.StepUntil([&] { return started == 4; }, 20));
    room.StepSeconds(2);
  }

  // Gives the keyboard to the peer's own player first, since each game is played by another player
  // number.
  void SetKey(int peer, KeyCode key, bool isDown) {
    room.On(peer, [&] {
      Input& input = Input::Current();
      input.GetPlayer(peer)->AddController(input.Keyboard());
      SetKeyDown(key, isDown);
    });
  }
  // Presses and lets go, then waits 1.5 seconds so that the action has ended and reached the
  // others before the next key.
  void Hold(int peer, KeyCode key, float seconds = 0.05f) {
    SetKey(peer, key, true);
    room.StepSeconds(seconds);
    SetKey(peer, key, false);
    room.StepSeconds(1.5f);
  }

  int started = 0, shots = 0;
  // Declared after the counters, so it is destroyed before them: the listeners in its games write
  // to them through this.
  TestRoom room{kBadLine};
};

TEST_F(GameplaySceneInSessionTest, TheStartsBannerFadesForGood) {
  // Looks eight times, 15 frames apart, so a banner that comes back within about two seconds is
  // caught as well.
  for (int look = 0; look < 8; ++look, room.Step(15))
    EXPECT_EQ(room.On(1, [] { return SceneManager::FindByName("Go")->Find<CanvasGroup>()->alpha; }), 0);
}

TEST_F(GameplaySceneInSessionTest, APauseHoldsUpNobodyAndEveryPeerSeesTheShot) {
  // The menu is left open for the rest of the test, so the shot below has to come about while the
  // host is paused.
  Hold(0, KeyCode::Escape);
  for (int peer = 0; peer < 4; ++peer)
    EXPECT_EQ(room.On(peer, [] { return SceneManager::FindByName("Menu/Resume").Get() != nullptr; }), peer == 0);

  room.On(0, [] { SceneManager::FindFirst<ProjectileBlueprintController>()->ForceDispenseBlueprint(0); });
  ASSERT_TRUE(room.StepUntil([&] { return shots > 0; }, 20));
  // Gives the shot time to reach the other peers and be drawn.
  room.StepSeconds(0.6f);
  for (int peer = 0; peer < 4; ++peer)
    EXPECT_TRUE(room.On(peer, [] { return SceneManager::FindByName("Size/Durability/Picture"); }));
}

TEST_F(GameplaySceneInSessionTest, ABeltThatAClientCarriesOffAndTurnsLiesAlikeForAll) {
  constexpr int kClient = 1;  // stands east of a belt
  const auto carried = [] { return VariableGetter::GetConveyorBeltSetOnHeld()->Items(); };
  // Takes away scrap and whatever would make more, so that the belt is the one thing the hero can
  // pick up.
  room.On(0, [] {
    for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
    for (const auto& scrap : SceneManager::FindAll<ProjectileScrapController>()) Destroy(&scrap->GetObject());
  });
  Hold(kClient, KeyCode::A, 0.2f);
  Hold(kClient, KeyCode::K, 0.6f);
  // ASSERT and not EXPECT, because the lines below take the first item and need it to exist.
  for (int peer = 0; peer < 4; ++peer) ASSERT_EQ(room.On(peer, carried).Count(), 1);
  // This is the host's own belt, kept while the client carries it, so the state read from it later
  // is what the host made of the client's keys.
  const Ref<ConnectibleObject> belt = room.On(0, carried).First()->CompConnectible();
  const ConnectibleState before = belt->connectibleState;

  for (int peer = 1; peer < 4; ++peer)
    EXPECT_FALSE(room.On(peer, carried).First()->FindBelow<Animator>()->GetBool("critMidAir")) << "no throw: " << peer;

  Hold(kClient, KeyCode::I);
  Hold(kClient, KeyCode::D, 0.3f);
  Hold(kClient, KeyCode::K);
  room.StepSeconds(1);
  // The belt has to have turned at all; otherwise the peers would agree merely because nothing
  // happened.
  EXPECT_FALSE(belt->connectibleState.IsEqual(before));
  for (int peer = 0; peer < 4; ++peer) {
    EXPECT_TRUE(room.On(peer, carried).IsEmpty());
    EXPECT_EQ(room.On(peer, Belts), room.On(0, Belts));
  }

  room.On(0, [&] { belt->Find<GrabableComponent>()->TossToPosition(Cell(1, 5)); });  // high enough to land hard
  const auto landsHard = [] { return SceneManager::FindByName("VFX_ConveyorDamageCrit(Clone)") != nullptr; };
  EXPECT_TRUE(room.StepUntil([&] { return room.On(kClient, landsHard); }, 3));
}

TEST_F(GameplaySceneInSessionTest, FourPeersShareTheRoadFromBlueprintToShotInFewBytes) {
  // A projectile a second, while every hero runs to and fro.
  constexpr int kSeconds = 14;
  const uint64_t before = room.network.bytesSent;
  for (int second = 0; second < kSeconds; ++second) {
    room.On(0, [] { SceneManager::FindFirst<ProjectileBlueprintController>()->ForceDispenseBlueprint(0); });
    for (int peer = 0; peer < 4; ++peer) {
      // In even seconds every hero holds A and lets go of D, in odd ones the other way round, so
      // none runs off far and movement is sent all the time.
      SetKey(peer, KeyCode::A, second % 2 == 0);
      SetKey(peer, KeyCode::D, second % 2 == 1);
    }
    room.StepSeconds(1);
  }
  // Bytes over 14 seconds shared among the 3 clients. At the limit of 40,000 the network would
  // have carried 1,680,000 in all.
  const double busy = static_cast<double>(room.network.bytesSent - before) / kSeconds / 3;
  EXPECT_LT(busy, 40'000);
  std::printf("bytes a second for each client, both ways: %.0f\n", busy);

  // Stopping the belts keeps further projectiles from reaching the cannon, and two seconds let the
  // peers catch up, so the counts below stand still.
  room.On(0, [] { SharedFloorTest::SetBeltSpeed(0); });
  room.StepSeconds(2);
  const auto cards = [] { return SceneManager::FindFirst<ProjectileBlueprintView>()->GetObject().ChildCount(); };
  const auto projectiles = room.On(0, Projectiles);
  EXPECT_GT(shots, 0);
  // One projectile was ordered each second, and each must be either shot or still to be seen: with
  // 5 shots, 9 have to remain. A lost projectile makes the sum too small, a shot counted twice too
  // large.
  EXPECT_EQ(shots + static_cast<int>(projectiles.size()), kSeconds);
  for (int peer = 1; peer < 4; ++peer) {
    EXPECT_EQ(room.On(peer, Projectiles), projectiles);
    EXPECT_EQ(room.On(peer, cards), room.On(0, cards));
  }
}

}  // namespace
}  // namespace gearlock

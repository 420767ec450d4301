/*
 * Runs several games side by side, joined in a room with delayed messages, and checks that they
 * agree on what the heroes do. Game 0 is the host and the others are guests; room.On runs code
 * inside one of them. A case starts with Begin, or with Meet and Load, acts by keys or calls in
 * one game, steps the room so that messages arrive, and then compares the peers. Games count from
 * 0 and players from 1, so game 1 steers hero 2.
 */
#include "engine/animation/Animator.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/aim/PointPing.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "tests/support/Keys.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

/// Every game plays as its device's first player. Game n has hero n + 1, who enters on the spawner of that number.
struct HeroSessionTest : testing::Test {
  void Meet(int games) {
    room.AddGames(games);
    room.Join();
  }
  void Load(int game) {
    room.On(game, [&] {
      const auto players = VariableGetter::GetActivePlayerDataSet();
      players->Clean();
      // The local user is player 1 on every device, so that record borrows the character of player
      // game + 1 and becomes the one active entry. Otherwise the games would not bring different
      // heroes.
      const auto own = VariableGetter::GetPlayerData(1);
      own->SetUsedCharacter(VariableGetter::GetPlayerData(game + 1)->usedCharacter());
      players->Add(own);
      // Registered before the yard loads, so that a countdown raised early is still counted. The
      // callback outlives this call, hence game is captured by value.
      VariableGetter::GetGameplayStartCountdown1()->RegisterOnRaise([this, game] { ++countdowns[game]; });
      LoadYard(R"({ "template": "Pools/GlobalPool" })");
    });
  }
  void Begin() {
    Meet(2);
    for (int game : {0, 1}) Load(game);
    ASSERT_TRUE(room.StepUntil([&] { return countdowns[0] && countdowns[1]; }, 12));
    room.StepSeconds(1.5f);
  }

  static GameplayPlayerCharacterManager& Manager() {
    return *SceneManager::FindFirst<GameplayPlayerCharacterManager>();
  }
  // Looks in the game that is current, so call it inside room.On. The same player number gives a
  // separate copy of the hero in each game.
  static CharacterView& Hero(int player) { return HeroOfPlayer(player); }
  /// Holds a key of one game's own player.
  void Hold(int game, KeyCode key, float seconds = 0.05f, float after = 1) {
    // The first pass presses the key and steps for the given seconds; the second releases it and
    // steps for the time after. The default second afterwards gives the other games time to hear
    // of it.
    for (const bool isDown : {true, false}) {
      room.On(game, [&] {
        Input& input = Input::Current();
        input.GetPlayer(0)->AddController(input.Keyboard());
        SetKeyDown(key, isDown);
      });
      room.StepSeconds(isDown ? seconds : after);
    }
  }
  void SpawnCrate(Vector2Int cell) {
    // Spawning through the host's runner makes the crate appear in both games; the half second
    // lets it get there.
    room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Crate"), Cell(cell.x, cell.y)); });
    room.StepSeconds(0.5f);
  }
  void ExpectEverywhere(int player, const std::string& state, std::optional<Vector2Int> crateCell = {}) {
    for (int game : {0, 1})
      room.On(game, [&] {
        SCOPED_TRACE(fmt::format("player {} in game {}", player, game));
        EXPECT_EQ(Hero(player).stateMachine()->ActiveStateName(), state);
        EXPECT_EQ(Hero(player).IsHoldingItem(), !crateCell);
        // Without a crateCell the crate must be in the hero's hands and share their cell; with one
        // it must lie there untouched. FindFirst picks one grabable, so this check needs a yard
        // that holds a single crate.
        const Ref<GrabableComponent> crate = SceneManager::FindFirst<GrabableComponent>();
        EXPECT_EQ(crate->isInteracted, !crateCell);
        EXPECT_EQ(CellOf(crate->Position()), crateCell.value_or(CellOf(Hero(player).Position())));
      });
  }

  // One slot per game; a case with more than three games needs a longer array.
  int countdowns[3] = {};
  TestRoom room{{.delay = 0.05}};
};

TEST_F(HeroSessionTest, EachPeerSteersItsOwnHeroAndSeesTheOthers) {
  Begin();
  Hold(1, KeyCode::D, 0.6f);
  const Vector3 place = room.On(1, [] { return Hero(2).Position(); });
  EXPECT_GT(place.x, 20);
  for (int game : {0, 1})
    room.On(game, [&] {
      EXPECT_EQ(Hero(1).GetID() + Hero(2).GetID(), "BoltWren");
      EXPECT_EQ(CellOf(Hero(1).Position()), Vector2Int(5, 5));
      // The host's copy follows by message, so it is compared within 0.2 units and not for
      // equality.
      EXPECT_LT(Distance(Hero(2).Position(), place), 0.2f);
      EXPECT_EQ(Hero(2).direction, Vector2(1, 0));
    });
}

TEST_F(HeroSessionTest, AGuestWhoIsAskedStandsStillEverywhereWhileTheHostPlaysOn) {
  Begin();
  SpawnCrate({5, 7});
  room.On(1, [] {
    AssetStore::Current().AddTemplate("Question", R"({ "components": { "ScreenFocus": { "_isModal": true } } })");
    Copy(AssetStore::Load<SceneObject>("Question"));
  });
  // The crate lies right in front of hero 2, so K would pick it up if the modal question did not
  // keep the guest's keys from the hero.
  Hold(1, KeyCode::K);
  for (int game : {0, 1}) Hold(game, KeyCode::D, 0.6f);
  for (int game : {0, 1})
    room.On(game, [&] {
      EXPECT_GT(Hero(1).Position().x, 20);
      EXPECT_EQ(CellOf(Hero(2).Position()), Vector2Int(5, 8));
      EXPECT_FALSE(Hero(2).IsHoldingItem());
    });
}

TEST_F(HeroSessionTest, WhoPausesStandsStillForEverybodyAndSeesTheOthersRun) {
  Begin();
  const auto expectOf = [&](int player, const char* state) {
    for (int game : {0, 1})
      EXPECT_EQ(room.On(game, [&] { return Hero(player).animator()->StateName(); }), state) << player << ", " << game;
  };
  // A press of no length attaches both keyboards. The two D keys can then go down at the same
  // moment, which Hold cannot do because it steps the room itself.
  for (int game : {0, 1}) Hold(game, KeyCode::D, 0, 0);
  for (int game : {0, 1}) room.On(game, [] { SetKeyDown(KeyCode::D, true); });
  room.StepSeconds(0.3f);
  // D stays down in game 0, so hero 1 stops because of the pause and not for want of input.
  room.On(0, [] { PauseExtension::GetPauseVariable()->SetValue(true); });
  room.StepSeconds(0.4f);
  expectOf(1, "idle");
  expectOf(2, "run");
}

TEST_F(HeroSessionTest, APauseDuringAnAimLeavesTheHeroWhereTheyAim) {
  Begin();
  SpawnCrate({5, 7});
  for (const KeyCode key : {KeyCode::K, KeyCode::L}) Hold(1, key);
  for (const bool isPaused : {true, false}) {
    room.On(1, [&] { PauseExtension::GetPauseVariable()->SetValue(isPaused); });
    room.StepSeconds(0.3f);
  }
  // During an aim D moves the target and not the hero, and this must still hold after the pause:
  // hero 2 stays in (5, 8).
  Hold(1, KeyCode::D, 0.4f);
  for (int game : {0, 1}) EXPECT_EQ(room.On(game, [] { return CellOf(Hero(2).Position()); }), Vector2Int(5, 8));
  ExpectEverywhere(2, "Throwing");
}

TEST_F(HeroSessionTest, HostAndClientGrabDropAndThrowAlikeOnEveryPeer) {
  Begin();
  for (const int game : {0, 1}) {
    // The heroes stand in rows 5 and 8 facing the row below, so the crate goes to row 4 or 7.
    const int player = game + 1, row = game == 0 ? 5 : 8;
    SpawnCrate({5, row - 1});
    int grabs = 0;
    // Counted on the host, where a guest's grab arrives as a message; for either player one press
    // must raise the event once.
    room.On(0, [&] { SceneManager::FindFirst<GrabableComponent>()->onGrabbed += [&] { ++grabs; }; });
    Hold(game, KeyCode::K);
    EXPECT_EQ(grabs, 1);
    ExpectEverywhere(player, "IdleCarrying");
    Hold(game, KeyCode::K);
    ExpectEverywhere(player, "Idle", Vector2Int(5, row - 1));
    Hold(game, KeyCode::K);
    Hold(game, KeyCode::L);
    EXPECT_EQ(room.On(1 - game, [&] { return Hero(player).animator()->StateName(); }), "aim");
    Hold(game, KeyCode::A);
    Hold(game, KeyCode::J, 0.05f, 2);
    ExpectEverywhere(player, "Idle", Vector2Int(4, row));
    // Removed so that FindFirst finds the next round's crate and not this one.
    room.On(0, [] { Destroy(SceneManager::FindFirst<GrabableComponent>()->GetTransform()); });
  }
}

TEST_F(HeroSessionTest, EmptyHandsCatchWhatAFriendThrowsAndThrowItOn) {
  Begin();
  // Rows 5 and 8 are three cells apart, so a throw of this length reaches from one hero to the
  // other.
  for (int game : {0, 1}) room.On(game, [] { CharacterParameterData::instance()->defaultThrowDistance = 3; });
  SpawnCrate({5, 4});
  Hold(0, KeyCode::K);
  for (const int game : {0, 1, 0}) {  // there, back, and there again
    Hold(game, KeyCode::L);
    Hold(game, game == 0 ? KeyCode::W : KeyCode::S, 0.8f);
    Hold(game, KeyCode::J, 0.05f, 2);
    // The catcher is the other player: 2 for a throw from game 0, 1 for a throw from game 1.
    ExpectEverywhere(2 - game, "IdleCarrying");
  }
}

TEST_F(HeroSessionTest, WhatOneHasInHandNobodyElseTakes) {
  Begin();
  SpawnCrate({5, 4});
  Hold(0, KeyCode::K);
  room.On(1, [] {
    Hero(2).Warp(Hero(1).Position());
    // The host has to know that hero 2 stands beside the crate, or mere distance could explain the
    // refusal that follows.
    Hero(2).characterPosSynch->SendPose();
  });
  room.StepSeconds(0.5f);
  room.On(1, [] {
    Hero(2).characterPosSynch->RPCGrabNearestItem(Role::LocalPlayer().id, SceneManager::FindFirst<GrabableComponent>());
  });
  room.StepSeconds(0.5f);
  for (int game : {0, 1})
    for (int player : {1, 2}) EXPECT_EQ(room.On(game, [&] { return Hero(player).IsHoldingItem(); }), player == 1);
}

TEST_F(HeroSessionTest, AClientsBlowThrowsTheHostsAimSwitchOnce) {
  Begin();
  int changes = 0;
  room.On(0, [&] {
    Copy(AssetStore::Load<SceneObject>("Cannon/AimSwitch"), {.position = Cell(5, 7)});
    ItemResourceConsumer::TankAimUpVariable()->SetOnValueChange([&] { ++changes; });
  });
  Hold(1, KeyCode::J);
  EXPECT_EQ(changes, 1);
}

TEST_F(HeroSessionTest, AHitOnTheHostStaggersTheClientAndEmptiesItsHands) {
  Begin();
  SpawnCrate({5, 7});
  Hold(1, KeyCode::K);
  room.On(0, [] { Hero(2).TryGetDamaged(1); });
  room.StepSeconds(0.3f);
  for (int game : {0, 1}) EXPECT_TRUE(room.On(game, [] { return Hero(2).IsInState("Staggered"); }));
  room.StepSeconds(3);
  // Where the crate falls is not fixed beforehand, so the host's answer is taken as the expected
  // cell and the guest has to agree with it.
  ExpectEverywhere(2, "Idle",
                   room.On(0, [] { return CellOf(SceneManager::FindFirst<GrabableComponent>()->Position()); }));
}

TEST_F(HeroSessionTest, AGuestWhoseHandsTheHostEmptiesAimsNoLonger) {
  Begin();
  SpawnCrate({5, 7});
  Hold(1, KeyCode::K);
  // There is no wait after L, so the host empties the hands while word of the aim may still be on
  // its way.
  Hold(1, KeyCode::L, 0.05f, 0);
  room.On(0, [] { Hero(2).Hands().LoseHeldItem(); });  // as on the way into another room
  room.StepSeconds(3);
  ExpectEverywhere(2, "Idle",
                   room.On(0, [] { return CellOf(SceneManager::FindFirst<GrabableComponent>()->Position()); }));
}

TEST_F(HeroSessionTest, WhoseDeviceFallsSilentKeepsNothingThatTheOthersMayNeed) {
  Begin();
  SpawnCrate({5, 7});
  Hold(1, KeyCode::K);
  room.SetLine(1, false);
  room.StepSeconds(2);
  EXPECT_TRUE(room.On(0, [] { return Hero(2).IsHoldingItem(); })) << "a bad line has gaps";
  // Two seconds of silence are forgiven, six in all are not. Once the line is back, the guest has
  // to accept that the crate is no longer in its hands.
  room.StepSeconds(4);
  EXPECT_FALSE(room.On(0, [] { return Hero(2).IsHoldingItem(); }));
  room.SetLine(1, true);
  room.StepSeconds(3);
  ExpectEverywhere(2, "Idle",
                   room.On(0, [] { return CellOf(SceneManager::FindFirst<GrabableComponent>()->Position()); }));
}

TEST_F(HeroSessionTest, OneHeroGoesDownAndGetsUpAloneOnEveryPeer) {
  Begin();
  const auto expectHealth = [&](const char* state, int health) {
    for (int game : {0, 1})
      room.On(game, [&] {
        SCOPED_TRACE(fmt::format("game {}", game));
        EXPECT_EQ(Hero(2).stateMachine()->ActiveStateName(), state);
        EXPECT_EQ(Hero(2).Health().currentHealth(), health);
        EXPECT_EQ(Hero(1).Health().currentHealth(), Hero(1).Health().maxHealth());
      });
  };
  // The host's copy is slower to fall than the owner's word.
  room.On(0, [] { CharacterParameterData::instance()->staggerDuration += 0.2f; });
  room.On(1, [] { CharacterParameterData::instance()->reviveTimer = 3; });
  // Both copies are staggered first, since a hit on a standing hero costs no health.
  for (int game : {0, 1}) room.On(game, [] { Hero(2).ExternalStagger(); });
  room.On(0, [] { Hero(2).TryGetDamaged(100); });
  room.StepSeconds(2);
  expectHealth("Down", 0);
  ASSERT_TRUE(room.StepUntil([&] { return room.On(0, [] { return Hero(2).IsInState("Reviving"); }); }));
  room.StepSeconds(0.3f);
  room.On(0, [] { Hero(2).SetStateFromRPC("Action", "Idle"); });  // and slower to get up
  room.StepSeconds(2);
  expectHealth("Idle", 1);
  // This message carries full health while the hero has 1. Taken at its word it would heal them,
  // so a higher value must be disregarded.
  room.On(1, [] { Hero(2).characterPosSynch->RPCSendWound(Hero(2).Health().maxHealth()); });
  room.StepSeconds(0.3f);
  expectHealth("Idle", 1);  // a wound heals nobody
  // Success also requires that the host's copy is not left invulnerable after the revival.
  EXPECT_EQ(room.On(0, [] { return Hero(2).TryGetDamaged(1); }), DamageHitInfo::success);
}

TEST_F(HeroSessionTest, AfterASlamDunkTheHeroStandsInOnePlaceOnEveryPeer) {
  Begin();
  for (int game : {0, 1})
    room.On(game, [&] {
      BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true);
      AssetStore::Current().AddTemplate("Hole",
                                        R"({ "name": "Hole", "components": { "StageInvalidLandingPos": {} } })");
      Copy(AssetStore::Load<SceneObject>("Hole"), {.position = Cell(4, 8)});
    });
  SpawnCrate({5, 7});
  Hold(1, KeyCode::K);
  Hold(1, KeyCode::L);
  // A turns the throw from (5, 8) towards the hole in (4, 8). Both copies of the hero must
  // afterwards stand within 0.2 units of each other.
  Hold(1, KeyCode::A);
  Hold(1, KeyCode::J, 0.05f, 3);
  ExpectEverywhere(2, "Idle", Vector2Int(4, 8));
  const auto place = [] { return Hero(2).Position(); };
  EXPECT_LT(Distance(room.On(0, place), room.On(1, place)), 0.2f);
}

TEST_F(HeroSessionTest, AGuestsPingShowsOnEveryPeer) {
  Begin();
  // These keys leave the ping one cell to the right of the hero's own (5, 8). The L that follows,
  // with empty hands, must leave them in Idle.
  for (const KeyCode key : {KeyCode::H, KeyCode::D, KeyCode::H}) Hold(1, key);
  for (int game : {0, 1}) EXPECT_EQ(room.On(game, [] { return Hero(2).CurrentActivePing()->Position(); }), Cell(6, 8));
  Hold(1, KeyCode::L);
  for (int game : {0, 1}) EXPECT_TRUE(room.On(game, [] { return Hero(2).IsInState("Idle"); }));
}

TEST_F(HeroSessionTest, ARepairHoldsWhileTheButtonDoes) {
  Begin();
  const auto leak = room.On(1, [] {
    AssetStore::Current().AddTemplate("Leak", R"({ "name": "Leak", "components": {
      "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
    return Copy(AssetStore::Load<ChannelableComponent>("Leak"), {.position = Cell(5, 8) + Vector3(0, 0.5f, -2)});
  });
  int steps = 0;
  // The callback does not call done, so the repair cannot complete and has to end through the
  // release of the key.
  leak->onChanelling = [&](Callback<void()>) { ++steps; };
  for (const bool isHeld : {true, false}) {
    room.On(1, [&] { SetKeyDown(KeyCode::K, isHeld); });
    room.StepSeconds(isHeld ? 2 : 0.3f);  // nobody cheers over what isn't mended
    // Two seconds at 60 steps a second make 120; the margin of 5 covers the frames until a press
    // or release takes effect. The exchange zeroes the count for the next round.
    EXPECT_NEAR(std::exchange(steps, 0), isHeld ? 120 : 0, 5);
    EXPECT_EQ(room.On(1, [&] { return leak->isInteracted; }), isHeld);
    for (int game : {0, 1}) EXPECT_EQ(room.On(game, [] { return Hero(2).IsInState("Channeling"); }), isHeld);
  }
}

TEST_F(HeroSessionTest, AClientCannotHaveWhatItHoldsAbsorbedWhereNothingTakesIt) {
  Begin();
  SpawnCrate({5, 7});
  Hold(1, KeyCode::K);
  room.On(1, [] { SceneManager::FindFirst<GrabableComponent>()->Absorbed(); });
  room.StepSeconds(1);
  ExpectEverywhere(2, "IdleCarrying");
}

TEST_F(HeroSessionTest, AClientDoesNotWaitForEverForASilentHost) {
  Begin();
  SpawnCrate({5, 7});
  room.Kill(0);
  // Nobody answers this grab. A second after the key hero 2 is still in PickingUp, and four
  // seconds later they must have given up.
  Hold(1, KeyCode::K);
  EXPECT_TRUE(room.On(1, [] { return Hero(2).IsInState("PickingUp"); }));
  room.StepSeconds(4);
  EXPECT_TRUE(room.On(1, [] { return Hero(2).IsInState("Idle"); }));
}

TEST_F(HeroSessionTest, AHostAloneNeedsNoHandshake) {
  Meet(1);
  Load(0);
  EXPECT_TRUE(room.StepUntil([&] { return countdowns[0] == 1; }, 5));
}

TEST_F(HeroSessionTest, APeerThatNeverLoadsOrARecordInAnothersNameStopsNobody) {
  Meet(3);
  for (int game : {0, 1}) Load(game);
  room.StepSeconds(1);
  // Game 2 has joined but not loaded, and this record must not pass for its arrival: 20 seconds
  // later ServerSpawned is still false.
  room.On(0, [] { Manager().NetworkSpawn("3#3##Pip#0|1#1#1#1|3", 2); });
  room.StepSeconds(20);
  EXPECT_FALSE(room.On(0, [] { return Manager().ServerSpawned; }));
  // About 21 seconds have gone by, and the start may take 32 more without the third peer. The two
  // controllers afterwards show that the record added none.
  EXPECT_TRUE(room.StepUntil([&] { return countdowns[0] && countdowns[1]; }, 32));
  EXPECT_EQ(room.On(0, [] { return Manager().controllers.Count(); }), 2);

  Load(2);
  room.StepSeconds(32);
  // A peer that loads after the start must not set off the host's countdown a second time.
  EXPECT_EQ(countdowns[0], 1);
  EXPECT_EQ(room.On(0, [] { return SceneManager::FindAll<CharacterView>().Count(); }), 3) << "the latecomer is hidden";
}

}  // namespace
}  // namespace gearlock

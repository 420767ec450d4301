/*
 * Plays whole sessions of two to four games over a bad line and checks that their heroes, scrap
 * and machines end up alike everywhere. Most tests begin with `Begin`, act through keys or direct
 * calls inside `room.On`, step the room so that messages can arrive, and then ask `Differences`
 * for an empty text. Game 0 is the host. Game indexes start at 0 and player ids at 1, so the hero
 * of game 1 belongs to player 2, which is why calls about it carry a 2. The later tests send calls
 * that a peer is not entitled to or that hold absurd values, and check that the host's state
 * stands.
 */
#include <random>
#include <set>

#include "engine/audio/Audio.h"
#include "engine/physics/Collider.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/hud/UICharHealthController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/aim/PointPing.h"
#include "game/data/definitions/DifficultySettingData.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/presentation/sound/AudioData.h"
#include "game/replication/AuthorityHandler.h"
#include "game/replication/CharObjNet.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/session/Patience.h"
#include "game/session/Role.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/tank/portals/Portal.h"
#include "tests/game/replication/Crew.h"

namespace gearlock {
namespace {

// Copied wherever a test has to strike games off, as later rounds count on all four.
const List<int> kAll{0, 1, 2, 3};

TEST_F(CrewTest, FourPlayersNumberedOneGetTheirOwnHeroesPlacesAndHealth) {
  Begin();
  EXPECT_EQ(Differences(), "");
  room.On(2, [&] {
    // Sets drop duplicates, so four entries mean that no two heroes share a cell or a health
    // object.
    std::set<std::pair<int, int>> cells;
    std::set<const void*> healths;
    for (int hero : kAll) {
      EXPECT_EQ(Hero(hero).GetID(), kHeroes[hero]);
      EXPECT_EQ(Hero(hero).IsInputEnabled(), hero == 2);
      cells.emplace(CellOf(Hero(hero).Position()).x, CellOf(Hero(hero).Position()).y);
      healths.insert(Hero(hero).healthVar.Get());
    }
    EXPECT_EQ(cells.size(), 4);
    EXPECT_EQ(healths.size(), 4);
  });
  // Left alone this long, a hero begins to dance. Peers may start it at slightly different times,
  // which `Differences` allows for by stepping up to 0.3 s.
  room.StepSeconds(7);
  EXPECT_EQ(room.On(1, [] { return Hero(3).animator()->StateName(); }), "dance");
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, AClientsHeroAndItsLoadAnswerAtOnceAndTheOthersFollow) {
  Begin();
  FillHands({1});
  const Vector3 start = PlaceOf(1, 1);
  SetKey({1}, KeyCode::A, true);
  // Three frames are 50 ms: enough for the owner to see its hero move, too short for the other
  // games to have heard of it.
  room.Step(3);
  EXPECT_LT(PlaceOf(1, 1).x, start.x);
  EXPECT_EQ(PlaceOf(1, 0), PlaceOf(1, 2));
  EXPECT_LT(Distance(PlaceOf(1, 0), start), 0.01f);
  // The item has to stay in the slot in each frame on each peer, not just once the hero stands. A
  // failing ASSERT leaves only the lambda, so the loops go on and the game is named in the
  // message.
  for (int frame = 0; frame < 40; ++frame) {
    room.Step();
    for (int game : kAll)
      room.On(game, [&] {
        const ItemGrabber& hands = *Hero(1).itemGrabber();
        ASSERT_LT(Distance(hands.HeldItem()->Position(), hands.itemCarrySlot->Position()), 0.01f) << game;
      });
  }
  for (int game : kAll) {
    EXPECT_EQ(room.On(game, [] { return Hero(1).animator()->StateName(); }), "run");
    // Copies trail the owner while it runs, here by less than one cell, which is 3 units wide.
    // They have to agree only after the stop.
    EXPECT_LT(Distance(PlaceOf(1, game), PlaceOf(1, 1)), 3);
  }
  SetKey({1}, KeyCode::A, false);
  room.StepSeconds(1);
  EXPECT_EQ(Differences(), "");

  room.On(1, [] {
    const Vector3 cursor = Hero(1).itemGrabber()->Cursor()->GetObject().FindChild("Cell")->Position();
    EXPECT_EQ(CellOf(cursor), CellOf(Hero(1).Position() + Vector3(-2, 0, 0)));
  });
  // The cursor that marks the target cell is a help for the owner and must not show on other
  // screens.
  for (int game : kAll)
    EXPECT_EQ(
        room.On(game, [] { return Hero(1).itemGrabber()->Cursor()->GetObject().FindChild("Cell")->IsActiveSelf(); }),
        game == 1);
  // With no wait after the key, the owner is already dropping while the host still sees it carry.
  // This is the proof that the owner does not wait for an answer.
  Press({1}, KeyCode::K, 0);
  EXPECT_EQ(StateOf(1, 1), "Dropping");
  EXPECT_EQ(StateOf(1, 0), "IdleCarrying");
}

TEST_F(CrewTest, EverybodyCarriesDropsAndThrowsScrapIntoTheRecycler) {
  Begin();
  // `FillHands` lays each piece in the cell below the hero, so the heroes must face down before it
  // presses the key.
  for (int game : kAll) Place(game, At(kHomes[game]), {0, -1});
  FillHands(kAll);
  for (int game : kAll) EXPECT_TRUE(Holds(game));
  EXPECT_EQ(Differences(), "");

  Press(kAll, KeyCode::K, 1.5f);
  for (int game : kAll) EXPECT_FALSE(Holds(game));
  EXPECT_EQ(ScrapCount(), 4);
  EXPECT_EQ(Differences(), "");

  Press(kAll, KeyCode::K);
  using enum KeyCode;
  // Aim steps from each home to the recycler on (7, 5). Hero 1 stands on (5, 8): two steps right
  // and three down give (7, 5). Changing `kHomes` means changing these too.
  const List<KeyCode> ways[] = {{D, D}, {D, D, S, S, S}, {S, S, S}, {W, W, W}};
  for (int game : kAll) {
    Throw(game, ways[game]);
    // Each throw removes one of the four pieces: 3 are left after game 0, none after game 3.
    EXPECT_EQ(ScrapCount(), 3 - game);
    EXPECT_EQ(Differences(), "");
  }
  for (int game : kAll) EXPECT_EQ(room.On(game, Recycled), 4);
}

// A sound entry that plays nothing and counts how often it is applied, so that a test can tell one
// noise from a repeated one.
class CountedSound : public AudioData {
  ENGINE_CLASS(CountedSound, AudioData)

 public:
  static inline GameLocal<int> times;

 private:
  void Apply(const std::string&) const override { ++*times; }
};
DESCRIBE(CountedSound) {}

TEST_F(CrewTest, EverybodyHearsWhoTakesAimAndThrows) {
  Begin(3);
  // Only the host gets the counting entry. It listens to the throw trigger and to the wounds of
  // Moss, the hero of game 1, which are the two things that game 1 repeats below.
  room.On(0, [] {
    AssetStore::Current().AddData("Audio/Data", R"({ "Counted": {
      "class": "CountedSound", "_audioID": ["Throw"],
      "TriggerList": ["Trigger_Gameplay_ThrowObject", "Trigger_Gameplay_Damaged_Moss"] } })");
  });
  for (int game : playing) room.On(game, [] { Copy(AssetStore::Load<SceneObject>("Audio/Sound")); });
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/SpawningRelay")); });
  // Holds the key for a second and gathers the games in which the sound played in at least one
  // frame. Looking once at the end would miss a peer on which it is already over.
  const auto hearing = [&](int thrower, KeyCode key, const char* sound) {
    std::set<int> heard;
    SetKey({thrower}, key, true);
    for (int frame = 0; frame < 60; ++frame) {
      room.Step();
      for (int game : playing)
        if (room.On(game, [&] { return Audio::Current().IsPlaying(sound); })) heard.insert(game);
    }
    SetKey({thrower}, key, false);
    return heard;
  };
  for (const int thrower : {0, 1}) {
    FillHands({thrower});
    EXPECT_EQ(hearing(thrower, KeyCode::L, "Wind Up"), (std::set{0, 1, 2})) << thrower;
    EXPECT_EQ(hearing(thrower, KeyCode::J, "Throw"), (std::set{0, 1, 2})) << thrower;
  }

  const int heard = room.On(0, [] { return *CountedSound::times; });
  // One throw by the host and one by a client, each counted once.
  EXPECT_EQ(heard, 2);
  // Over two seconds, game 1 sends a throw trigger and a wound in each frame, 240 in all. The host
  // may turn fewer than 60 of them into noise.
  for (int frame = 0; frame < 120; ++frame, room.Step())
    room.On(1, [] {
      VariableGetter::GetPlayerThrowTrigger()->Raise();
      Synch(1).RPCSendWound(0);
      Synch(1).RPC_CharacterFSM_SetState(2, "Action", "Reviving");
    });
  EXPECT_LT(room.On(0, [] { return *CountedSound::times; }), heard + 60) << "nobody makes a noise without end";
}

TEST_F(CrewTest, AClientFeedsTheRecyclerByHandAndIsToldThatItsHandsAreEmpty) {
  Begin(2);
  // The recycler stands on (7, 5), directly to the right. The hero faces down first to pick its
  // piece up from (6, 4), and turns to the machine afterwards.
  Place(1, At({6, 5}), {0, -1});
  FillHands({1});
  // Starts as true and is changed by the trigger alone, so false at the end proves that the client
  // was told.
  bool isHolding = true;
  room.On(1, [&] {
    GameplayExtension::GetPlayerHoldItemTrigger(1)->RegisterOnRaise([&](bool holds) { isHolding = holds; });
    Hero(1).SetDirection(1, 0);
  });
  Press({1}, KeyCode::K);
  EXPECT_EQ(room.On(1, Recycled), 1);
  EXPECT_FALSE(isHolding);
  EXPECT_EQ(StateOf(1, 0), "Idle");
}

TEST_F(CrewTest, AClientsPunchMakesOnePieceOfScrap) {
  Begin();
  // The scrap spawner is on (10, 10), so the hero stands right below it and faces up to hit it.
  Place(3, At({10, 9}), {0, 1});
  Press({3}, KeyCode::J, 0);
  EXPECT_EQ(StateOf(3, 3), "Attacking");
  // All are watched at once: the blow is over on one peer before a late packet starts it on another.
  List<int> yetToSee(std::begin(kAll), std::end(kAll));
  const auto seesIt = [&](int game) {
    return room.On(game, [] { return Hero(3).animator()->StateName(); }) == "attack";
  };
  // Each pass strikes off the games that show the attack at this moment; the comma then asks
  // whether any remain. A game counts once it has shown the attack in a single frame.
  EXPECT_TRUE(room.StepUntil([&] { return yetToSee.RemoveWhere(seesIt), yetToSee.IsEmpty(); }, 0.5f));
  room.StepSeconds(3);
  EXPECT_EQ(ScrapCount(), 1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, OfThoseWhoGrabOnePieceTogetherOneGetsIt) {
  Begin();
  // The heroes stand on the four neighbours of the cell, and each faces against its own offset:
  // the one on (2, 3) looks down, the one on (3, 2) to the left.
  const Vector2Int cell{2, 2}, sides[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
  for (int game : kAll) Place(game, At(cell + sides[game]), Vector2(-sides[game].x, -sides[game].y));
  AddScrap(cell);
  for (const List<int>& rivals : {List<int>{1, 2}, {1, 2, 3}, {0, 3}, kAll}) {
    Press(rivals, KeyCode::K, 1.2f);
    // Starts from all four games and not just the rivals, and asks the host, so a piece that went
    // to a bystander would be found as well.
    List<int> holders = kAll;
    holders.RemoveWhere([&](int game) { return !Holds(game); });
    ASSERT_EQ(holders.Count(), 1);
    for (int game : rivals) EXPECT_EQ(StateOf(game, game), game == holders[0] ? "IdleCarrying" : "Idle");
    EXPECT_EQ(Differences(), "");
    // The winner puts the piece back in front of itself, where the next group competes for it.
    Press(holders, KeyCode::K, 1.2f);
  }
  EXPECT_EQ(ScrapCount(), 1);
}

TEST_F(CrewTest, TurningAndGrabbingInOneMomentTakesWhatTheOwnerFaces) {
  Begin(2);
  for (int delay : {0, 1}) {  // on a tick and between two
    // The hero looks left while the scrap lies to its right: (2, 2) and (3, 2) in the first round,
    // (2, 6) and (3, 6) in the second. The grab succeeds only if the host applies the turn that
    // came with it.
    Place(1, At({2, 2 + 4 * delay}), {-1, 0});
    AddScrap({3, 2 + 4 * delay});
    room.Step(delay);
    SetKey({1}, KeyCode::D, true);
    Press({1}, KeyCode::K, 0);
    SetKey({1}, KeyCode::D, false);
    room.StepSeconds(1);
    EXPECT_TRUE(Holds(1)) << delay;
    // Puts the piece down again, so that the next round starts with empty hands.
    Press({1}, KeyCode::K, 1 + 1.01f / 60);
  }
}

TEST_F(CrewTest, WhoLeavesLeavesHisScrapBehindAndTheOthersGoOn) {
  Begin();
  for (int game : kAll) Place(game, At(kHomes[game]), {0, -1});
  FillHands({1, 2, 3});
  Throw(2, {KeyCode::S, KeyCode::S, KeyCode::S}, 0);
  const auto isThrown = [] {
    return SceneManager::FindAll<AirborneComponent>().Any([](const auto& flight) { return flight->IsEnabled(); });
  };
  // The thrower must leave while its piece is in flight on the host. Leaving earlier would test a
  // held piece, which game 1 covers by leaving with its hands full.
  ASSERT_TRUE(room.StepUntil([&] { return room.On(0, isThrown); }, 1));
  Leave(2);
  Leave(1);
  room.StepSeconds(3);
  EXPECT_EQ(Differences(), "");
  for (int game : playing)
    room.On(game, [] {
      EXPECT_EQ(GameplayPlayerCharacterManager::InScene()->controllers.Count(), 2);
      EXPECT_EQ(SceneManager::FindAll<CharacterView>(true).Count(), 2);
      EXPECT_EQ(SceneManager::FindAll<UICharHealthController>(true).Count(), 2);
      // Of three pieces, the thrown one still reaches the recycler, the one that game 1 held stays
      // in the yard, and the third is in the hands of hero 3.
      EXPECT_EQ(Scrap().Count(), 2);
      EXPECT_EQ(Recycled(), 1);
    });

  Throw(3, {KeyCode::W, KeyCode::W, KeyCode::W});
  ASSERT_EQ(ScrapCount(), 1);
  // After the throw, the piece that game 1 left is the only one, so index 0 is certain. The hero
  // is put two units to its right and faces it.
  Place(3, room.On(0, [] { return Scrap()[0]->Position(); }) + Vector3(2, 0, 0), {-1, 0});
  Press({3}, KeyCode::K);
  EXPECT_TRUE(Holds(3));
  EXPECT_EQ(Differences(), "");
}

/// A line that was down tells of both at once.
TEST_F(CrewTest, WhatOneLosesAndAnotherTakesInOneMomentIsInTheOthersHands) {
  Begin(3);
  FillHands({1});
  for (const auto& [loser, taker] : {std::pair{1, 2}, {2, 1}}) {
    // Release and grab happen in one call on the host, with no step between them. Clients
    // therefore learn of both changes together and must not lose the piece when they handle them
    // in either order.
    room.On(0, [&] { Hero(taker).itemGrabber()->GrabItem(Hero(loser).itemGrabber()->ReleaseItem()); });
    room.StepSeconds(1);
    EXPECT_TRUE(Holds(taker));
    // Compares at once and does not go through `Differences`, which would step on for up to 0.3 s
    // and could hide a late correction.
    EXPECT_EQ(DifferencesOfHeroesAndScrap(room, playing), "");
  }
}

TEST_F(CrewTest, WhoStandsStillWhileAFriendLosesAPieceAndTakesAnotherSeesTheFirstOneLie) {
  Begin(3);
  FillHands({1});
  AddScrap(kHomes[1] + Vector2Int(1, 0));
  // Game 2 stands still during the loss and the next grab, so that it meets both changes at once
  // when it is revived. The second piece lies on (6, 8), to the right of hero 1's home.
  room.Kill(2);
  room.On(0, [] { Hero(1).Hands().LoseHeldItem(); });
  room.StepSeconds(1);
  room.On(1, [] { Hero(1).SetDirection(1, 0); });
  Press({1}, KeyCode::K);
  ASSERT_TRUE(Holds(1));
  room.Revive(2);
  room.StepSeconds(1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, WhoFightsOnThroughAGapInTheLineIsSeenWithTheirWoundsAndTheirNextDeeds) {
  Begin(2);
  room.SetLine(1, false);
  // Each blow takes 0.05 + 0.25 s, so about nine seconds of deeds pile up while the line is down.
  for (int blow = 0; blow < 30; ++blow) Press({1}, KeyCode::J, 0.25f);
  room.On(1, [] {
    Hero(1).Health().ExternalStagger();
    Hero(1).TryGetDamaged(1);
    EXPECT_LT(Hero(1).Health().currentHealth(), Hero(1).Health().maxHealth());
  });
  room.StepSeconds(1);
  room.SetLine(1, true);
  room.StepSeconds(0.8f);
  Press({1}, KeyCode::J, 0);
  // The new blow must show on the host within 0.3 s. It would come too late if the thirty old ones
  // were played out first.
  EXPECT_TRUE(room.StepUntil([&] { return StateOf(1, 0) == "Attacking"; }, 0.3f));
  room.StepSeconds(1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, AHeroWhosePeerDiesStandsStillUntilItsScrapIsGivenBack) {
  Begin(3);
  FillHands({1});
  SetKey({1}, KeyCode::A, true);
  room.StepSeconds(0.3f);
  const Vector3 last = PlaceOf(1, 1);
  room.Kill(1);
  // The dead game never says that it goes, so it is struck from the list by hand; `Leave` would
  // cancel its joining properly.
  playing.Remove(1);
  room.StepSeconds(2);
  EXPECT_LT(Distance(PlaceOf(1, 2), last), 2);
  // The hero stays until the session gives up on the silent peer, which may take about a minute.
  // Only then is its scrap given back.
  ASSERT_TRUE(room.StepUntil(
      [&] { return room.On(2, [] { return SceneManager::FindAll<CharacterView>().Count(); }) == 2; }, 65));
  room.StepSeconds(3);
  EXPECT_EQ(ScrapCount(), 1);
  // The piece must be free in both ways: no longer marked as taken, and with a collider that can
  // be found again.
  EXPECT_FALSE(room.On(2, [] { return Scrap()[0]->compGrabable()->isInteracted; }));
  EXPECT_TRUE(room.On(2, [] { return Scrap()[0]->Find<Collider>()->IsEnabled(); }));
}

TEST_F(CrewTest, LeavingDuringTheHandshakeHoldsNobodyUp) {
  room.AddGames(4);
  room.Join();
  // `Begin` would wait until all four heroes are there, but here two games have to leave before
  // that.
  for (int game : kAll) Load(game);
  room.StepSeconds(2);
  Leave(1);
  room.StepSeconds(6);  // the objects of the next are spawned, but not bound
  Leave(2);
  AwaitHeroes(3);
  EXPECT_EQ(Differences(), "");
  EXPECT_EQ(room.On(3, [] { return SceneManager::FindAll<CharacterController>(true).Count(); }), 2);
}

TEST_F(CrewTest, WhomTheHostNoLongerWaitsForNobodyElseAwaits) {
  room.AddGames(3);
  room.Join();
  // Uses up the host's patience with player 3, which is game 2. The room does not step meanwhile,
  // so the loop ends through the calls to `Holds` alone.
  room.On(0, [&] {
    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Session/SceneTransitionHandler"));
    while (Patience::Holds({PlayerRef{3}})) continue;
  });
  // Game 2 never loads its scene. `AwaitHeroes` counts the loaded games only, so two heroes are
  // enough.
  for (int game : {0, 1}) Load(game);
  AwaitHeroes();
}

TEST_F(CrewTest, WhenTheHostLeavesTheClientsHeroesGoWithTheSession) {
  const auto difficulty = [] { return DifficultySettingExtension::CurrentSetting()->DifficultyValue; };
  Begin();
  room.On(0, [] { DifficultySettingExtension::TrySetCurrentDifficultyValue(2); });
  FillHands(kAll);
  // The client first has to show the host's value, or the 0 that it returns to below would prove
  // nothing.
  EXPECT_EQ(room.On(1, difficulty), 2);
  Leave(0);
  room.StepSeconds(2);
  for (int game : playing)
    room.On(game, [&] {
      EXPECT_FALSE(Role::IsConnected());
      EXPECT_EQ(difficulty(), 0) << "their own";
      EXPECT_TRUE(SceneManager::FindAll<CharacterView>(true).IsEmpty());
      EXPECT_TRUE(Scrap().IsEmpty());
    });
}

TEST_F(CrewTest, WhoJoinsWhileAThrowIsInTheAirSeesWhatTheOthersSee) {
  Begin(3);
  Place(2, At({2, 2}), {0, -1});
  FillHands({1, 2});
  room.AddGames(1);
  Throw(1, {KeyCode::A, KeyCode::A, KeyCode::A, KeyCode::A, KeyCode::A}, 0);
  // Slows the host to a twentieth, so that the piece is still in the air after the joining and
  // loading, which take many steps. The assertion below makes sure of it.
  room.On(0, [] { Time::SetScale(0.05f); });
  ASSERT_TRUE(room.Join(3, room.Keeper(0).RoomCode()));
  Load(3);
  ASSERT_TRUE(
      room.On(0, [] { return Scrap().Any([](const auto& piece) { return piece->compGrabable()->airborne(); }); }));
  // Normal speed returns before the wait, or the throw would hardly land within it.
  room.On(0, [] { Time::SetScale(1); });
  AwaitHeroes();
  EXPECT_EQ(ScrapCount(), 2);
  EXPECT_EQ(StateOf(2, 3), "IdleCarrying");
  EXPECT_EQ(Differences(), "");

  FillHands({3});
  // Hero 2 drops its piece while the newcomer holds another. A newcomer that had mixed up the two
  // would lose its own here.
  Press({2}, KeyCode::K, 1.5f);
  EXPECT_TRUE(Holds(3));
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, APeerWhoseSceneComesAfterTheBindingsCatchesUp) {
  room.AddGames(3);
  room.Join();
  for (int game : {0, 1}) Load(game);
  // Game 2 is in the room but has no scene yet, and the others may be held up by it, hence the
  // long limit.
  AwaitHeroes(55);
  Place(1, At({2, 2}), {0, -1});
  // The piece is taken before game 2 has a scene, so it must learn of it from the state and not
  // from the moment of the grab.
  FillHands({1});
  Load(2);
  AwaitHeroes();
  EXPECT_EQ(StateOf(1, 2), "IdleCarrying");
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, ButtonMashingLosesAndDoublesNothing) {
  Begin();
  // Without the spawner no scrap is added, so lying, held and recycled pieces always sum up to the
  // twelve laid out here: three columns of four, leaving out the recycler's row.
  room.On(0, [] { SceneManager::FindByName("ScrapSpawner")->SetActive(false); });
  for (int x = 4; x <= 8; x += 2)
    for (int y : {3, 4, 6, 7}) AddScrap({x, y}, x % 3);
  using enum KeyCode;
  // Keys that occur more often are pressed more often: 8 of 13 draws move, 3 grab or drop, and
  // aiming and attacking get one each.
  const KeyCode keys[] = {W, A, S, D, W, A, S, D, K, K, K, J, L};
  // The fixed seed makes a failing round come back in the same way.
  std::mt19937 dice(1);
  int grabs = 0;
  room.On(0, [&] { VariableGetter::GetGrabObjectSuccessEvent()->RegisterOnRaise([&] { ++grabs; }); });
  for (int round = 0; round < 5; ++round) {
    for (int beat = 0; beat < 40; ++beat) {
      const int game = dice() % 4;
      // All keys are up for a frame before the next draw, so that drawing the same key twice gives
      // two presses and not one long one.
      for (int each : kAll)
        for (KeyCode key : keys) SetKey({each}, key, false);
      room.Step();
      for (int each : kAll) SetKey({each}, keys[dice() % std::size(keys)], true);
      // Hits a random hero at beats 10 and 30 of each round, ten times in all.
      if (beat % 20 == 10) room.On(0, [&] { Hero(game).TryGetDamaged(1); });
      room.Step(2 + dice() % 8);
    }
    for (KeyCode key : keys) SetKey(kAll, key, false);
    room.StepSeconds(3.5f);
    ASSERT_EQ(Differences(), "") << round;
    for (int game : kAll) ASSERT_EQ(room.On(game, [] { return Scrap().Count() + Recycled(); }), 12) << round;
  }
  // Guards against a mash in which hardly anyone picked anything up and the sums held for that
  // reason.
  EXPECT_GT(grabs, 5);
}

TEST_F(CrewTest, EverybodyDunksScrapIntoTheRecycler) {
  Begin();
  for (int game : kAll) {
    room.On(game, [] { BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true); });
    Place(game, At(kHomes[game]), {0, -1});
  }
  FillHands(kAll);
  using enum KeyCode;
  const List<KeyCode> ways[] = {{D, D}, {D, D, S, S, S}, {S, S, S}, {W, W, W}};
  for (int game : kAll) {
    Throw(game, ways[game]);
    room.StepSeconds(3);
    // The hero travels with its piece, so it must end near the machine on the host as well.
    EXPECT_LT(Distance(PlaceOf(game, 0), At({7, 5})), 5);
    for (int each : kAll) EXPECT_EQ(room.On(each, Recycled), game + 1) << game << " seen by " << each;
    for (int each : kAll) EXPECT_EQ(StateOf(game, each), "Idle") << game << " seen by " << each;
    EXPECT_EQ(Differences(), "");
  }
}

TEST_F(CrewTest, ASlamDunkEndsAlikeEverywhere) {
  Begin(3);
  FillHands({1});
  // Only the host has the effect here, although the dunk starts on game 1.
  room.On(0, [] { BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true); });
  room.On(1, [] {
    Hero(1).Input().ThrowAction();
    Hero(1).SlamDunkTo(Cell(2, 8));
  });
  room.StepSeconds(4);
  EXPECT_FALSE(Holds(1));
  EXPECT_EQ(StateOf(1, 2), "Idle");
  EXPECT_EQ(room.On(2, [] { return CellOf(Scrap()[0]->Position()); }), Vector2Int(2, 8));
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, WhoHearsLateOfASlamDunkSeesTheNextPieceInTheHands) {
  Begin(3);
  FillHands({1});
  AddScrap({8, 3});
  room.On(0, [] { BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true); });
  // Game 2 misses the dunk and the grab that follows. When its line returns, the old dunk must not
  // take the second piece out of the hands.
  room.SetLine(2, false);
  room.On(1, [] {
    Hero(1).Input().ThrowAction();
    Hero(1).SlamDunkTo(Cell(2, 8));
  });
  room.StepSeconds(2);
  ASSERT_FALSE(Holds(1));
  room.On(0, [] { Hero(1).itemGrabber()->GrabItem(Scrap()[1]->compGrabable()); });
  room.StepSeconds(0.5f);
  room.SetLine(2, true);
  room.StepSeconds(4);
  EXPECT_TRUE(Holds(1));
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, NobodySpeaksForAnothersHeroOrForTheHost) {
  Begin(3);
  FillHands({1});
  const auto before = Look(0);
  // Game 2 calls on the hero of game 1, with that player's id 2. The last call is the reverse: its
  // own hero under the wrong id.
  room.On(2, [] {
    CharacterPosSynch& other = Synch(1);
    other.RPCCommandMoveTo({3, 0, 3});
    other.RPCWarp(2, {3, 0, 3});
    other.RPCSetDirection(2, 1, 0);
    other.RPC_CharacterFSM_SetState(2, "Action", "Down");
    other.RPC_SendThrowToPosition(2, {3, 0, 3});
    other.RPCThrowItem(2, {3, 0, 3});
    other.RPCRequestDropItemAt(2, {3, 0, 3});
    other.RPCSlamDunkTo(2, {3, 0, 3});
    other.RPCSendDamageFromHost(1);
    other.RPCDropSuccess(1);
    Synch(2).RPCWarp(2, {3, 0, 3});  // its own hero, under another's id
  });
  room.On(1, [] {
    Synch(1).RPCDropSuccess(1);
    Hero(1).TryGetDamaged(1);  // a hit that only this peer has seen
  });
  room.StepSeconds(1.5f);
  EXPECT_EQ(Differences(), "");
  // That the peers agree is not enough, as all could have followed the false calls. The host's
  // view must also equal the one from before.
  for (const auto& [name, sight] : Look(0)) {
    EXPECT_EQ(sight.what, before.at(name).what);
    EXPECT_EQ(sight.place, before.at(name).place);
  }
}

TEST_F(CrewTest, ABrokenPortalIsMarkedForAllAsSoonAsItIsBrokenForThem) {
  // Has to be set before `Begin`, since `Load` builds the yard from it. The entry's place is cell
  // (5, 4), right below hero 0 on (5, 5), who faces down and so has it in view.
  moreInYard = R"({ "template": "Stage/Parts/Portal", "name": "Entry", "position": [16.5, 0, 13.5] },
                  { "template": "Stage/Parts/Portal", "name": "Exit", "position": [4.5, 0, 4.5] },)";
  Begin(3);
  room.On(0, [] { SceneManager::FindByName("Entry")->FindBelow<Portal>()->SetBrokenVisual(true); });
  room.StepSeconds(1);
  for (const int game : {0, 1, 2})
    EXPECT_TRUE(room.On(game, [] { return Hero(0).FindAbove<CharacterController>()->SeenItem(); })) << game;
}

TEST_F(CrewTest, NobodyTakesWhatTheirHeroIsNotNear) {
  Begin(2);
  AddScrap({2, 2});
  const Vector3 home = PlaceOf(1, 1), scrap = At({2, 2});
  room.On(1, [&] {
    // Claims to be beside the scrap, grabs and returns home within one frame. The host must judge
    // the grab by where the hero can really be.
    Synch(1).RPCCommandMoveTo(scrap + Vector3(0, 0, 2));
    Synch(1).RPCSetDirection(2, 0, -1);
    Synch(1).RPCGrabNearestItem(2, Scrap()[0]->compGrabable());
    Synch(1).RPCCommandMoveTo(home);
  });
  room.StepSeconds(0.5f);
  EXPECT_FALSE(Holds(1));
}

TEST_F(CrewTest, AnOwnersWildNumbersLoseNoItemAndUpsetNobody) {
  Begin(3);
  FillHands({1});
  const auto before = Look(0);
  // From nearly the largest float down to a number that is merely far outside the yard, as each
  // may fail in another way: overflow, lost precision or a plausible but distant cell.
  for (const float wild : {3e38f, -1e20f, 5000.0f}) {
    room.On(1, [&] {
      CharacterPosSynch& own = Synch(1);
      const Vector3 far(wild, 0, wild);
      own.RPCCommandMoveTo(far);
      own.RPCWarp(2, far);
      own.RPCInitialWarp(2, far);
      own.RPCUpdateGridPositionl(2, far);
      own.RPCSetThrowIndicator(2, far, -far);
      own.RPC_CharacterFSM_SetState(2, "Action", "Nothing");
      // The last target is close in the plane but 500 units up, so a check of the cell alone would
      // let it pass.
      for (const Vector3& target : {far, Vector3(200, 0, 0), Vector3(9, 500, 9)}) {
        own.RPC_SendThrowToPosition(2, target);
        own.RPCThrowItem(2, target);
        own.RPCSlamDunkTo(2, target);
        own.RPCRequestDropItemAt(2, target);
      }
    });
    room.StepSeconds(0.5f);
    for (const auto& [name, sight] : Look(0)) EXPECT_EQ(sight.place, before.at(name).place) << name;
    EXPECT_TRUE(Holds(1));
  }
  room.On(1, [] {
    Synch(1).RPCSetDirection(2, 3e38f, 3e38f);
    Synch(1).RPCUpdateCharacterViewInput({}, 2, 3e38f, -3e38f);
    Synch(1).RPC_SendRotateRequest(std::numeric_limits<int>::min());
  });
  room.StepSeconds(0.5f);
  // After the wild directions the hero must still answer an ordinary key, and all peers must agree
  // on where it went.
  Press({1}, KeyCode::A, 1.5f, 0.3f);
  EXPECT_EQ(Differences(), "");

  // Unlike the targets above, this one is accepted, because only its height is odd. The piece must
  // come down to the floor and not stay nine units up.
  room.On(1, [] { Synch(1).RPCRequestDropItemAt(2, Hero(1).Position() + Vector3(0, 9, 0)); });
  room.StepSeconds(0.5f);
  EXPECT_FALSE(Holds(1));
  for (const auto& [name, sight] : Look(0)) EXPECT_LT(sight.place.y, 0.5f) << name << " hangs in the air";
}

TEST_F(CrewTest, NobodyHoldsUpTheOthersWithWoundsThatTheirHeroNeverHad) {
  Begin();
  room.On(0, [] { SceneManager::Current().LoadText(R"([{ "components": { "SpecialEffects": {} } }])"); });
  for (const int framesBetween : {1, 24, 36, 60}) {
    const double start = room.On(0, [] { return Time::Now(); });
    for (int frame = 0; frame < 300; ++frame, room.Step())
      for (const int guest : {1, 2, 3})
        room.On(guest, [&] {
          // Spreads the guests over the interval: with 24 frames between wounds their offsets are
          // 8, 16 and 0, so one comes every 8 frames. With an interval of 1 the moment is always
          // 0, and only wounds are sent.
          const int moment = (frame + guest * framesBetween / 3) % framesBetween;
          if (moment == 0) Synch(guest).RPCSendWound(0);
          if (moment == 1) Synch(guest).RPC_CharacterFSM_SetState(guest + 1, "Action", "Reviving");
        });
    // 300 frames are five seconds at full speed, so wounds may slow the host's clock by less than
    // half a second.
    EXPECT_GT(room.On(0, [] { return Time::Now(); }) - start, 4.5) << framesBetween;
  }
}

TEST_F(CrewTest, NobodyHidesTheFloorUnderPings) {
  Begin(2);
  room.On(0, [] { SceneManager::Current().LoadText(R"([{ "template": "Pools/GlobalPool" }])"); });
  int most = 0;
  // 480 pings go out in two seconds over 48 different cells. Some must show, but the host keeps
  // fewer than 25 at a time.
  for (int frame = 0; frame < 120; ++frame, room.Step()) {
    room.On(1, [&] {
      for (int i = 0; i < 4; ++i) Synch(1).RPCPlacePing(2, At({frame % 12, 2 * i}));
    });
    most = std::max(most, room.On(0, [] { return SceneManager::FindAll<PointPing>().Count(); }));
  }
  EXPECT_GT(most, 1);
  EXPECT_LT(most, 25);
}

TEST_F(CrewTest, NobodyCanMakeAnotherClientFloodTheHost) {
  Begin();
  // Each stays below what the host bears; answers to both together would not.
  for (int frame = 0; frame < 600; ++frame, room.Step())
    for (int game : {2, 3})
      room.On(game, [] {
        for (int i = 0; i < 4; ++i) Synch(1).RPCRequestCatchUp();
      });
  // All four are still in the room, above all game 1, whose hero the requests are about.
  EXPECT_EQ(room.Runner(0).ActivePlayers().Count(), 4);
}

TEST_F(CrewTest, AnAimThatTheOwnerSharesThrowsNothingUntilHeSaysSo) {
  Begin(3);
  FillHands({1});
  const Vector3 target = At({2, 8});
  Press({1}, KeyCode::L);
  // Shares everything that belongs to an aim and a throw except the throw itself, which
  // `RPCThrowItem` alone sets off further down.
  room.On(1, [&] {
    Synch(1).RPCUpdateGridPositionl(2, target);
    Synch(1).RPCEnableThrowIndicator(2, 1);
    Synch(1).RPCSetThrowIndicator(2, Hero(1).Position(), target);
    Synch(1).RPCStartPointing(2);
    Synch(1).RPCStopPointing(2);
    Synch(1).RPCStartThrowing(2);
    Synch(1).RPC_RequestThrow(2);
    Synch(1).RPCManageThrow(2);
    Synch(1).RPCStopThrowing(2);
  });
  room.StepSeconds(0.5f);
  EXPECT_TRUE(Holds(1));
  EXPECT_EQ(Differences(), "");
  Press({1}, KeyCode::L);
  room.On(1, [&] { Synch(1).RPCThrowItem(2, target); });
  room.StepSeconds(2.5f);
  EXPECT_EQ(room.On(2, [] { return CellOf(Scrap()[0]->Position()); }), Vector2Int(2, 8));
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, TheHostCanGiveEverybodyItsCopysAnimator) {
  Begin(3);
  // Both calls are made on the host's copy of hero 1, yet the owner has to take the value over
  // too.
  room.On(0, [] {
    Hero(1).SetAnimatorBool("channelingComplete", true);
    Synch(1).GetAnimatorStates();
  });
  room.StepSeconds(0.5f);
  for (int game : playing)
    room.On(game, [] {
      EXPECT_TRUE(Synch(1).State->channelingComplete);
      EXPECT_TRUE(Hero(1).animator()->GetBool("channelingComplete"));
    });
}

TEST_F(CrewTest, ANewcomerGetsTheAnimatorParametersThatWereSetBefore) {
  Begin(2);
  const auto spawner = [] { return SceneManager::FindByName("ScrapSpawner")->Find<Animator>(); };
  // Set before the third game exists, so the newcomer cannot have seen the change and has to
  // receive the current value.
  room.On(0, [&] { spawner()->SetBool("cooldown", true); });
  room.AddGames(1);
  ASSERT_TRUE(room.Join(2, room.Keeper(0).RoomCode()));
  Load(2);
  room.StepSeconds(1);
  for (int game : playing) EXPECT_TRUE(room.On(game, [&] { return spawner()->GetBool("cooldown"); })) << game;
}

TEST_F(CrewTest, ANewcomerWhoGetsTheIdOfALeaverGetsAHeroOfHisOwn) {
  Begin(3);
  Leave(1);
  room.StepSeconds(1);
  room.AddGames(1);
  ASSERT_TRUE(room.Join(3, room.Keeper(0).RoomCode()));
  // The new game has index 3 but takes over id 2 from the leaver. `Hero(1)` therefore finds its
  // hero from here on, which must be Bolt and not Moss.
  ASSERT_EQ(room.Runner(3).LocalPlayer().id, 2);
  Load(3);
  AwaitHeroes();
  for (int game : playing) EXPECT_EQ(room.On(game, [] { return Hero(1).GetID(); }), kHeroes[3]);
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, ARunningHeroTremblesOnNobodysScreen) {
  Begin(3);
  for (int run = 0; run < 12; ++run) {  // each at another moment of the bad line
    // Host and client take turns, as the host's own hero and a client's reach the screens by
    // different ways.
    const int runner = run % 2;
    Place(runner, At({0, 2 + 4 * runner}), {1, 0});
    room.Step(17);
    SetKey({runner}, KeyCode::D, true);
    room.StepSeconds(0.5f);
    int stepsBack = 0;
    for (int frame = 0; frame < 90; ++frame) {
      float before[3];
      for (const int game : {0, 1, 2}) before[game] = PlaceOf(runner, game).x;
      room.Step();
      // The hero runs to the right, so a single frame with a smaller x on a single screen counts
      // as a step back.
      for (const int game : {0, 1, 2}) stepsBack += PlaceOf(runner, game).x < before[game];
    }
    SetKey({runner}, KeyCode::D, false);
    EXPECT_EQ(stepsBack, 0) << run;
    room.StepSeconds(0.5f);
  }
}

TEST_F(CrewTest, AHeroThatSlidesAlongAWallIsSeenToMoveHoweverSlowly) {
  Begin(2);
  const Vector3 start = PlaceOf(1, 0);
  for (int frame = 0; frame < 60; ++frame) {
    // Sixty steps of 0.015 make 0.9 units. Each is small enough to be taken for standing still, so
    // dropping small changes would leave the copy behind.
    room.On(1, [] { Hero(1).SetPosition(Hero(1).Position() + Vector3(0.015f, 0, 0)); });
    room.Step();
  }
  EXPECT_NEAR(PlaceOf(1, 0).x, start.x + 0.9f, 0.2f);
  room.StepSeconds(0.5f);
  EXPECT_NEAR(PlaceOf(1, 0).x, start.x + 0.9f, 0.04f);
}

TEST_F(CrewTest, ACopyDoesNotRunOnTheSpotOnAStickThatWasToldBeforeTheStop) {
  Begin(2);
  // Hands the host's copy a stick that is pushed although its owner has not moved, then a released
  // one. The copy must come to rest like the others.
  for (int frame = 0; frame < 4; ++frame) {
    room.Step();
    room.On(0, [] { Hero(1).Input().SetRelayedInput(false, false, false, false, {1, 0}); });
  }
  room.On(0, [] { Hero(1).Input().SetRelayedInput(false, false, false, false, {}); });
  room.StepSeconds(1);
  EXPECT_EQ(Differences(), "");
}

TEST_F(CrewTest, TheInputRecordRestsUntilTheFirstPressAndThenReachesEveryPeer) {
  Begin(3);
  const auto record = [&](int game) { return room.On(game, [] { return *Synch(1).CurrentInput; }); };
  EXPECT_FALSE(record(0).Held);
  SetKey({1}, KeyCode::K, true);
  SetKey({1}, KeyCode::A, true);
  room.StepSeconds(0.6f);
  for (int game : playing) {
    // `HeldPressed` compares with an earlier record: the key counts as newly pressed against an
    // empty one, but not against the same record.
    EXPECT_TRUE(record(game).HeldPressed({}));
    EXPECT_FALSE(record(game).HeldPressed(record(game)));
    EXPECT_FALSE(record(game).Grab);
    EXPECT_EQ(record(game).horizontal_move, -1);
    EXPECT_TRUE(room.On(game, [] { return Hero(1).Input().GrabInputHeld() && !Hero(2).Input().GrabInputHeld(); }));
  }
}

TEST_F(CrewTest, AuthorityOverAnItemGoesToOnePlayerAtATime) {
  Begin(3);
  FillHands({0});
  const auto handler = [] { return Scrap()[0]->Find<AuthorityHandler>(); };
  std::string answers;
  // Asks from the given games in the same frame, waits for the answers and returns them in order
  // of arrival. The exchange empties the text for the next call.
  const auto ask = [&](const List<int>& games) {
    for (int game : games)
      room.On(game, [&] { handler()->RequestAuthority([&] { answers += "yes "; }, [&] { answers += "no "; }); });
    room.StepSeconds(0.5f);
    return std::exchange(answers, {});
  };
  const auto holder = [&] { return room.On(2, [&] { return handler()->InputAuthority().id; }); };
  EXPECT_EQ(ask({1}), "no ");
  Press({0}, KeyCode::K);
  EXPECT_EQ(ask({1}), "no ") << "from afar";
  for (int game : {1, 2}) Place(game, At({4 + game, 6}), {0, -1});
  const std::string both = ask({1, 2});
  EXPECT_TRUE(both == "yes no " || both == "no yes ") << both;
  const int winner = holder() - 1;
  // The loser, 3 - winner, and the host try to release first, and the holder is checked before
  // each attempt. Only the winner's own release, which comes last, may set it to 0.
  for (int game : {3 - winner, 0, winner}) {
    EXPECT_EQ(holder(), winner + 1);
    room.On(game, [&] { handler()->RequestReleaseAuthority(); });
    room.StepSeconds(0.5f);
  }
  EXPECT_EQ(holder(), 0);
  EXPECT_EQ(ask({0}), "yes ");
}

TEST_F(CrewTest, TheRelayTellsClientsAloneOfMusicAndBlueprintsAndOnlyFromTheHost) {
  Begin(3);
  std::string heard[3];
  for (int game : playing)
    room.On(game, [&] {
      for (const char* result : {"Success", "Fail"})
        LoadData<GameEvent>(std::string("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_") + result)
            ->RegisterOnRaise([&heard, game, result] { heard[game] += result; });
    });
  for (int game : {0, 1})
    room.On(game, [&] {
      // The host reports a success and game 1 a failure, with another piece of music. Any trace of
      // "Fail" or of the tense music would show that a client was obeyed.
      GameplayPlayerCharacterRPC::instance->Rpc_BroadcastBlueprintSuccess(game == 0);
      GameplayPlayerCharacterRPC::instance->Rpc_BroadcastPlayMusic(game == 0 ? "BGM Story Calm" : "BGM Story Tense",
                                                                   true);
    });
  room.StepSeconds(0.5f);
  for (int game : playing) {
    EXPECT_EQ(heard[game], game == 0 ? "" : "Success");
    const auto music = room.On(game, [] { return Audio::Current().CurrentMusic(); });
    EXPECT_EQ(music ? music->Id() : "", game == 0 ? "" : "BGM Story Calm");
  }
}

TEST_F(CrewTest, ClientsRunAtTheSpeedThatTheHostsEffectsGive) {
  room.AddGames(2);
  room.Join();
  const auto add = [&](const std::string& name, double value) {
    room.On(0, [&] { BattleEffectVariable::Get()->AddEffect(name, name, value); });
  };
  const auto speed = [&](int game) { return room.On(game, [] { return Hero(1).Movement().GetCurrentPlayerSpeed(); }); };
  add("Player Speed Addition On Carry", 3);
  add("Player Speed Addition On Carry Percentage", -0.25);
  add("Player Speed Addition Percentage", 0.5);
  add("Player Speed Multiplier", 2);
  for (int game : {0, 1}) Load(game);
  AwaitHeroes();
  const float base = room.On(1, [] { return Hero(1).constants->moveVelocity; });
  // Empty hands: the percentage of 0.5 and the multiplier of 2 give base * 1.5 * 2. The two
  // effects for carrying must not count yet.
  EXPECT_FLOAT_EQ(speed(1), base * 3);
  FillHands({1});
  add("Player Speed Addition", 5);
  room.StepSeconds(0.5f);
  // With scrap in hand the percentages add up to 0.5 - 0.25, hence base * 1.25. The additions of 3
  // and 5 join before the multiplier doubles the sum.
  EXPECT_FLOAT_EQ(speed(1), (3 + 5 + base * 1.25f) * 2);
}

TEST_F(CrewTest, HoldersPutThemselvesInPlaceWhenTheirTemplateSaysSo) {
  // The templates are added in every game of the room, as the clients need them to build what the
  // host spawns.
  room.AddGames(2, [] {
    AssetStore::Current().AddTemplate(
        "Tag", R"({ "components": { "NetworkObject": {}, "CharObjNetController": { "ObjName": "Flag" } } })");
    AssetStore::Current().AddTemplate("Bar", R"({ "components": { "NetworkObject": {}, "UICharHealthController": {},
      "CharObjNetHealthController": { "currentPlayerId": 3 } } })");
    AssetStore::Current().AddTemplate("Hints",
                                      R"({ "components": { "NetworkObject": {}, "UIPlayerOnboardingController": {},
      "CharObjNetOnBoardingController": { "currentPlayerId": 3 } } })");
  });
  room.Join();
  for (int game : {0, 1}) Load(game);
  for (const char* name : {"Tag", "Bar", "Hints"})
    room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>(name)); });
  room.StepSeconds(0.5f);
  room.On(1, [] {
    SceneManager::FindFirst<CharObjNet>()->SetParentAndName();
    EXPECT_EQ(SceneManager::FindByName("Flag")->Parent()->Name(), "Players");
    const auto bar = SceneManager::FindFirst<CharObjNetHealthController>();
    bar->SetParentAndName();
    bar->InitPlayerCharacter();
    EXPECT_EQ(bar->GetObject().Parent()->Name(), "Canvas");
    EXPECT_EQ(bar->Find<UICharHealthController>()->Model()->CharHealth, VariableGetter::GetPlayerHealth(3));
    const auto hints = SceneManager::FindFirst<CharObjNetOnBoardingController>();
    hints->InitPlayerCharacter();
    GameplayExtension::GetPlayerIdleTrigger(3)->Raise(true);
    EXPECT_EQ(hints->GetObject().ChildCount(), 1) << "its prompts follow that player";
  });
}

TEST(PlayerRecordTest, SeparatorsInATextShiftNothing) {
  TestGame game(WithContent());
  using Manager = GameplayPlayerCharacterManager;
  // The text contains the record's own separators and another hero's name. If it were split there,
  // Bolt could be read as the hero instead of Pip, and the id would shift as well.
  const auto record =
      Manager::ReadPlayerRecord(Manager::SetPlayerDataVariable(1, 1, "a#Bolt#0|b", "Pip", false, {}, 2));
  ASSERT_TRUE(record);
  EXPECT_EQ(record->data->usedCharacter(), "Pip");
  EXPECT_EQ(record->networkId, 2);
}

}  // namespace
}  // namespace gearlock

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "game/core/observable/Variables.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeView.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "tests/game/character/HeroYard.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct HeroHandsTest : HeroYard {
  /// A machine that takes scrap.
  static void AddMill(const Vector3& position) {
    AssetStore::Current().AddTemplate("Mill", R"({ "components": { "GrabableAbsorber": {
      "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
    Copy(AssetStore::Load<SceneObject>("Mill"), {.position = position});
  }
};

// Lifting and putting down

TEST_F(HeroHandsTest, PicksUpCarriesAndPutsDownOnTheCellAhead) {
  Enter();
  Press("K");
  EXPECT_EQ(State(), "Idle");
  const auto crate = PickUpCrate();
  Play("hold D\nwait 30\nrelease D\nwait 20");
  EXPECT_LT(Distance(crate->Position().XZ(), Hero().Position().XZ()), 0.1f);
  EXPECT_GT(crate->Position().y, 2);
  const Vector2Int ahead = CellOf(Hero().Position() + Vector3(Tuning().snapDropDistance, 0, 0));
  Press("K");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(crate->Position(), Cell(ahead.x, ahead.y));
}

TEST_F(HeroHandsTest, CarriesOverheadAlsoWhatWasLiftedInACrowd) {
  Enter(2);
  Hero(2).Warp(Hero().Position());
  game.StepSeconds(1);
  const auto crate = PickUpCrate();
  EXPECT_GT(std::abs(crate->Position().x - Hero().Position().x), 0.5f);
  Hero(2).Warp(Cell(2, 2));
  game.StepSeconds(1);
  EXPECT_NEAR(crate->Position().x, Hero().Position().x, 0.1f);
}

TEST_F(HeroHandsTest, NobodyHasToWatchTheEndOfAnActionBeforeGoingOn) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [14, 0.5, 16.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
  const auto framesUntil = [&](const std::function<bool()>& isMet) {
    int frames = 0;
    for (; frames < 60 && !isMet(); ++frames) game.Step();
    return frames;
  };
  const auto runs = [&] { return Hero().GetVelocity().Length() > Tuning().moveVelocity / 2; };
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  leak.onChanelling = [&](Callback<void()> done) { done(); };
  Play("press A\nwait 20\nhold K\nhold D");
  EXPECT_LT(framesUntil(runs), 14);
  Play("release K\nrelease D\nwait 20");
  leak.SetEnabled(false);
  Hero().Warp(Cell(5, 5));
  Crate(Cell(5, 4));
  Play("press S\nwait 20\nhold K\nhold D");
  framesUntil([&] { return Hero().IsHoldingItem(); });
  EXPECT_LT(framesUntil(runs), 7);
  Play("release K\nrelease D\nwait 20\nhold K\nhold D");
  framesUntil([&] { return !Hero().IsHoldingItem(); });
  EXPECT_LT(framesUntil(runs), 7);
  Play("release K\nrelease D\nwait 20\npress A\nwait 20\npress K\nwait 7\npress K\nwait 20");
  EXPECT_FALSE(Hero().IsHoldingItem()) << "a second press right after lifting puts it down";
  Play("press K\nwait 7\npress L\nwait 3");
  EXPECT_EQ(State(), "Throwing");
}

TEST_F(HeroHandsTest, PutsNothingOnAnotherPiece) {
  Enter();
  const auto held = PickUpCrate(), lying = Crate(Cell(5, 4));
  for (const float turn : {0.0f, 0.1f}) {  // also not back where it was
    Hero().SetDirection({turn, -1});
    Press("K");
    EXPECT_EQ(CellOf(lying), Vector2Int(5, 4));
    EXPECT_EQ(CellOf(held), Vector2Int(6, 4));
    Hero().itemGrabber()->GrabItem(held);
  }
}

TEST_F(HeroHandsTest, PutsAPieceDownUnderfootWhereAMachineStandsAhead) {
  AssetStore::Current().AddData("", R"({ "Machine": { "class": "GameStageTileType", "isColliding": true } })");
  Enter(1, R"({ "template": "Tank/ScrapSpawner", "position": [16.5, 0, 13.5] })");
  const Ref<GameStageData> yard = StageDataVariable::Get()->CurrentGameStageData();
  yard->tileInformations.Add({.pos = {5, 4}, .type = AssetStore::Load<GameStageTileType>("Machine")});
  game.Get<ItemGridPositionManager>("Grid").OnStageActivated(yard);
  const auto crate = Crate(Hero().Position());
  Hero().itemGrabber()->GrabItem(crate);
  game.Step(10);
  Press("K");
  EXPECT_EQ(CellOf(crate), Vector2Int(5, 5));
  EXPECT_FALSE(Hero().IsHoldingItem());
}

TEST_F(HeroHandsTest, WhatWasCaughtInFlightIsPutDownOnTheFloor) {
  Enter();
  const auto crate = Crate(Hero().Position() + Hero().rotatedTransform->Forward() * 2 + Vector3::Up() * 2);
  for (const bool isHeld : {true, false}) {
    Press("K");
    EXPECT_EQ(Hero().IsHoldingItem(), isHeld);
  }
  EXPECT_NEAR(crate->Position().y, 0, 0.01f);
}

TEST_F(HeroHandsTest, ARefusedDropKeepsTheItemAndSlamsWhatIsThereOnce) {
  Enter(1, kDummy);
  CountHits();
  PickUpCrate();
  Press("K");
  EXPECT_EQ(State(), "IdleCarrying");
  EXPECT_EQ(hits, std::vector{10});
}

TEST_F(HeroHandsTest, AtTheEdgeOfTheFloorAnItemIsPutDownUnderfoot) {
  Enter();
  const auto crate = PickUpCrate();
  Hero().Warp({16.5f, 0, 1});  // facing the void
  Press("K");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(crate->Position(), Cell(5, 0));
}

TEST_F(HeroHandsTest, OfTwoWhoHaveCaughtScrapOnOneCellOnlyWhoIsHitLosesIt) {
  Enter(2);
  for (const int player : {1, 2}) {
    Hero(player).Warp(Cell(5, 5));
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    scrap->TossToPosition(Cell(2, 1));
    Hero(player).itemGrabber()->GrabItem(scrap);
  }
  game.Step(2);
  Hero(1).TryGetDamaged(1);
  EXPECT_FALSE(Hero(1).IsHoldingItem());
  EXPECT_TRUE(Hero(2).IsHoldingItem());
}

TEST_F(HeroHandsTest, ABeltThatIsPutDownWhereAFriendStandsLeavesThemWhatTheyHold) {
  Enter(2);
  Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"), {.position = Cell(5, 4)});
  Press("K");
  Hero(2).itemGrabber()->GrabItem(Scrap(0, {}));
  Hero(2).Warp(Cell(5, 4));
  Press("K");
  EXPECT_FALSE(Hero(1).IsHoldingItem());
  EXPECT_TRUE(Hero(2).IsHoldingItem());
}

TEST_F(HeroHandsTest, EmptyHandsCatchWhatAFriendThrowsAndFullOnesAreHit) {
  Enter(2);
  Hero(1).Warp(Cell(2, 5));
  Hero(2).Warp(Cell(5, 5));
  const auto throwScrap = [&] {
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    Hero(1).itemGrabber()->GrabItem(scrap);
    Hero(1).itemGrabber()->ThrowToPosition(Cell(5, 5));
    game.StepSeconds(2);
    return scrap;
  };
  const auto first = throwScrap();
  EXPECT_EQ(Hero(2).itemGrabber()->HeldItem(), first);
  EXPECT_TRUE(Hero(2).IsInState("IdleCarrying"));
  throwScrap();
  EXPECT_FALSE(Hero(2).IsHoldingItem());
}

TEST_F(HeroHandsTest, ScrapThatAFriendThrowsDisturbsNobodyWhoIsMending) {
  Enter(2);
  Copy(AssetStore::Load<SceneObject>("Stage/Hazards/Breach"), {.position = Cell(5, 4)});
  const auto scrap = Scrap(0, {});
  Hero(2).itemGrabber()->GrabItem(scrap);
  Hero(2).itemGrabber()->ThrowToPosition(Cell(5, 5));
  Play("hold K\nwait 20");
  for (int frame = 0; frame < 60 && scrap->airborne(); ++frame) game.Step();
  game.Step();
  EXPECT_EQ(State(), "Channeling");
  EXPECT_EQ(CellOf(scrap), Vector2Int(5, 5));
}

TEST_F(HeroHandsTest, APressThatComesLateToCatchScrapPutsNothingDown) {
  Enter(2);
  Hero(2).itemGrabber()->GrabItem(Scrap(0, {}));
  Hero(2).itemGrabber()->ThrowToPosition(Cell(5, 5));
  for (int frame = 0; frame < 120 && !Hero().IsHoldingItem(); ++frame) game.Step();
  game.Step(6);
  for (const bool isHeld : {true, false}) {
    Press("K");
    EXPECT_EQ(Hero().IsHoldingItem(), isHeld);
  }
}

TEST_F(HeroHandsTest, AGrabThatIsPressedDuringABlowOrRightAfterPuttingDownFollows) {
  Enter();
  const auto crate = Crate(Cell(5, 5) + Vector3(0, 0, -2));
  Play("press J\nwait 6");
  ASSERT_EQ(State(), "Attacking");
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
  Play("press K\nwait 9");
  ASSERT_EQ(State(), "Dropping");
  EXPECT_FALSE(Hero().IsHoldingItem());
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
}

// Belts

TEST_F(HeroHandsTest, StepsOutOfABeltThatIsPutDownUnderfoot) {
  Enter();
  const auto belt = Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"),
                         {.position = Hero().Position() + Hero().rotatedTransform->Forward() * 2});
  Press("K");
  ASSERT_EQ(State(), "IdleCarrying");
  Hero().Warp({16.5f, 0, 1});  // facing the void
  Play("press K");
  float longestStep = 0;
  for (int frame = 0; frame < 90; ++frame) {
    const Vector3 before = Hero().Position();
    game.Step();
    longestStep = std::max(longestStep, Distance(before, Hero().Position()));
  }
  EXPECT_EQ(belt->Position(), Cell(5, 0));
  EXPECT_GT(Distance(Hero().Position(), belt->Position()), 1.15f);
  EXPECT_LT(longestStep, 0.4f);
}

TEST_F(HeroHandsTest, TheArrowOfACarriedBeltTellsWhetherItSuitsItsNeighbours) {
  Enter();
  const auto lay = [](const Vector3& place) {
    return Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"), {.position = place});
  };
  lay(Hero().Position() + Hero().rotatedTransform->Forward() * 2);
  Press("K");
  ASSERT_EQ(State(), "IdleCarrying");
  const GridVisualTester& cursor = *Hero().itemGrabber()->Cursor();
  const auto colour = [&] {
    game.Step(15);
    return cursor.gridVisualArrow->GetObject().FindChild("Straight")->Find<SpriteRenderer>()->GetColor();
  };
  const Color free = colour();
  const auto side = [](const std::string& name) {
    return AssetStore::Load<ConnectibleDirection>("Game/Belts/" + name);
  };
  lay(cursor.Target() + Vector3(0, 0, 3))->Find<ConnectibleObject>()->ChangeState({{side("North")}, {side("South")}});
  const Ref<ConnectibleObject> carried = Hero().itemGrabber()->HeldItem()->Find<ConnectibleObject>();
  std::string suits;
  for (int turn = 0; turn < 4; ++turn) {
    if (colour() == free) suits += carried->inwardDirections().First()->Name();
    Hero().itemGrabber()->RotateCarriedObject(1);
  }
  EXPECT_EQ(suits, "North");
}

// Feeding machines

TEST_F(HeroHandsTest, ScrapIsFedToTheMachineNearbyUnlessTheHeroLooksAway) {
  const char* machine = R"({{ "name": "{}", "position": [{}, 0, 16.5], "components": {{
    "BoxCollider": {{ "size": [2, 2, 2] }},
    "GrabableAbsorber": {{ "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] }} }} }})";
  Enter(1,
        fmt::format(fmt::runtime(machine), "Press", 25.5f) + "," + fmt::format(fmt::runtime(machine), "Mill", 31.5f));
  std::string fed;
  for (const char* name : {"Press", "Mill"})
    game.Get<GrabableAbsorber>(name).onAbsorbGrabable += [&fed, name](Ref<GrabableComponent>) { fed += name; };
  const float slant = std::sqrt(0.5f);
  struct Case {
    const char* what;
    Vector2 aside, facing;  // from the press
    const char* fed;
    bool isReady = true;
  };
  for (const Case& c : {Case{"before it", {-2, 0}, {1, 0}, "Press"},
                        {"half a cell aside", {-2, -1.8f}, {1, 0}, "Press"},
                        {"running past", {-2, 1.1f}, {slant, slant}, "Press"},
                        {"along its side", {-2, 0}, {0, -1}, "Press"},
                        {"a step away", {-4.9f, 0}, {1, 0}, "Press"},
                        {"looking away", {-2, 0}, {-1, 0}, ""},
                        {"slantwise before it", {-5.4f, -2.9f}, {1, 0}, "Press"},
                        {"with the head beside it", {-1.7f, -4.7f}, {1, 0}, "Press"},
                        {"passing a step away", {0, -4.9f}, {1, 0}, ""},
                        {"two steps away", {-6, 0}, {1, 0}, ""},
                        {"between two", {3.3f, 0}, {1, 0}, "Mill"},
                        {"recharging", {-2, 0}, {1, 0}, "", false}}) {
    SCOPED_TRACE(c.what);
    const auto crate = PickUpCrate();
    game.Get<GrabableAbsorber>("Press").SetEnabled(c.isReady);
    Hero().Warp({25.5f + c.aside.x, 0, 16.5f + c.aside.y});
    Hero().SetDirection(c.facing);
    fed.clear();
    Press("K");
    game.StepSeconds(1);
    EXPECT_EQ(fed, c.fed);
    EXPECT_FALSE(Hero().IsHoldingItem());
    if (crate) Destroy(crate->GetTransform());
  }
}

TEST_F(HeroHandsTest, ScrapThatFitsNoRecipeGoesInWhereTheHeroLooksOnly) {
  EnterBesideARecycler();
  Hero().itemGrabber()->GrabItem(Scrap(3, {}));
  Hero().Warp({23.5f, 0, 23.1f});  // at its corner
  const Vector2 aside(0.6f, -0.8f);
  for (const auto& [facing, goesIn] : {std::pair(Vector2(1, 0), true), {aside, false}})
    EXPECT_EQ(static_cast<bool>(Hero().itemGrabber()->MachineToFeed(facing)), goesIn) << facing.x;
  ModifierController::FailedItemIDOverrideVariable()->SetValue("ThornBall");  // in place of trash
  EXPECT_TRUE(Hero().itemGrabber()->MachineToFeed(aside));
}

TEST_F(HeroHandsTest, ASecondPressWhileLiftingFeedsTheMachineBesideAndDropsNothing) {
  Enter();
  const auto crate = Crate(Cell(5, 4));
  for (const bool isFed : {false, true}) {
    if (isFed) AddMill(Cell(5, 5) + Vector3(2.1f, 0, 0));
    game.Step(5);
    Play("press K\nwait 3\npress K\nwait 60");
    EXPECT_EQ(Hero().IsHoldingItem(), !isFed);
    EXPECT_EQ(CellOf(crate->Position()), Vector2Int(isFed ? 6 : 5, 5));
    if (!isFed) Press("K");
  }
}

TEST_F(HeroHandsTest, WhoRunsToAMachineFeedsItAlsoByAPressThatCameWhileLifting) {
  Enter();
  AddMill(Cell(5, 5) + Vector3(6.5f, 0, 0));
  Crate(Cell(5, 5) + Vector3(2, 0, 0));
  Hero().SetDirection({1, 0});
  game.Step(5);
  Play("press K\nwait 6\nhold D\npress K\nwait 20\nrelease D\nwait 30");
  EXPECT_FALSE(Hero().IsHoldingItem());
}

TEST_F(HeroHandsTest, WhoSlidesPastAMachineWhileItIsLitStillFeedsIt) {
  Enter();
  const Vector3 machine = Cell(6, 7);
  AddMill(machine);
  int lit = 0;
  for (float aside = 1.8f; aside < 3.4f; aside += 0.1f) {
    SCOPED_TRACE(aside);
    Hero().Warp(Cell(2, 2));
    const auto crate = PickUpCrate();
    Hero().Warp(machine + Vector3(aside, 0, -4));
    Play("hold A\nwait 4\nrelease A\nwait 1");
    const bool isLit = CellOf(Hero().itemGrabber()->Cursor()->Target()) == CellOf(machine);
    lit += isLit;
    Play("press K\nwait 60");
    EXPECT_EQ(CellOf(crate->Position()) == CellOf(machine), isLit);
    Destroy(crate->GetTransform());
    game.Step();
  }
  EXPECT_GT(lit, 3);
}

TEST_F(HeroHandsTest, WhoSlidesTowardsAMachineAsTheyPressPutsDownWhereTheMarkWas) {
  Enter();
  const Vector3 machine = Cell(7, 7);
  AddMill(machine);
  int lit = 0;
  for (float way = 4.6f; way < 7; way += 0.1f) {
    SCOPED_TRACE(way);
    Hero().Warp(Cell(2, 2));
    const auto crate = PickUpCrate();
    Hero().Warp(machine + Vector3(-way, 0, 1.6f));
    Play("hold D\nwait 4\nrelease D\nwait 1");
    const Vector2Int marked = CellOf(Hero().itemGrabber()->Cursor()->Target());
    lit += marked == CellOf(machine);
    Play("press K\nwait 60");
    EXPECT_EQ(CellOf(crate->Position()), marked);
    Destroy(crate->GetTransform());
    game.Step();
  }
  EXPECT_GT(lit, 3);
}

TEST_F(HeroHandsTest, StaysAtTheMachineThatTakesWhatIsCarried) {
  Enter();
  AssetStore::Current().AddTemplate("Machine", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true },
    "GrabableAbsorber": { "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  Copy(AssetStore::Load<SceneObject>("Machine"), {.position = Cell(8, 8)});
  for (const bool carries : {false, true}) {
    if (carries) PickUpCrate();
    Hero().Warp(Cell(8, 8) + Vector3(-3, 0, 1));
    Play("wait 10\nhold D\nwait 60");
    EXPECT_EQ(Hero().Position().x < Cell(8, 8).x, carries);
    Play("release D\nwait 20");
  }
}

// Repairing

TEST_F(HeroHandsTest, RepairsWhileTheButtonIsHeld) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [16.5, 0.5, 14.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  int steps = 0;
  leak.onChanelling = [&](Callback<void()> done) {
    if (++steps == 60) done();
  };
  Play("hold K\nwait 30");
  EXPECT_EQ(State(), "Channeling");
  Play("release K\nwait 4");
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(leak.isInteracted);
  Play("hold K\nwait 30");
  Hero().ExternalStagger();
  EXPECT_EQ(State(), "Staggered");
  Play("wait 180\nrelease K");
  EXPECT_EQ(steps, 60) << "a blow only interrupts it";
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroHandsTest, WhoHasLetGoOfARepairCanGoOnWithItFromThere) {
  Enter();
  for (const auto& [before, hole, after] :
       {std::tuple("hold A\nhold S\nwait 12\nrelease A", Vector3(2.7f, 0, -2.8f), "release S\nwait 20\nrelease K"),
        {"hold D\nhold S\nwait 12\nrelease D\nrelease S", Vector3(5.3f, 0, -1.8f),
         "wait 20\nrelease K\nwait 20\nhold D\nwait 3\nrelease D"}}) {
    SCOPED_TRACE(before);
    Hero().Warp(Cell(5, 5));
    Play(before);
    const Ref<SceneObject> breach =
        Copy(AssetStore::Load<SceneObject>("Stage/Hazards/Breach"), {.position = Hero().Position() + hole});
    Play("hold K\nwait 20");
    EXPECT_EQ(State(), "Channeling");
    Play(after);
    Play("wait 20");
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(Hero().GetNearestGrabable(), breach->Find<GrabInteractible>());
    Play("hold K\nwait 20");
    EXPECT_EQ(State(), "Channeling");
    Play("release K\nwait 20");
    Destroy(breach);
  }
}

TEST_F(HeroHandsTest, LiftsScrapOffAHolePutsItBesideAndMends) {
  Enter(1, R"({ "template": "Stage/Hazards/Breach", "name": "Hole", "position": [16.5, 0, 13.5] },
              { "template": "Crate", "name": "Scrap", "components": { "GrabableComponent": { "_priority": 1 } } })");
  SceneObject& scrap = game.Get<SceneObject>("Scrap");
  for (const float aside : {-0.1f, 0.1f}) {  // from the hole's middle
    scrap.SetPosition(Cell(5, 4) + Vector3(0, 0, aside));
    Hero().SetDirection({aside, -1});
    game.Step(5);
    Press("K");
    EXPECT_TRUE(Hero().IsHoldingItem());
    Press("K");
    const Vector2Int cell = CellOf(scrap.Position());
    EXPECT_EQ(std::abs(cell.x - 5), 1);
    EXPECT_EQ(cell.y, 4);
    Play("hold K\nwait 30");
    EXPECT_EQ(State(), "Channeling");
    Play("release K\nwait 60");
  }
}

TEST_F(HeroHandsTest, APunchAtABoarderInterruptsWhatTheHandsAreAt) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [14, 0.5, 16.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } },
         { "name": "Foe", "layer": "Enemy", "position": [18.5, 1, 16.5], "components": { "BoxCollider": {}, "DamageableComponent": {} } })");
  int blows = 0, steps = 0;
  game.Get<DamageableComponent>("Foe").SetOnDamage([&] { ++blows; });
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  leak.onChanelling = [&](Callback<void()> done) {
    if (++steps == 60) done();
  };
  Hero().SetDirection(Vector2(-1, 0));
  Play("hold K\nwait 30\npress J\nwait 10");
  EXPECT_EQ(blows, 1);
  EXPECT_LT(steps, 60);
  for (int frame = 0; frame < 100 && steps < 60; ++frame) game.Step();
  EXPECT_EQ(steps, 60) << "the held button goes on with it";
  Play("press J\nwait 10\nrelease K\nwait 30");
  EXPECT_EQ(blows, 2) << "right after the repair";

  Hero().SetDirection(Vector2(0, 1));
  Crate(Hero().Position() + Vector3(0, 0, 2));
  leak.SetEnabled(false);
  Play("press K\nwait 3\npress J");
  game.StepSeconds(1);
  EXPECT_EQ(blows, 3) << "it was lifted just then";
  EXPECT_FALSE(Hero().IsHoldingItem());
  Hero().SetDirection(Vector2(0, 1));
  Play("press K\nwait 30\npress L\nwait 10\npress J");
  game.StepSeconds(1);
  EXPECT_EQ(blows, 3) << "it threw the piece";
  EXPECT_FALSE(Hero().IsHoldingItem());
  Crate(Hero().Position() + Vector3(0, 0, 2));
  game.Get<SceneObject>("Foe").SetPosition({30, 1, 30});
  Hero().SetDirection(Vector2(0, 1));
  Play("press K\nwait 3\npress J");
  game.StepSeconds(1);
  EXPECT_TRUE(Hero().IsHoldingItem()) << "nobody is there to strike at";
}

TEST_F(HeroHandsTest, OnePressPutsDownWhatIsCarriedAndWorksTheLeverAhead) {
  Enter(
      1,
      R"({ "name": "Lever", "position": [30, 1, 30], "components": { "BoxCollider": {}, "DamageableComponent": {} } })");
  int blows = 0;
  game.Get<DamageableComponent>("Lever").SetOnDamage([&] { ++blows; });
  const Vector3 lever = Hero().Position() + Vector3(2, 1, 2);
  for (const bool isThere : {false, true}) {
    Hero().SetDirection(Vector2(0, 1));
    Crate(Hero().Position() + Vector3(0, 0, 2));
    Play("press K\nwait 40");
    ASSERT_TRUE(Hero().IsHoldingItem());
    if (isThere) game.Get<SceneObject>("Lever").SetPosition(lever);
    Play("press J\nwait 60");
    EXPECT_FALSE(Hero().IsHoldingItem());
    EXPECT_EQ(blows, isThere);
  }
}

// Signs at things

TEST_F(HeroHandsTest, WhatAThingIsGoodForIsToldWithoutHidingScrapOrHeroes) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Props/Toadstool", "position": [16.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 3));
  const auto scrap = Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 5)});
  game.Step(20);
  const SceneObject& tag = *game.Get<SceneObject>("Toadstool").FindChild("Name tag");
  const SceneObject& sign = *tag.FindChild("Sign");
  EXPECT_EQ(sign.FindChild("Text")->Find<Label>()->GetText(), GameTextManager::GetText("Toadstool-use"));
  const auto isShown = [&] { return sign.IsActiveInHierarchy() && tag.Find<CanvasGroup>()->alpha == 1; };
  EXPECT_TRUE(isShown());
  const auto hides = [&](const Vector3& place) {
    return sign.Find<Rectangle>()->ContainsScreenPoint(Camera::Main()->WorldToScreenPoint(place + Vector3::Up()).XY());
  };
  EXPECT_FALSE(hides(scrap->Position()));
  for (const Vector3& place : {Cell(4, 5), Cell(6, 5), Cell(4, 3), Cell(5, 3), Cell(6, 3)}) {
    Hero().Warp(place);
    game.Step(10);
    EXPECT_TRUE(isShown());
    EXPECT_FALSE(hides(Hero().Position())) << place.x << " " << place.z;
    EXPECT_FALSE(hides(scrap->Position()));
  }

  AssetStore::Current().AddTemplate("Bat", R"({ "components": { "Danger": {} }, "children": [
    { "name": "Body", "position": [0, 4, 0], "components": { "SpriteRenderer": { "sprite": "Enemy/Rigs/Bat" } } } ] })");
  const Ref<SceneObject> bat = Copy(AssetStore::Load<SceneObject>("Bat"));
  for (float way = -4; way <= 4; way += 0.5f) {
    bat->SetPosition(Cell(5, 4) + Vector3(way, 0, -2));
    game.Step(10);
    EXPECT_FALSE(isShown() && hides(bat->Position() + Vector3(0, 3.5f, 0))) << way;
  }
}

TEST_F(HeroHandsTest, OfTwoThingsBesideAHeroOneIsToldOfAfterTheOther) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Props/Toadstool", "position": [13.5, 0, 13.5] },
              { "template": "Props/Scarecrow", "position": [19.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 4));
  const auto isTold = [&](const char* thing) {
    const Ref<SceneObject> tag = game.Get<SceneObject>(thing).FindChild("Name tag");
    return tag->FindChild("Sign")->IsActiveInHierarchy() && tag->Find<CanvasGroup>()->alpha == 1;
  };
  bool wasTold[2] = {};
  for (int step = 0; step < 60; ++step) {
    game.Step(10);
    const bool toadstool = isTold("Toadstool"), scarecrow = isTold("Scarecrow");
    EXPECT_FALSE(toadstool && scarecrow);
    wasTold[0] |= toadstool;
    wasTold[1] |= scarecrow;
  }
  EXPECT_TRUE(wasTold[0] && wasTold[1]);
}

TEST_F(HeroHandsTest, ASpawnerTellsWhoeverHasNoScrapNearThemToPunchIt) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Tank/ScrapSpawner", "name": "Spawner", "position": [4.5, 0, 13.5] },
              { "template": "Props/Scarecrow", "position": [25.5, 0, 13.5] })");
  const std::string text = GameTextManager::GetText("Spawner-use");
  Hero().Warp(Cell(5, 4));
  const Ref<GrabableComponent> scrap = Scrap(0, {3, 0, -3});
  game.StepSeconds(2);
  EXPECT_FALSE(Shows(text));
  Destroy(&scrap->GetObject());
  game.StepSeconds(0.5f);
  EXPECT_FALSE(Shows(text)) << "the next piece may be on its way";
  game.StepSeconds(1);
  EXPECT_TRUE(Shows(text));
  game.Get<ProjectileCrafter>("Spawner").SetMaximumSpawn(0);
  game.Step(2);
  EXPECT_FALSE(Shows(text)) << "it sleeps";
  game.Get<ProjectileCrafter>("Spawner").SetMaximumSpawn(9);
  game.Step(2);
  EXPECT_TRUE(Shows(text));
  Hero().Warp(Cell(7, 4));
  game.StepSeconds(0.5f);
  EXPECT_FALSE(Shows(text)) << "the scarecrow's sign is to be read there";
}

TEST_F(HeroHandsTest, ABrokenBeltTellsWhatToDo) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Belts/Belt", "position": [16.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 3));
  game.Step(20);
  EXPECT_FALSE(Shows(GameTextManager::GetText("Broken belt-use")));
  game.Get<PipeView>("Belt").SetBreakVisual(true, false);
  game.Step(20);
  EXPECT_TRUE(Shows(GameTextManager::GetText("Broken belt-use")));
}

}  // namespace
}  // namespace gearlock

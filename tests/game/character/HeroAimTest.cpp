#include "engine/input/VirtualGamepad.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/aim/PointPing.h"
#include "game/character/aim/ThrowLimitGridView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/game/character/HeroYard.h"

namespace gearlock {
namespace {

struct HeroAimTest : HeroYard {};

TEST_F(HeroAimTest, TheTargetStepsWithinRangeAndTheItemLandsOnIt) {
  struct Case {
    const char* keys;
    Vector2Int lands;
  };
  Enter();
  Tuning().defaultThrowDistance = 1;
  AddEffect("Throw Distance Addition", 1.9);
  for (const Case& c : {Case{"hold D\nwait 60\nrelease D", {7, 5}},
                        {"hold D\nhold W\nwait 60\nrelease D\nrelease W", {6, 6}},
                        {"hold A\nwait 4\nrelease A", {4, 5}},
                        {"press D\nwait 10\nhold D\nhold S\nwait 30\nrelease D\nrelease S", {7, 5}}}) {
    const auto crate = PickUpCrate();
    Press("L", 0.2f);
    Play(c.keys);
    EXPECT_EQ(Hero().animator()->StateName(), "aim");
    Press("J", 2);
    EXPECT_EQ(State(), "Idle") << c.keys;
    EXPECT_EQ(crate->Position(), Cell(c.lands.x, c.lands.y)) << c.keys;
    EXPECT_EQ(CellOf(Hero().Position()), Vector2Int(5, 5));
    Destroy(crate->GetTransform());
  }
}

TEST_F(HeroAimTest, AGamepadSteersItsOwnHeroAloneThroughAWholeThrow) {
  Enter(2);
  VirtualGamepad pad;
  game.Step(2);
  Input::Current().GetPlayer(1)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  const auto tilt = [&](float x, float y, int frames) {
    pad.SetAxis("leftx", x);
    pad.SetAxis("lefty", y);
    game.Step(frames);
  };
  const auto tap = [&](const char* button) {
    pad.SetButton(button, true);
    game.Step(2);
    pad.SetButton(button, false);
    game.StepSeconds(1.5f);
  };
  tilt(Tuning().ignoredInput / 2, 0, 20);
  EXPECT_EQ(Hero(2).GetVelocity(), Vector3());
  tilt(-0.7f, -0.7f, 20);
  EXPECT_NEAR(Hero(2).GetVelocity().Length(), Tuning().moveVelocity, 0.01f);
  tilt(0, 0, 20);
  EXPECT_EQ(CellOf(Hero(1).Position()), Vector2Int(5, 5));

  const auto crate = Crate(Hero(2).Position() + Vector3(-1.4f, 0, -1.4f));
  tap("a");
  tap("b");
  tilt(1, 0, 60);
  tilt(0, 0, 1);
  tap("x");
  EXPECT_EQ(CellOf(crate->Position()), CellOf(Hero(2).Position()) + Vector2Int(Tuning().defaultThrowDistance, 0));
}

TEST_F(HeroAimTest, WhereTwoHoldScrapTheSignsTellWhoseTheRecyclerTakes) {
  EnterBesideARecycler(2);
  const SceneObject& machine = ScrapAbsorber::GetNearestActiveAbsorber({})->GetObject();
  Hero(1).Warp(machine.Position() + Vector3(0, 0, -3));
  for (const auto& [first, second, isFirstTaken] :
       {std::tuple(3, 0, false), {3, 3, false}, {0, 0, true}, {0, 1, true}}) {
    const Ref<GrabableComponent> pieces[] = {Scrap(first, {}), Scrap(second, {})};
    for (const int player : {1, 2}) Hero(player).itemGrabber()->GrabItem(pieces[player - 1]);
    game.Step(2);
    const auto isMisfit = [](const Ref<GrabableComponent>& piece) {
      return piece->GetObject().FindChild("Look/Misfit")->IsActiveInHierarchy();
    };
    EXPECT_EQ(isMisfit(pieces[0]), !isFirstTaken) << first << second;
    EXPECT_EQ(isMisfit(pieces[1]), second == 3) << first << second;
    const Ref<SpriteRenderer> arrow = machine.FindChild("Wanted/Arrow")->Find<SpriteRenderer>();
    EXPECT_EQ(arrow->GetObject().IsActiveInHierarchy(), second != 3) << first << second;
    if (second != 3) EXPECT_EQ(arrow->GetColor(), isFirstTaken ? Color::White() : Hero(2).CharacterColor()) << first;
    for (const auto& piece : pieces) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroAimTest, WhoIsJustBeatenToTheRecyclerKeepsTheirPiece) {
  EnterBesideARecycler();
  const Vector3 recycler = ScrapAbsorber::GetNearestActiveAbsorber({})->Position();
  for (const bool isThrow : {false, true}) {
    Hero().Warp(recycler + Vector3(-3, 0, 0));
    Play("hold D\nwait 4\nrelease D\nwait 10");
    const auto piece = Scrap(0, {}), friends = Scrap(0, {0, 0, 9});
    Hero().itemGrabber()->GrabItem(piece);
    game.Step(10);
    if (isThrow) Play("press L\nwait 10\npress D\nwait 10");
    friends->TossToPosition(recycler);
    Play("wait 5\npress K\nwait 10");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), piece) << isThrow;
    game.StepSeconds(0.5f);
    Play("press K\nwait 30");
    EXPECT_FALSE(Hero().IsHoldingItem()) << "but who insists may make trash " << isThrow;
    game.StepSeconds(1);
    LoadData<ScrapColorQueue>("Variable/Tank Battle/ProjectileScrapSet_OnQueue")->Clear();
  }
}

TEST_F(HeroAimTest, AfterAThrowTheStickThatSteeredItMovesTheHeroLaterThanANewPush) {
  Enter();
  Tuning().itemThrowRecoveryDuration = 1;
  for (const auto& [keys, isFree] :
       {std::pair("hold D\nwait 20\npress K\nwait 30", false), {"press K\nwait 10\nhold D\nwait 20", true}}) {
    PickUpCrate();
    Press("L", 0.2f);
    const float start = Hero().Position().x;
    Play(keys);
    EXPECT_EQ(Hero().Position().x > start + 1, isFree);
    Play("release D\nwait 60");
  }
}

TEST_F(HeroAimTest, ATapOnThrowWhileTheHandsReachForAnItemAimsWithIt) {
  Enter();
  PickUpCrate();
  Press("K", 0.5f);
  ASSERT_EQ(State(), "Idle");
  Play("press K\nwait 3\npress L\nwait 40");
  EXPECT_EQ(State(), "Throwing");
  Press("L", 0.5f);
  EXPECT_EQ(State(), "IdleCarrying") << "it aims once";
}

TEST_F(HeroAimTest, CancellingWithTheButtonHeldDoesNotAimAgain) {
  Enter();
  PickUpCrate();
  Press("L");
  EXPECT_EQ(SceneManager::FindAll<ThrowLimitGridView>().IsEmpty(), false);
  Play("hold L\nwait 60");
  EXPECT_EQ(State(), "IdleCarrying");
  EXPECT_TRUE(SceneManager::FindAll<ThrowLimitGridView>().IsEmpty());
  Play("release L\nwait 2");
  Press("L");
  EXPECT_EQ(State(), "Throwing");
}

// Whoever answers the question about a lost gamepad does it with the button that throws.
TEST_F(HeroAimTest, ThrowsNothingWhileAControllerIsMissingNorByTheButtonThatGoesOn) {
  Enter();
  PickUpCrate();
  BoolVariable& isMissing = *PauseExtension::GetIsControllerDisconnectedVariable();
  isMissing.SetValue(true);
  Play("hold L\nwait 5");
  EXPECT_EQ(State(), "IdleCarrying");
  isMissing.SetValue(false);
  Play("wait 5\nrelease L\nwait 5");
  EXPECT_EQ(State(), "IdleCarrying");
  Press("L");
  EXPECT_EQ(State(), "Throwing");
}

TEST_F(HeroAimTest, AFingerAimsWithinRangeAndTheThrowButtonConfirms) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Tank/Recycler", "position": [10.5, 0, 16.5] })");
  Tuning().defaultThrowDistance = 3;
  const auto crate = PickUpCrate();
  const auto touch = [&](int x, int y, float height = 0) {
    const int top = RenderSystem::Current().ScreenSize().y;
    const Vector3 point = Camera::Main()->WorldToScreenPoint(Cell(x, y) + Vector3::Up() * height);
    Play(fmt::format("touch {} {}\nwait 20\nlift\nwait 2", RoundToInt(point.x), RoundToInt(top - point.y)));
  };
  const auto tap = [&](const char* button) {
    Controller& drawn = *Input::Current().Controllers(ControllerType::Custom).First();
    for (const float value : {1.0f, 0.0f}) {
      drawn.SetElement(drawn.FindElement(button), value);
      game.StepSeconds(0.8f);
    }
  };
  touch(5, 5);  // the first touch brings the drawn gamepad
  tap("Throw");
  tap("Action");
  EXPECT_EQ(State(), "IdleCarrying");
  tap("Throw");
  touch(4, 6);
  touch(8, 7);  // too far
  tap("Throw");
  EXPECT_EQ(crate->Position(), Cell(4, 6));

  PickUpCrate();
  tap("Throw");
  const auto target = [&] { return CellOf(Hero().itemGrabber()->Cursor()->Target()); };
  touch(3, 5, 2.3f);  // the recycler's mouth, which hides the cell behind
  EXPECT_EQ(target(), Vector2Int(3, 5));
}

TEST_F(HeroAimTest, AThrowsTargetFollowsTheEdgeOfItsReachAndIsDrawnToTheRecycler) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 16.5] },
              { "template": "Belts/StaticBelt", "position": [25.5, 0, 22.5] })");
  const auto aimFrom = [&](Vector2Int cell, const std::string& keys) {
    Hero().Warp(Cell(cell.x, cell.y));
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    Hero().itemGrabber()->GrabItem(scrap);
    game.Step(10);
    Press("L", 0.2f);
    Play(keys);
    const Vector2Int target = CellOf(Hero().itemGrabber()->Cursor()->Target());
    Press("L", 0.5f);
    Destroy(scrap->GetTransform());
    game.Step(10);
    return target;
  };
  struct Case {
    int range;
    Vector2Int from;
    const char* keys;
    Vector2Int target;
  };
  const char* right = "hold D\nwait 27\nrelease D";
  for (const Case& c :
       {Case{6, {5, 4}, right, {8, 5}},                                    // past it, and it rests there
        {6, {5, 5}, right, {8, 5}},                                        // straight to it
        {3, {5, 4}, right, {8, 5}},                                        // a cell out of reach
        {2, {5, 4}, right, {8, 5}},                                        // two cells
        {1, {5, 4}, right, {6, 4}},                                        // too far
        {1, {5, 5}, right, {8, 5}},                                        // straight to it from two cells too far
        {6, {5, 3}, right, {10, 3}},                                       // two rows aside
        {6, {5, 7}, right, {8, 5}},                                        // where a belt lies
        {6, {5, 5}, "press D\nwait 7\npress D", {8, 5}},                   // a cell short
        {6, {5, 3}, "press D\nwait 7\npress D\nwait 7\npress W", {8, 5}},  // and slantwise
        {6, {5, 3}, "press D\nwait 7\npress D\nwait 7\npress W\nwait 20\npress D\nwait 20\npress W", {8, 5}},
        {6, {5, 5}, "press D\nwait 7\npress D\nwait 7\npress D", {8, 5}},
        {6, {5, 5}, "press D\nwait 7\npress D\nwait 7\npress D\nwait 20\npress D", {9, 5}},
        {3, {6, 2}, "hold D\nwait 20\nrelease D\nwait 3\npress W", {8, 3}},  // not yet
        {3, {6, 2}, "hold D\nwait 20\nrelease D\nwait 3\nhold W\nwait 20\nrelease W", {8, 5}},
        {6, {5, 5}, "hold D\nwait 3\npress K\nwait 2\nrelease D", {8, 5}},      // thrown on the way there
        {6, {6, 4}, "hold D\nhold W\nwait 14\nrelease D\nrelease W", {8, 5}},   // behind its mouth
        {6, {9, 2}, "hold A\nhold W\nwait 16\nrelease A\nrelease W", {8, 5}},   // slantwise past its corner
        {6, {5, 4}, "hold D\nwait 27\nrelease D\nwait 3\npress S", {8, 4}},     // beside it on purpose
        {3, {2, 2}, "hold D\nwait 27\nrelease D\nwait 3\npress W", {4, 3}},     // along the edge
        {3, {2, 2}, "press W\nwait 8\nhold D\nwait 40\nrelease D", {4, 3}}}) {  // not back to the row
    SCOPED_TRACE(fmt::format("range {} from {} {}", c.range, c.from.x, c.from.y));
    Tuning().defaultThrowDistance = c.range;
    EXPECT_EQ(aimFrom(c.from, c.keys), c.target);
  }
}

TEST_F(HeroAimTest, WhatTheRecyclerCallsForIsNotThrownOntoABeltOnTheWayThere) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [28.5, 0, 16.5] },
              { "template": "Belts/StaticBelt", "position": [19.5, 0, 16.5] },
              { "template": "Belts/StaticBelt", "position": [13.5, 0, 16.5] })");
  for (const bool isOnTheWay : {false, true}) {
    Hero().Warp(Cell(5, 5));
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    Hero().itemGrabber()->GrabItem(scrap);
    game.Step(10);
    Press("L", 0.2f);
    Play(isOnTheWay ? "press D\nwait 10" : "press A\nwait 10");
    ASSERT_EQ(CellOf(Hero().itemGrabber()->Cursor()->Target()), Vector2Int(isOnTheWay ? 6 : 4, 5));
    Press("J", 2);
    EXPECT_EQ(!scrap, isOnTheWay);
  }
}

TEST_F(HeroAimTest, AutoAimStartsOnARecyclerWithinRange) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 16.5] })");
  BattleEffectVariable::Get()->AddEffectBool("test", "Throw Auto Aim", true);
  PickUpCrate();
  for (const auto& [range, target] : {std::pair{1, Vector2Int(8, 5)}, {0, {5, 5}}}) {
    Tuning().defaultThrowDistance = range;
    Press("L");
    EXPECT_EQ(CellOf(SceneManager::FindByName("Cell")->Position()), target);
    Press("L");
  }
}

TEST_F(HeroAimTest, TheRangeIsOutlinedWhereANeighbourIsOutOfIt) {
  const auto tile =
      Copy(AssetStore::Load<SceneObject>("Character/Prefab_Character_Cursor"))->FindBelow<ThrowLimitGridView>(true);
  const Ref<SceneObject> corner = tile->GetObject().FindChild("NorthEast");
  struct Case {
    List<Vector2Int> inRange;
    std::string sprite;
    float turn;
  };
  for (const Case& c : {Case{{{0, 0}}, "RangeCorner", 0},
                        {{{0, 0}, {1, 0}}, "RangeEdge", 0},
                        {{{0, 0}, {0, 1}}, "RangeEdge", 270},
                        {{{0, 0}, {0, 1}, {1, 0}}, "RangeNotch", 0}}) {
    tile->SetIndicator({}, c.inRange);
    EXPECT_EQ(corner->Find<SpriteRenderer>()->GetSprite()->Name(), c.sprite);
    EXPECT_NEAR(corner->LocalEulerAngles().z, c.turn, 0.01f);
  }
  tile->SetIndicator({}, {{1, 0}});
  EXPECT_FALSE(corner->IsActiveSelf());
}

TEST_F(HeroAimTest, AimingAndPointingEndWhereThePlayerLosesTheHero) {
  Enter();
  for (const bool isCarrying : {true, false}) {
    const Ref<GrabableComponent> crate = isCarrying ? PickUpCrate() : nullptr;
    Press(isCarrying ? "L" : "H", 0.2f);
    EXPECT_EQ(State(), isCarrying ? "Throwing" : "Pointing");
    Hero().ToggleInput(false);
    Press("J");
    EXPECT_EQ(State(), isCarrying ? "IdleCarrying" : "Idle");
    EXPECT_EQ(Hero().IsHoldingItem(), isCarrying);
    EXPECT_TRUE(SceneManager::FindAll<PointPing>().IsEmpty());
    Hero().ToggleInput(true);
    if (crate) Destroy(crate->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroAimTest, AHitEndsTheAimAlsoWhileInvulnerable) {
  Enter();
  bool isAiming = false;
  GameplayExtension::GetPlayerThrowAimTrigger(1)->RegisterOnRaise(
      Callback<void(bool)>([&](bool value) { isAiming = value; }));
  for (const bool isInvulnerable : {false, true}) {
    const auto crate = PickUpCrate();
    Press("L");
    EXPECT_TRUE(isAiming);
    Hero().Health().isInvulnerable = isInvulnerable;
    EXPECT_EQ(Hero().TryGetDamaged(1), isInvulnerable ? DamageHitInfo::ignored : DamageHitInfo::success);
    game.StepSeconds(2);
    EXPECT_FALSE(isAiming);
    EXPECT_FALSE(Hero().IsHoldingItem());
    EXPECT_TRUE(Hero().itemGrabber()->autoUpdateGridindicator);
    EXPECT_EQ(State(), "Idle");
    Destroy(crate->GetTransform());
  }
}

TEST_F(HeroAimTest, AnItemThatIsDestroyedInTheHandEndsTheAim) {
  Enter();
  const Ref<GrabableComponent> crate = PickUpCrate();
  bool holds = true;
  Hero().itemGrabber()->OnHoldItem += [&](bool isHolding) { holds = isHolding; };
  Press("L");
  Destroy(&crate->GetObject());
  game.Step(3);
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(holds);
}

TEST_F(HeroAimTest, ASlamDunkFeedsTheRecyclerAndTheHeroHopsOff) {
  Enter(1, R"({ "name": "Recycler", "position": [25.5, 0, 16.5], "components": { "BoxCollider": { "size": [2, 2, 2] },
    "StageInvalidLandingPos": {},
    "GrabableAbsorber": { "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  int absorbed = 0;
  game.Get<GrabableAbsorber>("Recycler").onAbsorbGrabable += [&](Ref<GrabableComponent>) { ++absorbed; };
  BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true);
  PickUpCrate();
  Press("L");
  for (int i = 0; i < 3; ++i) Press("D", 0.2f);
  Press("J", 0.2f);
  EXPECT_EQ(State(), "SlamDunk");
  EXPECT_GT(Hero().Position().y, 1);
  game.StepSeconds(3);
  EXPECT_EQ(absorbed, 1);
  EXPECT_EQ(State(), "Idle");
  EXPECT_NEAR(Distance(Hero().Position(), Cell(8, 5)), 3.6f, 0.8f);
  Play("hold W\nwait 5\nrelease W");
  EXPECT_GT(Hero().GetVelocity().z, 1);
}

TEST_F(HeroAimTest, PointingReachesTheWholeFloorAndLeavesAPing) {
  Enter(1, R"({ "template": "Pools/GlobalPool" })");
  Press("H");
  Play("hold D\nhold S\nwait 90\nrelease D\nrelease S");
  EXPECT_TRUE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());
  Press("H");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(11, 0));
  const Ref<ParticleSystem> number =
      Hero().CurrentActivePing()->GetObject().FindChild("Rings")->FindChild("Number")->Find<ParticleSystem>();
  EXPECT_EQ(number->sprite->Name(), "Player1");
  EXPECT_EQ(number->ParticleCount(), 1);
  Press("L");
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());

  Press("H");
  Press("K");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(5, 5));
  EXPECT_EQ(State(), "Idle");
}

}  // namespace
}  // namespace gearlock

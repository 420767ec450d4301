/*
 * Plays scripted input against a small scene and checks how a hero aims a carried crate, throws
 * it, cancels, or points at the floor. Typically a test enters the yard, adjusts the range or the
 * effects, picks up a crate and then sends keys, stick, button or touch input while frames are
 * stepped. Results are read back as state names, as grid cells and from the cursor objects in the
 * scene. The hero starts in cell (5, 5), and the expected targets are counted from there. With the
 * keyboard, L opens the aim and J throws, while H starts pointing.
 */
#include "engine/input/VirtualGamepad.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
#include "game/character/aim/PointPing.h"
#include "game/character/aim/ThrowLimitGridView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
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
  // The addition of 1.9 to a distance of 1 must give a reach of two cells, not three: holding D
  // for 60 frames ends at (7, 5), although there is time for more steps.
  AddEffect("Throw Distance Addition", 1.9);
  // The third case holds A for four frames, which must count as a single step. In the last, one
  // press reaches (6, 5); a diagonal step from there would be (7, 4), two across and one down and
  // so out of range, and the target is expected to slide to (7, 5) instead.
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
    // Aiming uses the movement keys, so this makes sure they moved the target and not the hero. It
    // also keeps (5, 5) valid as the origin of the next case.
    EXPECT_EQ(CellOf(Hero().Position()), Vector2Int(5, 5));
    Destroy(crate->GetTransform());
  }
}

TEST_F(HeroAimTest, AGamepadSteersItsOwnHeroAloneThroughAWholeThrow) {
  Enter(2);
  VirtualGamepad pad;
  game.Step(2);
  // Players count from 0 here and heroes from 1, so GetPlayer(1) steers Hero(2). The frames
  // stepped before this give the new pad time to be listed, as First() needs a joystick to be
  // there.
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
    // The long wait after the release lets the pick-up or the throw play out before the next
    // input.
    game.StepSeconds(1.5f);
  };
  // Half of the ignored input must give a velocity of exactly zero, not merely a slow walk.
  tilt(Tuning().ignoredInput / 2, 0, 20);
  EXPECT_EQ(Hero(2).Movement().GetVelocity(), Vector3());
  tilt(-0.7f, -0.7f, 20);
  EXPECT_NEAR(Hero(2).Movement().GetVelocity().Length(), Tuning().moveVelocity, 0.01f);
  tilt(0, 0, 20);
  EXPECT_EQ(CellOf(Hero(1).Position()), Vector2Int(5, 5));

  const auto crate = Crate(Hero(2).Position() + Vector3(-1.4f, 0, -1.4f));
  tap("a");
  tap("b");
  tilt(1, 0, 60);
  // The stick is centred for a frame before the throw, and the target has to stay at the limit it
  // reached.
  tilt(0, 0, 1);
  tap("x");
  EXPECT_EQ(CellOf(crate->Position()), CellOf(Hero(2).Position()) + Vector2Int(Tuning().defaultThrowDistance, 0));
}

TEST_F(HeroAimTest, CancellingWithTheButtonHeldDoesNotAimAgain) {
  Enter();
  PickUpCrate();
  Press("L");
  EXPECT_EQ(SceneManager::FindAll<ThrowLimitGridView>().IsEmpty(), false);
  // This press cancels the aim opened above. The button stays down for 60 frames, long enough for
  // a repeated reading of it to open the aim again; only a release followed by a new press may do
  // that.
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
  // The button is still down when the flag clears, so these frames show that a press begun during
  // the interruption is not taken up afterwards.
  Play("wait 5\nrelease L\nwait 5");
  EXPECT_EQ(State(), "IdleCarrying");
  Press("L");
  EXPECT_EQ(State(), "Throwing");
}

TEST_F(HeroAimTest, AFingerAimsWithinRangeAndTheThrowButtonConfirms) {
  // Cells are 3 units wide with their centre at 1.5, so cell 5 lies at 5 * 3 + 1.5 = 16.5. The
  // camera looks down at 45 degrees from a height of 30, which puts its centre at z = -13.5 + 30 =
  // 16.5, right on the hero's cell.
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } })");
  Tuning().defaultThrowDistance = 3;
  const auto crate = PickUpCrate();
  const auto touch = [&](int x, int y) {
    const int top = RenderSystem::Current().ScreenSize().y;
    const Vector3 point = Camera::Main()->WorldToScreenPoint(Cell(x, y));
    // Screen points count y from the bottom and touches from the top, hence the subtraction.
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
  // Cell (8, 7) is three across and two up from the hero, beyond the range of 3. The touch is
  // refused rather than clamped, so the target stays on (4, 6).
  touch(8, 7);  // too far
  tap("Throw");
  EXPECT_EQ(crate->Position(), Cell(4, 6));
}

TEST_F(HeroAimTest, AutoAimStartsOnARecyclerWithinRange) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 16.5] })");
  BattleEffectVariable::Get()->AddEffectBool("test", "Throw Auto Aim", true);
  PickUpCrate();
  // The recycler at x = 25.5 stands in cell (8, 5), three cells away. A range of 3 starts the aim
  // on it, while a range of 2 falls back to the hero's own cell.
  for (const auto& [range, target] : {std::pair{3, Vector2Int(8, 5)}, {2, {5, 5}}}) {
    Tuning().defaultThrowDistance = range;
    Press("L");
    EXPECT_EQ(CellOf(SceneManager::FindByName("Cell")->Position()), target);
    // Pressing L again cancels the aim and keeps the crate in hand, so one pick-up serves both
    // rounds.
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
  // The north-east corner depends on the cells to the east, (1, 0), and north, (0, 1). With
  // neither in range it is an outer corner, and with one of them a straight edge, turned by 270
  // degrees when the open side is east. With both in range but (1, 1) missing, only a notch
  // remains.
  for (const Case& c : {Case{{{0, 0}}, "RangeCorner", 0},
                        {{{0, 0}, {1, 0}}, "RangeEdge", 0},
                        {{{0, 0}, {0, 1}}, "RangeEdge", 270},
                        {{{0, 0}, {0, 1}, {1, 0}}, "RangeNotch", 0}}) {
    tile->SetIndicator({}, c.inRange);
    EXPECT_EQ(corner->Find<SpriteRenderer>()->GetSprite()->Name(), c.sprite);
    EXPECT_NEAR(corner->LocalEulerAngles().z, c.turn, 0.01f);
  }
  // The tile's own cell is not in the list here, so its corner is hidden even though a neighbour
  // is in range.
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
    // With input switched off, the button that would confirm must neither throw the crate nor
    // leave a ping.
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
    // An ignored hit costs no health, yet it must still end the aim and knock the crate out of the
    // hand, just like one that counts.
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
  // Starts as true so that only a raised event can make the last check pass.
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
  const auto fed = PickUpCrate();
  Press("L");
  // Three single presses walk the target from (5, 5) to the recycler in (8, 5).
  for (int i = 0; i < 3; ++i) Press("D", 0.2f);
  Press("J", 0.2f);
  EXPECT_EQ(State(), "SlamDunk");
  EXPECT_GT(Hero().Position().y, 1);
  game.StepSeconds(3);
  EXPECT_EQ(absorbed, 1);
  EXPECT_EQ(State(), "Idle");
  // The hero must come down beside the recycler, between 2.8 and 4.4 units from its centre, and
  // not stay on top of it. The walk that follows shows that control has returned.
  EXPECT_NEAR(Distance(Hero().Position(), Cell(8, 5)), 3.6f, 0.8f);
  Play("hold W\nwait 5\nrelease W");
  EXPECT_GT(Hero().Movement().GetVelocity().z, 1);

  Destroy(fed->GetTransform());
  game.Get<GrabableAbsorber>("Recycler").acceptedGrabable.Clear();
  PickUpCrate();
  // Starts the jump directly, without aiming. With nothing accepted any more the hero still lets
  // go of the crate, but the count stays at 1.
  Hero().SlamDunkTo(Cell(8, 5));
  game.StepSeconds(3);
  EXPECT_FALSE(Hero().IsHoldingItem());
  EXPECT_EQ(absorbed, 1) << "only what it accepts";
}

TEST_F(HeroAimTest, PointingReachesTheWholeFloorAndLeavesAPing) {
  Enter(1, R"({ "template": "Pools/GlobalPool" })");
  Press("H");
  // From (5, 5) the corner (11, 0) is six steps right but only five down, so the target has to go
  // on sideways after reaching the bottom row.
  Play("hold D\nhold S\nwait 90\nrelease D\nrelease S");
  EXPECT_TRUE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());
  Press("H");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(11, 0));
  Press("L");
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());

  Press("H");
  // Unlike H, which confirms a chosen cell, K pings the hero's own cell at once and leaves the
  // pointing state open.
  Press("K");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(5, 5));
  EXPECT_EQ(State(), "Pointing");
}

}  // namespace
}  // namespace gearlock

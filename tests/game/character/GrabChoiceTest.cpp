/*
 * Checks which thing the hero means to grab: the one that gets the mark while they stand, run or
 * turn, and the one they get when they press. Each test lays pieces round the hero, plays keys
 * frame by frame and compares GetNearestGrabable, the marked SeenItem or the held item. The hero
 * starts at Cell(5, 5) and looks towards -z, so ahead is -z and their right is -x; S runs that
 * way, W back, A to -x and D to +x. Offsets given to Scrap count from Cell(5, 5). With a recycler,
 * scrap of type 0 fits a recipe and type 3 doesn't.
 */
#include "engine/input/VirtualGamepad.h"
#include "engine/physics/Collider.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/hud/BeltGap.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "tests/game/character/HeroYard.h"
#include "tests/support/Keys.h"

namespace gearlock {
namespace {

struct GrabChoiceTest : HeroYard {};

// Distance alone doesn't decide. In the first case the slantwise crate is 2.4 away and the one
// straight ahead 2.6, and the further one is meant. What lies beside or behind is taken when there
// is nothing better.
TEST_F(GrabChoiceTest, TakesWhatIsMeant) {
  Enter();
  struct Case {
    const char* what;
    std::vector<Vector2> crates;  // from the hero: to the right, and ahead
    int meant;                    // the place in that list, or none
  };
  for (const Case& each : {Case{"straight ahead rather than slantwise", {{1.5f, 1.9f}, {0, 2.6f}}, 1},
                           {"in the next cell rather than at the elbow", {{1.9f, 0.3f}, {0, 2.6f}}, 1},
                           {"two cells ahead rather than at the elbow", {{1.9f, 0.3f}, {0, 4.1f}}, 1},
                           {"two cells ahead rather than slantwise", {{1.5f, 1.9f}, {0, 4.1f}}, 1},
                           {"ahead rather than a whole cell aside", {{3, 1.2f}, {0.5f, 4.1f}}, 1},
                           {"in the next cell rather than underfoot", {{0, 2.5f}, {0, -0.5f}}, 0},
                           {"underfoot", {{0, 0.3f}}, 0},
                           {"in front rather than at the heels", {{0, -1}, {1.5f, 2.9f}}, 1},
                           {"at the heels", {{0, -1}}, 0},
                           {"at the side", {{-1, -0.6f}}, 0},
                           {"in the next cell behind, for want of anything else", {{1.9f, -1.2f}}, 0},
                           {"half a step short", {{0.3f, 5}}, 0},
                           {"half a step short of one at the side", {{-3.2f, 0}}, 0},
                           {"nothing further behind", {{0, -3.4f}}, -1}}) {
    std::vector<Ref<GrabableComponent>> crates;
    // Both parts are negated because the hero looks towards -z, which puts their right at -x.
    for (const Vector2& place : each.crates) crates.push_back(Crate(Cell(5, 5) + Vector3(-place.x, 0, -place.y)));
    game.Step(2);
    const Ref<GrabInteractible> meant = each.meant < 0 ? nullptr : crates[each.meant];
    EXPECT_TRUE(Hero().GetNearestGrabable() == meant) << each.what;
    // The crates have to be gone before the next case, where they would compete with the new ones.
    for (const Ref<GrabableComponent>& crate : crates) crate->Absorbed();
    game.Step(2);
  }
}

// The first two marked pieces lie underfoot and 32 degrees aside, and they keep the mark from a
// new piece 4.2 straight ahead. The third, at 48 degrees, loses it.
TEST_F(GrabChoiceTest, WhileTheHeroStandsOnlyWhatTurnsUpStraightAheadTakesTheMark) {
  EnterBesideARecycler();
  for (const auto& [marked, isAside] : {std::pair(Vector3(0.2f, 0, 0.2f), false),
                                        {Vector3(-1.2f, 0, -1.9f), false},
                                        {Vector3(-1.9f, 0, -1.7f), true}}) {
    const auto seen = Scrap(0, marked);
    game.Step(30);
    const auto inReachNow = Scrap(1, {0, 0, -4.2f});
    game.Step(20);
    EXPECT_EQ(Hero().controller_->SeenItem(), isAside ? inReachNow : seen) << marked.x;
    // A piece that lands only 2.8 ahead takes the mark in all three rounds.
    const auto landing = Scrap(1, {0, 3, -2.8f});
    landing->TossToPosition(Cell(5, 5) + Vector3(0, 0, -2.8f));
    game.StepSeconds(1);
    EXPECT_EQ(Hero().controller_->SeenItem(), landing) << marked.x;
    for (const auto& piece : {seen, inReachNow, landing}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

// The crate behind is the nearer one, 1.7 away against 3.4, and must not win at the moment the
// hero stops running.
TEST_F(GrabChoiceTest, LettingGoOfTheStickGivesNoMarkToWhatLiesBehind) {
  Enter();
  Play("hold S\nwait 10");
  const Vector3 stand = Hero().Position();
  Crate(stand + Vector3(-0.3f, 0, 1.7f));
  const auto falling = Crate(stand + Vector3(0, 2, -2.8f));
  game.Step();
  ASSERT_EQ(Hero().controller_->SeenItem(), falling);
  Play("release S\nwait 2");
  EXPECT_EQ(Hero().controller_->SeenItem(), falling);
}

// Stopping can move the mark within a few frames, too late for the player to react. A press
// shortly after the change must still give what was marked before it.
TEST_F(GrabChoiceTest, WhoPressesAsTheyComeToAStopGetsWhatWasMarkedJustBefore) {
  Enter();
  int changes = 0;
  for (const Vector3& other : {Vector3(-2.5f, 0, -1), Vector3(2.5f, 0, -1.5f), Vector3(2, 0, -2)})
    for (float ahead = 0; ahead < 1.5f; ahead += 0.25f) {
      Hero().Warp(Cell(5, 7));
      Play("hold S\nwait 8");
      const Vector3 stand = Hero().Position();
      const Ref<GrabableComponent> crates[] = {Crate(stand + Vector3(0, 0, -ahead)), Crate(stand + other)};
      game.Step();
      const Ref<GrabInteractible> before = Hero().controller_->SeenItem();
      Play("release S");
      for (int frame = 0; frame < 9 && Hero().controller_->SeenItem() == before; ++frame) game.Step();
      if (before == crates[0] && Hero().controller_->SeenItem() == crates[1]) {
        ++changes;
        Play("wait 3\npress K\nwait 30");
        EXPECT_EQ(Hero().itemGrabber()->HeldItem(), before) << other.x << " " << ahead;
      }
      for (const Ref<GrabableComponent>& crate : crates) Destroy(crate->GetTransform());
      game.Step(30);
    }
  // Without one such change the test would have checked nothing.
  EXPECT_GT(changes, 0);
}

// In the first three cases the useful piece is a little or even clearly further off and still
// wins. In the last it lies 56 degrees aside while the useless one is straight ahead, and there
// the direction outweighs the recipe.
TEST_F(GrabChoiceTest, OfTwoPiecesThatLieAsNearTakesTheOneThatFitsARecipe) {
  EnterBesideARecycler();
  struct Case {
    Vector2 useful, useless;  // from the hero: to the right, and ahead
    bool takesUseful;
  };
  for (const Case& c : {Case{{-0.9f, 2.4f}, {0.8f, 2.3f}, true},
                        {{0.9f, 2.4f}, {-0.8f, 2.3f}, true},
                        {{3.7f, 2}, {-2.3f, 2}, true},
                        {{2.2f, 1.5f}, {0, 2.3f}, false}}) {
    const auto useless = Scrap(3, {-c.useless.x, 0, -c.useless.y}), useful = Scrap(0, {-c.useful.x, 0, -c.useful.y});
    game.Step(2);
    EXPECT_EQ(Hero().GetNearestGrabable(), c.takesUseful ? useful : useless) << c.useful.x;
    for (const Ref<GrabableComponent>& piece : {useful, useless}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

// A line of three belts runs past the hero, and a loose belt lies behind them at their side. A
// piece of the line is meant only while the line is reported broken.
TEST_F(GrabChoiceTest, WhoLaysALineAnewTakesThePieceThatTheyLookAt) {
  Enter(1, R"({ "template": "Belts/Dispenser", "position": [10.5, 0, 13.5] })");
  const auto side = [](const char* name) {
    return AssetStore::Load<ConnectibleDirection>(std::string("Game/Belts/") + name);
  };
  const auto belt = [&](const Vector3& place) {
    const auto piece = Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"), {.position = place});
    // Open to the west and east, each belt joins its neighbours, which makes a line of the three.
    piece->Find<ConnectibleObject>()->ChangeState({{side("West")}, {side("East")}});
    return piece;
  };
  belt(Cell(4, 4));
  belt(Cell(6, 4));
  const auto ahead = belt(Cell(5, 4)), loose = belt(Cell(5, 5) + Vector3(1.9f, 0, 1.2f));
  const Vector3 stand = Hero().Position();
  for (const bool isBroken : {false, true}) {
    BeltGap::Warn(isBroken);
    // The hero is taken away and brought back so that the choice is made afresh, without the mark
    // of the last round.
    Hero().Warp(Cell(1, 1));
    game.Step(5);
    Hero().Warp(stand);
    game.Step(5);
    EXPECT_EQ(Hero().GetNearestGrabable(), isBroken ? ahead : loose) << isBroken;
  }

  // Whoever turns towards the loose piece at their side doesn't mean the line further ahead.
  Hero().Warp(ahead->Position() + Vector3(-1.2f, 0, 4));
  // The line is still reported broken here, so it is the turn towards the loose piece that has to
  // outweigh it.
  loose->SetPosition(Hero().Position() + Vector3(1.8f, 0, -1));
  Play("hold D\nwait 1\nrelease D\nwait 2\npress S\nwait 3");
  EXPECT_EQ(Hero().GetNearestGrabable(), loose);

  // Whoever runs up to a running line means what lies behind it.
  BeltGap::Warn(false);
  loose->SetPosition(Cell(1, 8));
  Hero().Warp(ahead->Position() + Vector3(0, 0, 3));
  // The crate lies 2.8 beyond the belt and thus further off than it, yet a running line must not
  // stand in for it.
  const auto behind = Crate(ahead->Position() + Vector3(0.3f, 0, -2.8f));
  Play("hold S\nwait 8");
  EXPECT_EQ(Hero().GetNearestGrabable(), behind);
}

// Both lie straight ahead, the crate at 2.6 and the scrap at 4.2. Needed scrap wins in spite of
// the distance; otherwise the nearer crate does.
TEST_F(GrabChoiceTest, ScrapComesBeforeWhatLiesNearerUnlessNoRecipeNeedsIt) {
  EnterBesideARecycler();
  for (const int type : {0, 3}) {
    const auto crate = Crate(Cell(5, 5) + Vector3(0, 0, -2.6f)), scrap = Scrap(type, {0, 0, -4.2f});
    game.Step(2);
    EXPECT_EQ(Hero().GetNearestGrabable(), type == 0 ? scrap : crate);
    for (const Ref<GrabableComponent>& thing : {crate, scrap}) Destroy(thing->GetTransform());
    game.Step(2);
  }
}

// The useless piece hangs close in front of the hero, the needed one lies several steps beyond it
// on the floor, and the further one is meant.
TEST_F(GrabChoiceTest, ScrapThatNoRecipeNeedsIsNotCaughtFromTheAir) {
  EnterBesideARecycler();
  Play("hold S\nwait 4\nrelease S\nwait 1");
  Scrap(3, {0, 2, -1.5f});
  const auto beyond = Scrap(0, {0.5f, 0, -5.6f});
  game.Step();
  EXPECT_EQ(Hero().GetNearestGrabable(), beyond);
}

// Nothing else is in reach, so a useless piece behind leaves the hero without a choice instead of
// being the last resort.
TEST_F(GrabChoiceTest, ScrapBehindTheHeroIsMeantOnlyIfARecipeNeedsIt) {
  EnterBesideARecycler();
  for (const int type : {0, 3}) {
    const auto behind = Scrap(type, {0.2f, 0, 2.5f});
    game.Step(20);
    EXPECT_EQ(Hero().GetNearestGrabable() == behind, type == 0);
    Destroy(behind->GetTransform());
    game.Step(2);
  }
}

// Two throws differ only in their target: the recycler itself, or a spot 3 beside it. Only the
// second may be marked on its way.
TEST_F(GrabChoiceTest, WhatAFriendThrowsIntoTheRecyclerIsNotCaughtFromTheAir) {
  EnterBesideARecycler();
  const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber({});
  recycler->AbsorbScrap(Scrap(1, {6, 0, 0}));
  Hero().Warp(recycler->Position() + Vector3(-3, 0, 0));
  Play("hold D\nwait 4\nrelease D\nwait 10");
  for (const bool isFed : {false, true}) {
    const auto piece = Scrap(0, {0, 0, 9});
    piece->TossToPosition(isFed ? recycler->Position() : recycler->Position() + Vector3(0, 0, -3));
    bool isMarked = false;
    // The loop also ends when the piece is gone, since the recycler may have taken it in. One
    // marked frame is enough to count.
    for (int frame = 0; frame < 60 && piece; ++frame, game.Step()) isMarked |= Hero().controller_->SeenItem() == piece;
    EXPECT_EQ(isMarked, !isFed);
    if (piece) Destroy(piece->GetTransform());
  }
}

// The scrap lies 45 degrees aside and about 3.3 away, against 3.7 straight ahead. It takes the
// mark within two frames although the hero stands still.
TEST_F(GrabChoiceTest, AnAnvilDoesNotKeepTheMarkFromScrapThatLiesAsNear) {
  EnterBesideARecycler();
  const auto anvil = Crate(Cell(5, 5) + Vector3(0, 0, -3.7f));
  game.Step(20);
  ASSERT_EQ(Hero().controller_->SeenItem(), anvil);
  const auto scrap = Scrap(0, {2.3f, 0, -2.3f});
  game.Step(2);
  EXPECT_EQ(Hero().controller_->SeenItem(), scrap);
}

// The pot is meant ahead and underfoot, but not 3 to the side or 1.2 away behind, where other
// pieces would be taken for want of anything better.
TEST_F(GrabChoiceTest, AToolIsMeantOnlyByWhoeverLooksAtItOrStandsOnIt) {
  Enter();
  for (const auto& [place, isMeant] : {std::pair(Vector3(0.5f, 0, -2.6f), true),
                                       {Vector3(0.2f, 0, 0.3f), true},
                                       {Vector3(-3, 0, -0.2f), false},
                                       {Vector3(0.7f, 0, 1), false}}) {
    const auto pot = Copy(AssetStore::Load<GrabableComponent>("Props/Pot"), {.position = Cell(5, 5) + place});
    game.Step(20);
    EXPECT_EQ(Hero().controller_->SeenItem() == pot, isMeant) << place.x;
    // It goes at once and not at the end of a frame, so two pots don't meet in the next round.
    DestroyNow(&pot->GetObject());
  }
}

// Useless scrap loses to many things, but not to a tool 4.8 ahead while the hero stands on it,
// even when it is a full step behind their middle.
TEST_F(GrabChoiceTest, WhoStandsOnAPieceMeansItRatherThanAToolFurtherOff) {
  EnterBesideARecycler();
  const auto useless = Scrap(3, {0.2f, 0, 0.3f});
  Copy(AssetStore::Load<GrabableComponent>("Tank/Anvil"), {.position = Cell(5, 5) + Vector3(0, 0, -4.8f)});
  for (const float behind : {0.3f, 1.0f}) {
    useless->SetPosition(Cell(5, 5) + Vector3(0.2f, 0, behind));
    game.Step(20);
    EXPECT_EQ(Hero().controller_->SeenItem(), useless) << behind;
  }
}

// The press comes just after the mark has moved, and here it must give the new piece. The short
// grace for the earlier mark doesn't hold when that one is useless and further off.
TEST_F(GrabChoiceTest, WhoWaitsForAPieceGetsItAtOnceRatherThanAUselessOneFurtherOff) {
  EnterBesideARecycler();
  const auto useless = Scrap(3, {0, 0, -4.8f});
  game.Step(40);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  const auto useful = Scrap(0, {0, 0, -2.5f});
  game.Step(5);
  ASSERT_EQ(Hero().controller_->SeenItem(), useful);
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), useful);
}

// The hero stands one cell to the right of both crates and moves along by one row. The mark has to
// follow the row although the old crate is still in reach. The first way comes a second time to
// show that earlier rounds leave no trace.
TEST_F(GrabChoiceTest, WhoStepsOverToTheNextRowMeansThePieceThere) {
  Enter();
  const auto above = Crate(Cell(4, 5)), below = Crate(Cell(4, 4));
  for (const bool isUp : {true, false, true}) {
    Hero().Warp(Cell(5, isUp ? 4 : 5));
    Play("hold A\nwait 1\nrelease A\nwait 20");
    ASSERT_EQ(Hero().controller_->SeenItem(), isUp ? below : above);
    Play(fmt::format("hold {0}\nwait 9\nrelease {0}\nhold A\nwait 2\nrelease A\nwait 10", isUp ? "W" : "S"));
    EXPECT_EQ(Hero().controller_->SeenItem(), isUp ? above : below) << Hero().Position().z - Cell(5, 4).z;
  }
}

// The crate at the side is just within reach at 2.2, the other needs a step at 5. Looking towards
// it decides.
TEST_F(GrabChoiceTest, WhatJustTouchesTheSideComesAfterWhatLiesAheadHalfAStepFurther) {
  Enter();
  Crate(Cell(5, 5) + Vector3(-2.2f, 0, 0));
  const auto ahead = Crate(Cell(5, 5) + Vector3(0, 0, 5));
  Play("hold W\nwait 1\nrelease W\nwait 20\npress K\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), ahead);
}

// A standing hero normally keeps their mark, but a useless piece has no such right: the needed one
// takes over within half a second.
TEST_F(GrabChoiceTest, APieceThatARecipeNeedsTakesTheMarkFromAUselessOneAlsoWhileTheHeroStands) {
  EnterBesideARecycler();
  const auto useless = Scrap(3, {0, 0, -2.8f});
  game.Step(20);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  const auto needed = Scrap(0, {0.4f, 0, -1.9f});
  game.StepSeconds(0.5f);
  EXPECT_EQ(Hero().controller_->SeenItem(), needed);

  // Nor does the one they stand on keep it.
  useless->SetPosition(Cell(5, 5));
  needed->SetPosition(Cell(1, 1));
  game.Step(20);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  // Even 4.6 away the needed piece wins against the one underfoot, and does so within two frames.
  needed->SetPosition(Cell(5, 5) + Vector3(0, 0, -4.6f));
  game.Step(2);
  EXPECT_EQ(Hero().controller_->SeenItem(), needed);

  // Nor do they get it because they have just run to it.
  needed->SetPosition(Cell(4, 4));
  Hero().Warp(Cell(6, 4) + Vector3(0, 0, 1));
  Play("hold S\nwait 5\nrelease S\nhold A\nwait 16\nrelease A\nwait 3");
  EXPECT_EQ(Hero().controller_->SeenItem(), needed) << Hero().Position().x - Cell(5, 4).x;

  // Nor does anything beside their way get it because a useless one is underfoot.
  Hero().Warp(Cell(8, 4));
  Play("hold A\nwait 8");
  const Vector3 stand = Hero().Position();
  // The useless piece lies just behind the running hero, the needed one 4.4 along their way, and a
  // crate aside at 2.7. Passing over the useless piece must not let the crate win.
  useless->SetPosition(stand + Vector3(-0.3f, 0, 0.7f));
  needed->SetPosition(stand + Vector3(-4.4f, 0, 0.5f));
  Crate(stand + Vector3(-1.8f, 0, -2));
  Play("release A\nwait 1");
  EXPECT_EQ(Hero().controller_->SeenItem(), needed);
}

// The piece passes through four heights above the same spot 2 ahead. Only on the floor does it
// win, and then in the very next frame.
TEST_F(GrabChoiceTest, WhatFliesByTakesNoMarkFromWhatLiesBehindAndWhatHasLandedStraightAheadDoes) {
  Enter();
  const auto atTheHeels = Crate(Cell(5, 5) + Vector3(-0.3f, 0, 1.9f));
  game.Step(20);
  const auto flying = Crate(Cell(5, 5) + Vector3(0, 4, -2));
  for (const float height : {4.0f, 2.0f, 1.0f, 0.0f}) {
    flying->SetPosition(Cell(5, 5) + Vector3(0, height, -2));
    game.Step();
    EXPECT_EQ(Hero().GetNearestGrabable(), height > 0 ? atTheHeels : flying) << height;
  }
}

// The mark has moved on to the other crate only because the first was lost. Pressing then must not
// give the other one: the hero gets nothing if a friend has the first, and the first itself if it
// still lies in reach.
TEST_F(GrabChoiceTest, WhoPressesJustAsTheMarkedPieceIsLostIsNotGivenAnother) {
  Enter(2);
  const auto other = Crate(Cell(5, 5) + Vector3(1.5f, 0, -1.8f));
  for (const bool isTaken : {true, false}) {  // by a friend, or pushed aside
    const auto marked = Crate(Cell(5, 5) + Vector3(0, 0, -2));
    Hero().SetDirection({isTaken ? 0.01f : -0.01f, -1});
    game.Step(20);
    ASSERT_EQ(Hero().controller_->SeenItem(), marked);
    if (isTaken)
      Hero(2).itemGrabber()->GrabItem(marked);
    else
      marked->SetPosition(Cell(5, 5) + Vector3(-3, 0, 1.6f));
    game.Step(6);
    ASSERT_EQ(Hero().controller_->SeenItem(), other);
    Press("K");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), isTaken ? nullptr : marked);
  }
}

// The counterpart to the grace after a change: a piece that lands ahead and has been marked for 4
// frames is what the player saw and pressed for, not the one marked before.
TEST_F(GrabChoiceTest, WhoPressesAsSoonAsAPieceThatLandsIsMarkedGetsIt) {
  EnterBesideARecycler();
  for (const Vector3& further : {Vector3(3.4f, 0, -0.5f), Vector3(4, 0, -3)}) {
    const auto seen = Scrap(0, further);
    game.Step(30);
    ASSERT_EQ(Hero().controller_->SeenItem(), seen);
    const auto landing = Scrap(1, {0.4f, 3, -2.8f});
    landing->TossToPosition(Cell(5, 5) + Vector3(0.4f, 0, -2.8f));
    while (Hero().controller_->SeenItem() != landing) game.Step();
    Play("wait 4\npress K\nwait 40");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), landing) << further.x;
    for (const Ref<GrabableComponent>& piece : {seen, landing}) Destroy(piece->GetTransform());
    game.Step(30);
  }
}

// The hero runs left, then up, and lets go of the keys one after the other. For the next 0 to 7
// frames a press must give the crate that was marked then, though the one behind lies nearer.
TEST_F(GrabChoiceTest, WhoLetsGoOfTheStickStillMeansWhatWasMarkedThen) {
  Enter();
  for (int rest = 0; rest < 8; ++rest) {
    Hero().Warp(Cell(7, 3));
    game.Step(30);
    // This is where the keys below will lead, so that the crates can lie there before the hero
    // arrives.
    const Vector3 end = Hero().Position() + Vector3(-7.5f, 0, 2);
    const auto behind = Crate(end + Vector3(0.9f, 0, -1.2f)), ahead = Crate(end + Vector3(1.1f, 0, 2.9f));
    Play("hold A\nwait 34\nhold W\nwait 10\nrelease A\nwait 4\nrelease W");
    ASSERT_EQ(Hero().controller_->SeenItem(), ahead);
    game.Step(rest);
    Play("press K\nwait 40");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), ahead) << rest;
    for (const Ref<GrabableComponent>& crate : {behind, ahead}) Destroy(crate->GetTransform());
    game.StepSeconds(0.5f);
  }
}

// The run is 10 to 19 frames long, so the hero stops at different places on or near the first
// crate. A tap to the left then has to mean the one that landed there during the run.
TEST_F(GrabChoiceTest, WhoTurnsFromThePieceUnderfootToOneThatHasJustLandedGetsThatOne) {
  Enter();
  for (int rest = 0; rest < 10; ++rest) {
    Hero().Warp(Cell(5, 5));
    game.Step(30);
    const auto underfoot = Crate(Cell(5, 4) + Vector3(0, 0, 0.2f)), landed = Crate(Cell(4, 4) + Vector3(0, 2, 0));
    game.Step(4);
    landed->SetPosition(Cell(4, 4));
    Play(fmt::format("hold S\nwait {}\nrelease S\nhold A\nwait 3\nrelease A\nwait 3", 10 + rest));
    Play("press K\nwait 40");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), landed) << rest;
    for (const Ref<GrabableComponent>& crate : {underfoot, landed}) Destroy(crate->GetTransform());
    game.StepSeconds(0.5f);
  }
}

// The keys point slantwise into the wall, but the hero can only slide along it. Where they really
// move counts, so the crate up the wall wins over the one at its foot.
TEST_F(GrabChoiceTest, WhoSlidesAlongAWallTakesWhatLiesThatWay) {
  Enter();
  Hero().Warp(Cell(0, 3));
  Play("hold A\nhold W\nwait 20");
  Crate(Hero().Position() + Vector3(-0.9f, 0, 0.3f));
  const auto ahead = Crate(Hero().Position() + Vector3(0.5f, 0, 2.8f));
  game.Step(2);
  EXPECT_EQ(Hero().GetNearestGrabable(), ahead);
}

// Here the stick points only 11 degrees off straight at the wall. The hero slides a little too,
// but the crate before the wall is meant, not the one further along.
TEST_F(GrabChoiceTest, WhoPushesAStickAlmostStraightAgainstAWallTakesWhatLiesBeforeIt) {
  Enter();
  VirtualGamepad pad;
  // The gamepad has to exist for some frames before the list of controllers is asked for it.
  game.Step(2);
  Input::Current().GetPlayer(0)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  Hero().Warp(Cell(0, 3));
  pad.SetAxis("leftx", -1);
  pad.SetAxis("lefty", 0.2f);
  game.Step(20);
  const auto ahead = Crate(Hero().Position() + Vector3(-0.9f, 0, 0.3f));
  Crate(Hero().Position() + Vector3(-0.9f, 0, 2));
  game.Step(2);
  EXPECT_EQ(Hero().GetNearestGrabable(), ahead);
}

TEST_F(GrabChoiceTest, WhoComesBackToWhatTheyLeftMeansItAgain) {
  Enter();
  Hero().Warp(Cell(1, 5));
  const auto left = Crate(Cell(1, 5) + Vector3(0, 0, -2));
  Play("wait 20\nhold D\nwait 100");
  const Vector3 place = Hero().Position();
  left->SetPosition(place + Vector3(3.5f, 0, 0));
  Crate(place + Vector3(0.8f, 0, 0.9f));
  game.Step(2);
  EXPECT_EQ(Hero().controller_->SeenItem(), left) << place.x;
}

// The press comes when the crate is still out of reach. It is remembered while the hero runs on
// and is carried out on arrival.
TEST_F(GrabChoiceTest, WhoPressesAMomentEarlyRunsOnAndTakesWhatTheyRunTo) {
  Enter();
  const auto crate = Crate(Cell(5, 5) + Vector3(6, 0, 0));
  Play("hold D\nwait 10\npress K\nwait 24\nrelease D\nwait 20");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
}

// The new crate lies on the way and nearer, 2.2 against 3.4, but it came down when the run had
// already begun. Once the hero has stopped and sets off again, it counts like any other.
TEST_F(GrabChoiceTest, WhoRunsToAPieceIsNotGivenTheOneThatJustDropsInFrontOfThem) {
  Enter();
  const auto aimedAt = Crate(Cell(5, 5) + Vector3(0, 0, -3.4f)), falling = Crate(Cell(5, 5) + Vector3(0, 2, -2.2f));
  Play("wait 5\nhold S\nwait 3");
  falling->SetPosition(Cell(5, 5) + Vector3(0, 0, -2.2f));
  Play("wait 3");
  EXPECT_EQ(Hero().GetNearestGrabable(), aimedAt);
  Hero().Warp(Cell(5, 5));
  Play("release S\nwait 20\nhold S\nwait 6");
  EXPECT_EQ(Hero().GetNearestGrabable(), falling);
}

// The piece lands 29 degrees off straight ahead and doesn't take the mark by itself. A tap of two
// frames in the direction that the hero already faces is enough, 0 to 21 frames after the landing.
TEST_F(GrabChoiceTest, WhoNudgesTheStickTowardsAPieceThatHasJustLandedAheadMeansIt) {
  EnterBesideARecycler();
  for (int rest = 0; rest < 24; rest += 3) {
    Hero().Warp(Cell(5, 5));
    Play("hold S\nwait 1\nrelease S\nwait 20");
    const Vector3 stand = Hero().Position();
    const auto beside = Scrap(0, stand - Cell(5, 5) + Vector3(2.3f, 0, -0.9f));
    game.Step(30);
    ASSERT_EQ(Hero().controller_->SeenItem(), beside);
    const auto landing = Scrap(1, stand - Cell(5, 5) + Vector3(-1.9f, 3, -3.4f));
    landing->TossToPosition(stand + Vector3(-1.9f, 0, -3.4f));
    while (landing->Find<AirborneComponent>()->IsEnabled()) game.Step();
    game.Step(rest);
    ASSERT_EQ(Hero().controller_->SeenItem(), beside);
    Play("hold S\nwait 2\nrelease S\nwait 8");
    EXPECT_EQ(Hero().controller_->SeenItem(), landing) << rest;
    for (const Ref<GrabableComponent>& piece : {beside, landing}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

// The press is remembered, and the hero then runs past a crate 2.6 to the side. The waiting press
// must not be spent on that one but last until the crate ahead.
TEST_F(GrabChoiceTest, WhoPressesAMomentEarlyIsNotGivenWhatLiesACellAside) {
  Enter();
  Crate(Cell(5, 5) + Vector3(2.6f, 0, 2.4f));
  const auto aimedAt = Crate(Cell(5, 5) + Vector3(0.4f, 0, 7));
  Play("hold W\nwait 12\npress K\nwait 30\nrelease W\nwait 20");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), aimedAt);
}

// The crate appears 3.7 aside after the run, and in some rounds it isn't marked. A press must then
// do nothing, since the player was shown nothing to take.
TEST_F(GrabChoiceTest, WhoPressesAsTheyStopIsNotGivenWhatLiesACellAsideUnmarked) {
  Enter();
  int presses = 0;
  for (int rest = 0; rest < 10; ++rest) {
    Hero().Warp(Cell(5, 7));
    Play("hold S\nwait 14\nrelease S");
    game.Step(rest);
    const auto aside = Crate(Hero().Position() + Vector3(-3.7f, 0, 0.5f));
    game.Step();
    if (!Hero().controller_->SeenItem()) {
      ++presses;
      Play("press K\nwait 40");
      EXPECT_FALSE(Hero().IsHoldingItem()) << rest;
    }
    // The item is let go in either case, so that each round begins with empty hands.
    Hero().itemGrabber()->ReleaseItem();
    Destroy(aside->GetTransform());
    game.Step(30);
  }
  // At least one round must have come without a mark, or nothing was tested.
  EXPECT_GT(presses, 0);
}

// The turn and the press fall together, so the press still belongs to the mark that the player
// saw, not to the crate in the new direction. The marked one is only 2.2 away and stays in reach.
TEST_F(GrabChoiceTest, TakesWhatIsMarkedAlsoInTurningAwayAtThePress) {
  Enter();
  const auto marked = Crate(Cell(5, 5) + Vector3(0, 0, -2.2f));
  Crate(Cell(5, 5) + Vector3(2, 0, 0));
  game.Step(5);
  Play("hold D\npress K\nwait 3\nrelease D\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), marked);
}

// The meant crate lies 5 ahead and needs a step, while the other hangs in the air closer by.
// Neither the mark nor the step towards the crate may be drawn to the one above.
TEST_F(GrabChoiceTest, WhoPressesHalfAStepShortOfAPieceGetsItRatherThanOneThatFalls) {
  Enter();
  const auto meant = Crate(Cell(5, 5) + Vector3(0.3f, 0, -5)), falling = Crate(Cell(5, 5) + Vector3(0, 3, -1));
  game.Step(2);
  falling->SetPosition(Cell(5, 5) + Vector3(0, 9, -1));
  Play("press S\nwait 2");
  EXPECT_EQ(Hero().controller_->SeenItem(), meant);
  Play("press K\nwait 30");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), meant);
}

// The hero faces left. The first three places are 4.2 to 5 away, beyond the arm's length of 3.7,
// so the grab includes a step. The fourth lies behind them and the fifth is 5.7 away, and neither
// is offered.
TEST_F(GrabChoiceTest, StepsUpToAPieceThatLiesSlantwiseAheadAndPutsItBackThere) {
  constexpr float kArmsLength = 3.7f;
  Enter();
  const Vector3 stand = Cell(5, 5);
  const auto piece = Crate(stand);
  for (const auto& [way, isOffered] : {std::pair(Vector3(-2.4f, 0, 4.1f), true),
                                       {Vector3(-2.9f, 0, -3.1f), true},
                                       {Vector3(-5, 0, 0), true},
                                       {Vector3(2.9f, 0, 3.1f), false},
                                       {Vector3(-3.6f, 0, 4.4f), false}}) {
    SCOPED_TRACE(fmt::format("{} aside, {} up", way.x, way.z));
    Hero().Warp(stand);
    piece->SetPosition(stand + way);
    Play("hold A\nwait 2\nrelease A\nwait 20");
    EXPECT_EQ(Hero().controller_->SeenItem() == piece, isOffered);
    Press("K");
    EXPECT_EQ(Hero().IsHoldingItem(), isOffered);
    // With nothing in hand there is nothing to put back, and another press would only disturb the
    // next round.
    if (!isOffered) continue;
    EXPECT_LT(Distance(Hero().Position(), stand + way), kArmsLength);
    Press("K");
    // The hero has moved towards the piece, and yet a second press puts it back into the cell that
    // it came from.
    EXPECT_EQ(CellOf(piece), CellOf(stand + way));
  }
}

// Both crates lie to the upper left, the marked one at 1.4 and the other at 3. Turning upwards
// without leaving the spot has to move the choice to the further one.
TEST_F(GrabChoiceTest, WhoTurnsInPlaceMeansAnotherPieceThanTheMarkedOne) {
  Enter();
  const auto atTheElbow = Crate(Cell(5, 5) + Vector3(-1, 0, 1)), above = Crate(Cell(5, 5) + Vector3(-0.9f, 0, 2.9f));
  Play("press A\nwait 20");
  ASSERT_EQ(Hero().controller_->SeenItem(), atTheElbow);
  Play("hold W\nwait 4\nrelease W\nwait 8\npress K\nwait 30");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), above);
}

// The first crate lies from 0.6 behind to 1.1 ahead of the hero in the direction of the tap, the
// second 3 beyond it. Three frames of D are too short to reach the next cell, but they show the
// intention.
TEST_F(GrabChoiceTest, ATapTowardsTheNextCellMeansThePieceThereAndNotTheOneUnderfoot) {
  Enter();
  for (const float ahead : {-0.6f, 0.0f, 0.5f, 1.1f}) {
    Hero().Warp(Cell(5, 5));
    Play("press S\nwait 20");
    const Vector3 underfoot = Hero().Position() + Vector3(ahead, 0, 0);
    const Ref<GrabableComponent> crates[] = {Crate(underfoot), Crate(underfoot + Vector3(3, 0, 0))};
    game.Step(20);
    ASSERT_EQ(Hero().controller_->SeenItem(), crates[0]);
    Play("hold D\nwait 3\nrelease D\nwait 12");
    EXPECT_EQ(Hero().controller_->SeenItem(), crates[1]) << ahead;
    for (const Ref<GrabableComponent>& crate : crates) Destroy(crate->GetTransform());
    game.Step(2);
  }
}

// The hero moves 8 frames upwards across the hole, towards useless scrap 3 further on. The hole
// keeps the mark, so that small steps during the work don't turn it into lifting trash.
TEST_F(GrabChoiceTest, WhoeverShiftsAboutOnAHoleStillMendsItRatherThanLiftTrash) {
  EnterBesideARecycler();
  AssetStore::Current().AddTemplate("Leak", R"({ "components": {
    "BoxCollider": { "isTrigger": true, "size": [2, 0.4, 2] }, "ChannelableComponent": {} } })");
  const Vector3 place = Hero().Position() + Vector3(0.4f, 0, 1.1f);
  const auto leak = Copy(AssetStore::Load<SceneObject>("Leak"), {.position = place});
  Scrap(3, {0.4f, 0, 4.1f});
  game.Step(20);
  Play("hold W\nwait 8\nrelease W\nwait 12");
  EXPECT_EQ(Hero().controller_->SeenItem(), leak->Find<GrabInteractible>()) << Hero().Position().z - place.z;
}

// Here the hero has turned away one frame before the press, and the first crate, 3.6 behind them,
// is beyond their reach. The grace for the marked piece ends there, and the new direction decides.
TEST_F(GrabChoiceTest, WhoTurnsToAPieceAtThePressGetsItRatherThanOneThatIsNowOutOfReach) {
  Enter();
  Crate(Cell(5, 5) + Vector3(0, 0, -3.6f));
  const auto meant = Crate(Cell(5, 5) + Vector3(0, 0, 2.4f));
  game.Step(5);
  Play("hold W\nwait 1\npress K\nwait 3\nrelease W\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), meant);
}

// A frame lasts 1/20 s here, so the hero covers a long way in each. The keys are set directly,
// because the length of the frames has to be passed to Step.
TEST_F(GrabChoiceTest, WhoRunsPastTheMarkedPieceGetsItEvenWhenFramesAreLong) {
  Enter();
  const auto passed = Crate(Cell(5, 5) + Vector3(2.6f, 0, -1));
  Crate(Cell(5, 5) + Vector3(8, 0, 0));
  const auto run = [&](int frames) { game.Step(frames, 1 / 20.0f); };
  SetKeyDown(KeyCode::D, true);
  run(8);
  ASSERT_EQ(Hero().controller_->SeenItem(), passed);
  SetKeyDown(KeyCode::K, true);
  run(1);
  // The press has to hold on to the piece marked before the step, since after it the piece isn't
  // among those in front any more.
  EXPECT_FALSE(Hero().GetGrabableInFront().Contains(passed)) << "the step has led past it";
  run(20);
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), passed);
}

// The nearer crate arrives second and gets the mark only when the hero turns a little. The highest
// priority then wins over both, though it lies furthest off.
TEST_F(GrabChoiceTest, SeesTheNearestOfTheHighestPriorityAndKeepsToItWhileStanding) {
  Enter(1, R"({ "template": "Crate", "name": "Dear", "active": false, "position": [16.5, 0, 13.5],
                "components": { "GrabableComponent": { "_priority": 5 } } })");
  std::vector<bool> told;
  GameplayExtension::GetPlayerSeenItemTrigger(1)->RegisterOnRaise(
      Callback<void(bool)>([&](bool sees) { told.push_back(sees); }));
  const auto far = Crate(Cell(5, 5) + Vector3(0, 0, -2.5f));
  game.Step(5);
  const auto near = Crate(Cell(5, 5) + Vector3(0, 0, -1.5f));
  game.Step(5);
  EXPECT_EQ(Hero().GetNearestGrabable(), far);
  Hero().SetDirection(Vector2(0.1f, -1).Normalized());
  game.Step(5);
  EXPECT_EQ(Hero().GetNearestGrabable(), near);
  game.Get<SceneObject>("Dear").SetActive(true);
  Hero().SetDirection({0, -1});
  game.Step(5);
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem()->Name(), "Dear");
  // One true for each of the three marks in turn, and a false when the hands are full.
  EXPECT_EQ(told, std::vector({true, true, true, false}));
}

// The hole is 3.9 straight ahead, the crate 2.1 away but mostly aside, and the hole is meant.
TEST_F(GrabChoiceTest, AHoleStraightAheadIsMeantRatherThanAPieceAside) {
  Enter(1, R"({ "name": "Leak", "position": [16.5, 0.5, 20.4], "components": {
    "BoxCollider": { "isTrigger": true, "size": [2, 0.4, 2] }, "ChannelableComponent": {} } })");
  Hero().SetDirection(Vector2(0, 1));
  const auto crate = Crate(Hero().Position() + Vector3(-1.9f, 0, 1));
  game.Step(30);
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  EXPECT_EQ(Hero().GetNearestGrabable(), &leak);

  // The crate is hidden so that only the hole is left to choose in what follows.
  crate->SetActive(false);
  leak.SetPosition(Hero().Position() + Vector3(0, 0, 5.2f));
  AssetStore::Current().AddTemplate("Planter", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true } } })");
  // The planter blocks the way at half the distance. A hole at 5.2 needs a step, so it may be
  // offered only if the hero can walk there.
  const auto planter =
      Copy(AssetStore::Load<SceneObject>("Planter"), {.position = Hero().Position() + Vector3(0, 0, 2.5f)});
  game.Step(30);
  EXPECT_FALSE(Hero().GetNearestGrabable()) << "something is in the way";
  planter->SetActive(false);
  game.Step(30);
  Play("hold K\nwait 30");
  EXPECT_TRUE(leak.IsCurrentlyInteracted()) << "half a step too far";
  EXPECT_LT(Distance(leak.Position(), Hero().Position()), 4);

  Play("release K\nwait 30");
  // The hole now lies 6.5 away on the diagonal. That is more than a step can bridge, although the
  // hero looks straight at it.
  leak.SetPosition(Hero().Position() + Vector3(4.6f, 0, 4.6f));
  Hero().SetDirection(Vector2(1, 1).Normalized());
  game.Step(30);
  EXPECT_FALSE(Hero().GetNearestGrabable()) << "no press would reach it";
}

// The hero looks up at the crate, and the blow turns them round, so that the crate is behind them.
// While they stand, the mark and the press still belong to it, 3 frames or 50 after the blow.
TEST_F(GrabChoiceTest, WhatIsMarkedBeforeABlowThatTurnsTheHeroStaysSoWhileTheyStand) {
  Enter(1, kDummy);
  struct Case {
    const char* script;
    bool isOneBehind, takesMarked;
  };
  for (const Case& each : {Case{"press J\nwait 50\npress K", false, true},
                           {"press J\nwait 12\npress K", false, true},
                           {"press J\nwait 3\npress K", false, true},
                           {"press J\nwait 50\npress K", true, false},
                           {"press J\nwait 50\nhold S\nwait 2\nrelease S\nwait 2\npress K", false, false}}) {
    SCOPED_TRACE(each.script);
    Hero().Warp(Cell(5, 5));
    Hero().SetDirection({0, 1});
    const auto marked = Crate(Cell(5, 5) + Vector3(1.6f, 0, 2.8f));
    // A crate that now lies in front of the turned hero ends this, and so does a step of their own
    // in the last case.
    const auto behind = each.isOneBehind ? Crate(Cell(5, 5) + Vector3(0, 0, -3)) : nullptr;
    game.Step(30);
    ASSERT_EQ(Hero().controller_->SeenItem(), marked);
    Play(each.script);
    game.StepSeconds(1);
    EXPECT_LT(Hero().direction.y, 0) << "the blow has turned the hero";
    EXPECT_EQ(Hero().itemGrabber()->HeldItem() == marked, each.takesMarked);
    for (const Ref<GrabableComponent>& crate : {marked, behind})
      if (crate) Destroy(crate->GetTransform());
    game.StepSeconds(1);
  }

  Hero().SetDirection({0, 1});
  const auto kickedAway = Crate(Hero().Position() + Vector3(1.6f, 0, 2.8f));
  Play("wait 30\npress J\nwait 30");
  ASSERT_EQ(Hero().controller_->SeenItem(), kickedAway);
  // The crate is moved to 5 away and behind the hero's back. The mark isn't kept for a piece that
  // has gone from its place.
  kickedAway->SetPosition(Hero().Position() + Vector3(-3, 0, 4));
  game.Step(2);
  EXPECT_FALSE(Hero().controller_->SeenItem());
}

// The crate lies between two heroes who both choose it. Every indicator stands at its place of
// mark, also when it is raised by 0.8, but just one of them shows its ring.
TEST_F(GrabChoiceTest, TheRingIsRoundWhatTheHandsWouldTakeAtAnyHeight) {
  Enter(2);
  Hero(2).Warp(Cell(5, 3));
  for (const float height : {0.0f, 0.8f}) {
    const Ref<GrabableComponent> crate = Crate(Cell(5, 4) + Vector3(0, height, 0));
    game.Step(5);
    int rings = 0;
    for (const auto& mark : SceneManager::FindAll<GrabableIndicator>()) {
      EXPECT_EQ(mark->Position(), crate->PlaceOfMark());
      rings += mark->FindBelow<SpriteRenderer>()->IsEnabled();
    }
    EXPECT_EQ(rings, 1) << "both see it, but one ring is enough";
    Destroy(&crate->GetObject());
  }
}

// The scrap lies under the hero, who would hide it. The object "Through" borrows its sprite and
// its exact place, and drops the sprite when the choice is a crate instead.
TEST_F(GrabChoiceTest, TheScrapThatTheHandsWouldTakeShowsThroughTheHero) {
  Enter();
  const auto scrap =
      Copy(AssetStore::Load<ProjectileScrapController>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 5)});
  game.Step(5);
  const SpriteRenderer& copy = *game.Get<SceneObject>("Through").Find<SpriteRenderer>();
  EXPECT_TRUE(copy.GetSprite());
  EXPECT_EQ(copy.GetSprite(), scrap->Picture()->GetSprite());
  EXPECT_EQ(copy.Position(), scrap->Picture()->Position());
  Destroy(&scrap->GetObject());
  Crate(Cell(5, 5));
  game.Step(5);
  EXPECT_FALSE(copy.GetSprite());
}

}  // namespace
}  // namespace gearlock

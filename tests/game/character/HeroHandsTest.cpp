/*
 * Checks what a hero's hands do: lifting, putting down on the grid, catching what flies in, and
 * holding a button to repair. K serves for taking, dropping and channelling, so the effect of a
 * press depends on what is held and what lies ahead. The hero enters at x 16.5, z 16.5, the centre
 * of cell (5, 5), facing negative z. Cells are 3 units wide and cell n is centred at 3n + 1.5,
 * which turns the raw coordinates into cells.
 */
#include "game/character/CharacterHands.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "tests/game/character/HeroYard.h"

namespace gearlock {
namespace {

using HeroHandsTest = HeroYard;

// Lifting and putting down

TEST_F(HeroHandsTest, PicksUpCarriesAndPutsDownOnTheCellAhead) {
  Enter();
  Press("K");
  EXPECT_EQ(State(), "Idle");
  const auto crate = PickUpCrate();
  Play("hold D\nwait 30\nrelease D\nwait 20");
  EXPECT_LT(Distance(crate->Position().XZ(), Hero().Position().XZ()), 0.1f);
  EXPECT_GT(crate->Position().y, 2);
  // The walk to the right leaves the hero facing positive x, so the cell is looked up on that
  // side. The exact comparison below requires the crate to snap to its place, not just to land
  // nearby.
  const Vector2Int ahead = CellOf(Hero().Position() + Vector3(Tuning().snapDropDistance, 0, 0));
  Press("K");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(crate->Position(), Cell(ahead.x, ahead.y));
}

TEST_F(HeroHandsTest, TakesTheNearestOfWhatMattersMostInFront) {
  const auto thing = [](const char* name, const Vector2& way, int priority) {
    return fmt::format(R"({{ "template": "Crate", "name": "{}", "position": [{}, 0, {}],
      "components": {{ "GrabableComponent": {{ "_priority": {} }} }} }})",
                       name, 16.5f + way.x, 16.5f + way.y, priority);
  };
  // Priority outranks distance: Urgent, 3.4 units away, goes before Near at 1.7. Among equals the
  // nearer wins, Far at 3.4 before Farther at 3.7. Behind is left out in spite of its 9.
  Enter(1, thing("Far", {-1.2f, -3.2f}, 2) + "," + thing("Near", {0.6f, -1.6f}, 2) + "," +
               thing("Farther", {0, -3.7f}, 2) + "," + thing("Urgent", {1.2f, -3.2f}, 5) + "," +
               thing("Behind", {0, 2}, 9));
  std::string taken;
  for (int i = 0; i < 5; ++i) {
    Press("K");
    const Ref<GrabableComponent> item = Hero().itemGrabber()->HeldItem();
    taken += (item ? item->Name() : "nothing") + " ";
    // Destroying the item empties the hands, so the next K takes again instead of putting down.
    if (item) Destroy(item->GetTransform());
    game.Step(5);
  }
  EXPECT_EQ(taken, "Urgent Near Far Farther nothing ");
}

TEST_F(HeroHandsTest, ALongLeapBeforeDoesNotCarryTheHeroOffAsTheyPutSomethingDown) {
  Enter();
  PickUpCrate();
  Hero().isMoveOnItemGrabDrop = true;
  // This direction has length 9. A drop that used the length as the way to move would carry the
  // hero far beyond the 1.5 units allowed below.
  Hero().SetDirection({0, -9});  // as far as the leap went
  const Vector3 before = Hero().Position();
  Press("K");
  EXPECT_FALSE(Hero().IsHoldingItem());
  EXPECT_LT(Distance(Hero().Position(), before), 1.5f);
}

TEST_F(HeroHandsTest, ARefusedDropKeepsTheItemAndSlamsWhatIsThereOnce) {
  Enter(1, kDummy);
  CountHits();
  PickUpCrate();
  Press("K");
  EXPECT_EQ(State(), "IdleCarrying");
  // Braces make a single entry of value 10, so a second slam would fail the comparison.
  EXPECT_EQ(hits, std::vector{10});
}

TEST_F(HeroHandsTest, AnItemIsNotPutDownBeyondTheEdgeOfTheFloor) {
  Enter();
  PickUpCrate();
  Hero().Warp({16.5f, 0, 1});  // facing the void
  Press("K");
  EXPECT_EQ(State(), "IdleCarrying");
}

TEST_F(HeroHandsTest, FullHandsTakeNothingElse) {
  Enter();
  const auto held = PickUpCrate(), other = Crate(Cell(5, 4));
  // Called directly, because K with full hands would put the held crate down instead.
  Hero().Hands().GrabNearestItem(other);  // decided before something was caught
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), held);
  EXPECT_FALSE(other->isInteracted);
}

TEST_F(HeroHandsTest, TakesNothingInPassingAndCatchesWhatFalls) {
  Enter();
  const Vector3 start = Hero().Position();
  for (const char* kind : {"ProjectileScrap/BasicScrap", "ProjectileScrap/HeavyScrap", "Tank/Anvil", "Props/Toadstool",
                           "Props/Whirligig"}) {
    SCOPED_TRACE(kind);
    Hero().Warp(start);
    const auto item = Copy(AssetStore::Load<GrabableComponent>(kind), {.position = start + Vector3::Right() * 3});
    game.Step(5);
    Play("hold D\nwait 60\nrelease D\nwait 5");
    EXPECT_GT(Hero().Position().x, start.x + 3);
    EXPECT_FALSE(Hero().IsHoldingItem());
    // Harmful things are not caught: CatchesNothingThatASpawnerThrowsOut leaves this flag alone
    // and the scrap goes past the hands.
    item->SetHarmful(false);
    Hero().Warp(Cell(9, 5) + Vector3::Right() * 1.1f);  // at the far side of the cell
    item->TossToPosition(Cell(9, 5));
    game.StepSeconds(2, 0.1f);  // long frames, too, end in the hands
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), item);
    // The next kind needs empty hands, or the check after its walk would find this item still
    // held.
    Destroy(&item->GetObject());
    game.Step(2);
  }
}

TEST_F(HeroHandsTest, TakesBackNoThrowAndNothingThatLiesBehindAPortal) {
  Enter(1, R"({ "template": "Stage/Parts/Portal", "position": [16.5, 0, 10.5] },
    { "template": "Stage/Parts/Portal", "position": [28.5, 0, 22.5] })");
  const auto anvil = Copy(AssetStore::Load<GrabableComponent>("Tank/Anvil"), {.position = Cell(9, 8)});
  Hero().Warp({16.5f, 0, 13.5f});
  // The hero walks from cell (5, 4) into the portal at (5, 3) and comes out by the one at (9, 7),
  // beside the anvil in (9, 8). Arriving next to it must not count as a grab.
  Play("hold S\nwait 40\nrelease S\nwait 60");
  EXPECT_LT(Distance(Hero().Position(), anvil->Position()), 1.5f);
  EXPECT_FALSE(Hero().IsHoldingItem());

  Hero().itemGrabber()->GrabItem(anvil);
  // This puts the thrower at x 17.9, with the anvil due to land at 19.5, just 1.6 units away.
  Hero().Warp(Cell(5, 5) + Vector3::Right() * 1.4f);
  game.Step(3);
  Hero().Hands().ThrowHeldItemTo(Cell(6, 5));
  game.StepSeconds(2);
  EXPECT_FALSE(Hero().IsHoldingItem());
  EXPECT_EQ(anvil->Position(), Cell(6, 5));
}

TEST_F(HeroHandsTest, WhoeverHasGoneLeavesBehindWhatTheyHeld) {
  Enter();
  PickUpCrate();
  Input::Current().GetPlayer(0)->RemoveAllControllers();
  game.Step(2);
  EXPECT_FALSE(Hero().IsHoldingItem());
}

TEST_F(HeroHandsTest, CatchesNothingThatASpawnerThrowsOut) {
  Enter();
  const auto scrap = Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 4)});
  scrap->TossToPosition(Hero().Position());
  game.StepSeconds(2);
  EXPECT_FALSE(Hero().IsHoldingItem());
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroHandsTest, WhatWasCaughtGoesWhereItIsPutAndNotIntoAMachineBeside) {
  Enter(1, R"({ "name": "Machine", "position": [13.5, 0, 16.5], "components": {
    "BoxCollider": { "center": [0, 0.9, 0], "size": [2.6, 1.8, 2.6] },
    "GrabableAbsorber": { "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  bool isFed = false;
  game.Get<GrabableAbsorber>("Machine").onAbsorbGrabable += [&](const Ref<GrabableComponent>&) { isFed = true; };
  Hero().Warp({15.5f, 0, 16.5f});
  const auto scrap = Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 2)});
  scrap->SetHarmful(false);
  scrap->TossToPosition(Hero().Position());
  // Physics takes no step between its last moment in the air and the landing.
  Time::Current().physicsRest = 0;
  // The long frame brings the scrap close to landing and the short one ends the flight. Time left
  // over in physicsRest could slip a physics step in between.
  for (const float frame : {0.54f, 0.015f}) game.Step(1, frame);
  game.StepSeconds(1);
  ASSERT_EQ(Hero().itemGrabber()->HeldItem(), scrap);
  // The cell ahead is (5, 4), while the machine fills (4, 5) to the hero's left, so a drop that
  // took whatever is near would feed it.
  Press("K");
  EXPECT_FALSE(isFed);
  EXPECT_EQ(scrap->Position(), Cell(5, 4));

  // What a friend throws into the machine passes empty hands beside it.
  Hero().Warp({15.5f, 0, 16.5f});
  const auto thrown = Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(9, 5)});
  thrown->SetHarmful(false);
  // The flight from (9, 5) to (4, 5) passes the hero in (5, 5). As isFed was false until now, this
  // throw has to be what sets it.
  thrown->TossToPosition(Cell(4, 5));
  game.StepSeconds(2);
  EXPECT_TRUE(isFed);
}

// Belts

TEST_F(HeroHandsTest, StepsOutOfABeltThatIsPutDownUnderfoot) {
  Enter();
  const auto belt = Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"),
                         {.position = Hero().Position() + Hero().rotatedTransform->Forward() * 2});
  Press("K");
  ASSERT_EQ(State(), "IdleCarrying");
  // The hero stands inside cell (5, 0), 1.2 units from its centre, with the edge of the floor
  // ahead. The belt therefore goes down in their own cell.
  Hero().Warp({16.5f, 0, 2.7f});  // at the far edge of the cell
  Play("press K");
  float longestStep = 0;
  // Stepping frame by frame exposes a sudden jump off the belt, which comparing the start with the
  // end would miss.
  for (int frame = 0; frame < 90; ++frame) {
    const Vector3 before = Hero().Position();
    game.Step();
    longestStep = std::max(longestStep, Distance(before, Hero().Position()));
  }
  EXPECT_EQ(belt->Position(), Cell(5, 0));
  EXPECT_GT(Distance(Hero().Position(), belt->Position()), 1.15f);
  EXPECT_LT(longestStep, 0.4f);
}

// Repairing

TEST_F(HeroHandsTest, RepairsWhileTheButtonIsHeld) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [16.5, 0.5, 14.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  int steps = 0;
  // The count runs on through all the holds, and the 60th call reports completion. Ending at
  // exactly 60 shows that the calls then stop, though K stays down for the rest of the last 180
  // frames.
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
  Play("wait 60\nrelease K\nwait 2\nhold K\nwait 180\nrelease K");
  EXPECT_EQ(steps, 60) << "a blow only interrupts it";
  EXPECT_EQ(State(), "Idle");
}

}  // namespace
}  // namespace gearlock

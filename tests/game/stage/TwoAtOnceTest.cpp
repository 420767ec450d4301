/*
 * Sets two heroes at the same thing, has both press K within a few frames and checks that the
 * outcome counts once and looks alike to every peer. A test begins the stage, lets the host lay
 * out what is needed, may have both heroes lift something, places them and holds the key. Only
 * then does it ask the peers what they see. Keys and places are set on the device of the player
 * concerned, which is one shared device on the couch.
 */
#include "game/core/observable/Variables.h"
#include "game/stage/StageCheckpoint.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/damage/InternalDamageController.h"
#include "game/tank/damage/InternalDamageView.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBluprintItem.h"
#include "tests/game/stage/StagePlay.h"

namespace gearlock {
namespace {

/// Two heroes at the same thing press the button at once. A guest does so a little earlier, so that the host hears of
/// both in about the same frame.
struct TwoAtOnceTest : StagePlay {
  // Index 0 belongs to player 1 and index 1 to player 2. `LiftBoth` depends on these cells: from
  // (1, 2) facing right the first hero reaches (2, 2), from (11, 0) facing left the second reaches
  // (10, 0).
  static constexpr Vector2Int kInLine{7, 1}, kOwnThings[] = {{2, 2}, {10, 0}};

  void Stand(int player, const Vector3& place, const Vector2& facing) {
    OnDeviceOf(player, [&] {
      HeroOfPlayer(player).Warp(place);
      HeroOfPlayer(player).SetDirection(facing);
    });
  }
  // Both hold equally long although player 2 leads, since the lead applies to the press and to the
  // release. With 0.6 seconds each key is down for 0.6 seconds plus the five frames.
  void HoldBoth(float seconds) {
    constexpr int kFramesOnTheLine = 5;
    room.StepSeconds(0.6f);
    for (const bool isDown : {true, false}) {
      OnDeviceOf(2, [&] { SetKeyDown(KeyCode::K, isDown); });
      if (peers > 1) room.Step(kFramesOnTheLine);
      OnDeviceOf(1, [&] { SetKeyDown(KeyCode::K, isDown); });
      room.StepSeconds(isDown ? seconds : 2);
    }
  }
  /// Each what lies on one of the cells `kOwnThings`.
  void LiftBoth() {
    // Gives what the caller has just tossed or spawned time to lie still before anyone reaches for
    // it.
    room.StepSeconds(2);
    Stand(1, Cell(1, 2), {1, 0});
    Stand(2, Cell(11, 0), {-1, 0});
    HoldBoth(0.6f);
    ASSERT_TRUE(AllSee([] { return HeroOfPlayer(1).IsHoldingItem() && HeroOfPlayer(2).IsHoldingItem(); }));
  }
  static bool AreBothFree() {
    return std::ranges::all_of(std::array{1, 2}, [](int player) {
      return HeroOfPlayer(player).IsInState("Idle") && !HeroOfPlayer(player).IsHoldingItem();
    });
  }

  // Two belts on one cell merge into one entry, so a set smaller than the number of belts betrays
  // an overlap.
  static std::set<std::pair<int, int>> Belts() {
    std::set<std::pair<int, int>> cells;
    for (const auto& belt : SceneManager::FindAll<PipeAssembler>()) cells.emplace(CellOf(*belt).x, CellOf(*belt).y);
    return cells;
  }
  // Empty if no belt lies there. The callers use the result at once, so their cells must hold a
  // belt.
  static Ref<PipeAssembler> BeltOn(const Vector2Int& cell) {
    for (const auto& belt : SceneManager::FindAll<PipeAssembler>())
      if (CellOf(*belt) == cell) return belt;
    return {};
  }
  static int WornBelts() {
    const auto belts = SceneManager::FindAll<PipeAssembler>();
    return static_cast<int>(std::ranges::count_if(belts, [](const auto& belt) { return belt->IsWorn(); }));
  }

  /// Two belts out of the line. None of all is lost, nor on another.
  void BringBelts(bool areWorn, const Vector2Int& goal, const Vector2Int& from1, const Vector2Int& from2) {
    Begin();
    const size_t count = OnHost([&] {
      const Ref<PipeAssembler> belts[] = {BeltOn(kInLine), BeltOn({5, 4})};
      for (int i : {0, 1}) {
        if (areWorn) belts[i]->ForceBreak();
        belts[i]->CompGrabable()->ForceTossToPosition(Cell(kOwnThings[i].x, kOwnThings[i].y));
      }
      // Counted with the belts still in the line, as the later comparison covers those too.
      return SceneManager::FindAll<PipeAssembler>().Count();
    });
    LiftBoth();
    const auto face = [&](int player, const Vector2Int& from) {
      // The way to the goal is the facing: from (7, 2) to (7, 1) it is (0, -1). `from` has to be a
      // neighbour of the goal.
      Stand(player, Cell(from.x, from.y), Vector2(goal.x - from.x, goal.y - from.y));
    };
    face(1, from1);
    face(2, from2);
    // A short press, unlike the 0.6 seconds for lifting; afterwards neither hero may hold
    // anything.
    HoldBoth(0.05f);
    EXPECT_TRUE(AllSee(AreBothFree));
    const auto belts = OnHost(Belts);
    EXPECT_EQ(belts.size(), count);
    EXPECT_TRUE(belts.contains({goal.x, goal.y}));
    EXPECT_TRUE(AllSee([&] { return Belts() == belts; }));
  }

 private:
  template <class Function>
  void OnDeviceOf(int player, Function&& function) {
    room.On(peers > 1 ? player - 1 : 0, function);
  }
};

TEST_P(TwoAtOnceTest, OfTwoBeltsOneFillsTheGapAndOneLiesBeside) { BringBelts(false, kInLine, {7, 2}, {7, 0}); }

TEST_P(TwoAtOnceTest, OfTwoWornBeltsTheStationMendsOne) {
  BringBelts(true, {6, 2}, {7, 2}, {6, 3});
  EXPECT_TRUE(AllSee([] { return WornBelts() == 1; }, 6));
}

// Either hero may win. If player 1 holds nothing the check falls on player 2, so it fails when
// nobody got the belt.
TEST_P(TwoAtOnceTest, OneOfThemGetsTheWornBelt) {
  Begin();
  OnHost([] { BeltOn(kInLine)->ForceBreak(); });
  Stand(1, Cell(7, 1) + Vector3(0, 0, 2), {0, -1});
  Stand(2, Cell(7, 1) - Vector3(0, 0, 2), {0, 1});
  HoldBoth(0.6f);
  EXPECT_TRUE(AllSee([] {
    const int owner = HeroOfPlayer(1).IsHoldingItem() ? 1 : 2;
    return HeroOfPlayer(owner).IsInState("IdleCarrying");
  }));
}

TEST_P(TwoAtOnceTest, AHoleThatBothMendHealsTheTankOnce) {
  Begin();
  const Vector3 hole = OnHost([] {
    TankData::GetTankMaxHealth(false)->SetValue(100);
    TankData::GetTankHealth(false)->SetValue(50);
    // A share of 0.05 of 100 is 5, so one mending takes the health from 50 to 55 and a second
    // would show as 60.
    LoadData<FloatVariable>("Variable/Stage/FloorDamage_HealedShare")->SetValue(0.05f);
    SceneManager::FindFirst<InternalDamageController>()->SpawnDamagedTiles(1);
    return SceneManager::FindFirst<InternalDamageView>()->Position();
  });
  ASSERT_TRUE(AllCount<InternalDamageView>(1));
  Stand(1, hole + Vector3(2.2f, 0, 0), {-1, 0});
  Stand(2, hole - Vector3(2.2f, 0, 0), {1, 0});
  HoldBoth(3);
  EXPECT_TRUE(AllCount<InternalDamageView>(0));
  EXPECT_TRUE(AllSee([] { return TankData::GetTankHealth(false)->Value() == 55 && AreBothFree(); }));
}

TEST_P(TwoAtOnceTest, TwoPiecesOfARecipeBecomeOneShot) {
  Begin();
  int shots = 0;
  OnHost([&] {
    VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&](Shared<ItemResourceInstanceData>) { ++shots; });
    const List<int> recipe = ProjectileBlueprintController::blueprintOnQueueSet()->Items().First()->recipe;
    for (int i : {0, 1})
      ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(),
                                       Cell(kOwnThings[i].x, kOwnThings[i].y), recipe[i]);
  });
  LiftBoth();
  // The heroes face each other across cell (8, 5), so both pieces go to the same place.
  Stand(1, Cell(7, 5), {1, 0});
  Stand(2, Cell(9, 5), {-1, 0});
  HoldBoth(0.05f);
  EXPECT_TRUE(AllSee([] { return AreBothFree() && !SceneManager::FindFirst<ProjectileScrapController>(); }));
  EXPECT_TRUE(room.StepUntil([&] { return shots > 0; }, 12));
  // Time for a second shot to show itself; without it the count would be taken right after the
  // first.
  room.StepSeconds(2);
  EXPECT_EQ(shots, 1);
}

TEST_P(TwoAtOnceTest, ACheckpointPutsThePlayersInTheirOrder) {
  Begin();
  for (int peer = 0; peer < peers; ++peer)
    room.On(peer, [] {
      // Every peer makes its own checkpoint and places the players itself, so the order has to
      // come out alike without the host's help.
      Copy(AssetStore::Load<StageCheckpoint>("Props/Checkpoint"), {.position = Cell(7, 5)})->SpawnPlayers();
    });
  EXPECT_TRUE(AllSee([] { return HeroOfPlayer(1).Position().z > HeroOfPlayer(2).Position().z + 3; }));
}

INSTANTIATE_TEST_SUITE_P(, TwoAtOnceTest, testing::Values(Seat::Couch, Seat::Client), NameOfSeat);

}  // namespace
}  // namespace gearlock

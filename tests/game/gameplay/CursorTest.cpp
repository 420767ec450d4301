/*
 * Loads the throwing cursor into a small yard, calls its GridVisualTester directly and reads the
 * outcome from the scene: which parts are active, how they are turned, mirrored and coloured, and
 * where the points of the arc lie. No player input is involved. The colour boost is tested by
 * itself, without a scene.
 */
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/aim/ThrowLimitGridView.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/tank/belts/ConnectibleDirection.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

struct Cursor : YardTest {
  Cursor() {
    LoadYard(R"({ "template": "Character/Prefab_Character_Cursor" })");
    // One step after loading lets the cursor's components start before a test calls them.
    game.Step();
  }
  GridVisualTester& Tester() { return game.Get<GridVisualTester>("Cursor"); }
  SceneObject& Part(const std::string& path) { return game.Get<SceneObject>("Cursor/Cell/" + path); }
};

TEST_F(Cursor, TheArrowAndTheGhostFollowTheCarriedBelt) {
  // Straight pieces leave out the last two numbers, which aggregate initialization then sets to 0.
  struct Case {
    std::string from, to;
    Vector3 heading;
    std::string ghost;
    float ghostMirror, arrowMirror;  // 0 for a straight piece
  };
  // The ghost's mirror follows the side it joins, -1 for East and 1 for West, whichever way the
  // belt runs. The arrow's follows the turn, -1 to the right and 1 to the left. From North to East
  // the two differ: the piece joins East, but the flow heads south and turns left.
  for (const Case& c : {Case{"West", "East", {1, 0, 0}, "Horizontal"},
                        {"North", "South", {0, 0, -1}, "Vertical"},
                        {"South", "East", {1, 0, 0}, "TurnSouth", -1, -1},
                        {"West", "North", {0, 0, 1}, "TurnNorth", 1, 1},
                        {"North", "East", {1, 0, 0}, "TurnNorth", -1, 1},
                        {"South", "West", {-1, 0, 0}, "TurnSouth", 1, 1}}) {
    SCOPED_TRACE(c.from + " to " + c.to);
    const auto side = [](const std::string& name) {
      return AssetStore::Load<ConnectibleDirection>("Game/Belts/" + name);
    };
    Tester().gridVisualArrow->SetVisual(side(c.from), side(c.to), true, false);
    EXPECT_LT(Distance(Part("Flow/Arrow").Up(), c.heading), 0.01f);
    // Exactly the ghost named by the case may be active, so one left over from the case before is
    // caught.
    for (const Ref<SceneObject>& ghost : Part("Preview").Children())
      EXPECT_EQ(ghost->IsActiveSelf(), ghost->Name() == c.ghost);
    EXPECT_NE(Part("Flow/Arrow/End").Find<SpriteRenderer>()->GetColor(),
              Part("Flow/Arrow/Turn").Find<SpriteRenderer>()->GetColor());
    EXPECT_EQ(Part("Flow/Arrow/Turn").IsActiveSelf(), c.arrowMirror != 0);
    if (c.arrowMirror == 0) continue;
    EXPECT_EQ(Part("Flow/Arrow/Turn").LocalScale().x, c.arrowMirror);
    EXPECT_EQ(Part("Preview/" + c.ghost).LocalScale().x, c.ghostMirror);
  }
}

TEST_F(Cursor, TheGhostShowsOnlyForABeltThatCanLand) {
  const auto belt = Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"), {.position = Cell(1, 1)});
  const auto crate = Crate(Cell(2, 2));
  // The target (2, 2) already holds the crate and still counts for a belt, while (20, 4) does not.
  // A carried crate has no ghost even over a free cell.
  for (const auto& [item, target, isShown] : {std::tuple{belt, Cell(4, 4), true},
                                              {belt, Cell(20, 4), false},
                                              {belt, Cell(2, 2), true},
                                              {crate, Cell(4, 4), false}}) {
    Tester().UpdateThrowHologram(target, item);
    EXPECT_EQ(Part("Preview").IsActiveSelf(), isShown);
    EXPECT_EQ(Part("Flow/Arrow").IsActiveSelf(), isShown);
  }
}

TEST_F(Cursor, TheArcTellsWhetherTheCellTakesTheItem) {
  const Color player = {0.2f, 0.4f, 0.9f, 1};
  Tester().InitBaseColor(player);
  const auto crate = Crate(Cell(2, 2));
  const LineRenderer& arc = game.Get<LineRenderer>("Arc");
  for (const auto& [target, isTaken] : {std::pair{Cell(4, 4), true}, {Cell(20, 4), false}}) {
    Tester().UpdateThrowHologram(target, crate);
    // The middle of the arc has the boosted player colour only if the cell takes the item.
    EXPECT_EQ(arc.GetGradient().Evaluate(0.5f) == GridVisualTester::GetBoostedColor(player), isTaken);
  }
}

TEST_F(Cursor, TheArcRisesHigherForALongThrowAndTheRangeReusesItsCells) {
  const LineRenderer& arc = game.Get<LineRenderer>("Arc");
  // The throw over one cell gives the height to compare with. Point 7 is about the middle of
  // points 0 to 15.
  Tester().SetThrowIndicator(Cell(0, 0), Cell(1, 0), false);
  const float low = arc.Point(7).y;
  Tester().SetThrowIndicator(Cell(0, 0), Cell(11, 0), false);
  EXPECT_EQ(arc.Point(0), Cell(0, 0) + Vector3(0, 2, 0));
  EXPECT_EQ(arc.Point(15), Cell(11, 0));
  EXPECT_GT(low, 2);
  EXPECT_GT(arc.Point(7).y, low);

  Tester().EnableThrowIndicator(true, false);
  // A range of d holds 2d(d + 1) + 1 cells: 2 * 7 * 8 + 1 = 113, then 13 and 5. The largest comes
  // first, so the smaller ranges can do with cells that exist already.
  for (const auto& [distance, cells] : {std::pair{7, 113}, {2, 13}, {1, 5}}) {
    Tester().ShowThrowLimitIndicator(Cell(5, 5), distance);
    EXPECT_EQ(SceneManager::FindAll<ThrowLimitGridView>().Count(), cells);
    // Counting inactive ones too, the total stays the same, so cells are switched off and neither
    // destroyed nor added.
    EXPECT_EQ(SceneManager::FindAll<ThrowLimitGridView>(true).Count(), 113 + 1);
  }
}

TEST(CursorColors, BoostingPullsTheChannelsApart) {
  EXPECT_EQ(GridVisualTester::GetBoostedColor({0.6f, 0.6f, 0.6f, 0.5f}), Color(0.92f, 0.92f, 0.92f, 0.9f));
  // The steps of 0.25 between the channels grow to 0.45 around an unchanged 0.5. Grey has no steps
  // to widen and just gets brighter, and a low alpha is raised while a full one stays.
  EXPECT_EQ(GridVisualTester::GetBoostedColor({0.75f, 0.5f, 0.25f, 1}), Color(0.95f, 0.5f, 0.05f, 1));
}

}  // namespace
}  // namespace gearlock

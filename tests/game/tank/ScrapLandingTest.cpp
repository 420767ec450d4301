/*
 * Checks that a landing place for scrap lies on the hero's side of a wall that splits the floor,
 * with twenty draws for either side.
 */
#include "game/tank/scrap/ScrapLanding.h"

#include "tests/game/character/HeroYard.h"

namespace gearlock {
namespace {

struct ScrapLandingTest : HeroYard {};

TEST_F(ScrapLandingTest, PiecesComeDownOnTheCrewsSideOfTheBelts) {
  EnterBesideARecycler();
  AssetStore::Current().AddTemplate("Belts", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2, 2, 200], "carving": true } } })");
  const float middle = Cell(5, 5).x;
  Copy(AssetStore::Load<SceneObject>("Belts"), {.position = Cell(5, 5)});
  for (const float side : {-4.5f, 4.5f}) {
    Hero().Warp(Cell(5, 5) + Vector3(side, 0, 0));
    game.Step(3);
    for (int piece = 0; piece < 20; ++piece) {
      const std::optional<Vector3> place = ScrapLanding(Cell(5, 8)).FurtherOff();
      ASSERT_TRUE(place);
      // The product is positive only for matching signs: side -4.5 and a place 2 left of the
      // middle give 9.
      EXPECT_GT((place->x - middle) * side, 0) << place->x;
    }
  }
}

}  // namespace
}  // namespace gearlock

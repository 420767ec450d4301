#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/stage/terrain/GTSetting.h"
#include "game/stage/terrain/GTTextureData.h"
#include "game/stage/terrain/GameTerrain.h"
#include "game/stage/terrain/Isometric3D.h"
#include "game/stage/terrain/TankExcessBGGenerator.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct Terrain : testing::Test {
  Terrain() {
    AssetStore::Current().AddData("", R"({ "GTSetting": { "class": "GTSetting", "_holeType": "T/Hole" } })");
    AssetStore::Current().AddData("T", R"({ "Hole": "GameStageTileType", "Plain": "Material",
      "Wall": { "class": "GameStageTileType", "isColliding": true, "stackableTypes": ["T/Moss"] }, "Moss": "GameStageTileType",
      "Atlas": { "class": "GTTextureData", "material": "T/Plain", "numOfGrid": [2, 2], "textOnGrids": [
        { "_gridId": [1, 1], "_NW": true, "_NE": true, "_SW": true, "_SE": true }, { "_gridId": [0, 0], "_NW": true } ] },
      "Walls": { "class": "GTWallTextureData", "material": "T/Plain", "numGridX": 4 },
      "Look": { "class": "GTBaseTextureData", "baseTexData": "T/Atlas", "baseWall": "T/Walls" } })");
  }
  GameTerrain& Make(const std::string& fields) {
    game.Load(
        R"([ { "name": "Ground", "layer": "Ground", "components": { "GameStage": {}, "GameTerrain": { "baseTexture": "T/Look", )" +
        fields + " } } } ]");
    return game.Get<GameTerrain>("Ground");
  }
  const MeshData& MeshOf(const char* name = "Ground") { return game.Get<MeshRenderer>(name).GetMesh()->Data(); }
  static Ref<GameStageTileType> Type(const std::string& name) {
    return AssetStore::Load<GameStageTileType>("T/" + name);
  }

  TestGame game{WithContent()};
};

TEST_F(Terrain, EverySquareCoversItsCellOnceAndFacesOutward) {
  GameTerrain& terrain = Make(R"("_size": [2, 2])");
  constexpr float heights[] = {0, 3, 5, 9, 15};
  for (int code = 0; code < 5 * 5 * 5 * 5; ++code) {
    for (int i = 0, rest = code; i < 4; ++i, rest /= 5) terrain.points[i].height = heights[rest % 5];
    terrain.Generate();
    const MeshData& mesh = MeshOf();
    float covered = 0;  // seen from above: cliffs lean, so they cover their share too
    for (const int part : {GTSquare::kGround, GTSquare::kWalls})
      for (size_t i = 0; i < mesh.parts[part].size(); i += 3) {
        const auto corner = [&](size_t n) { return mesh.vertices[mesh.parts[part][i + n]]; };
        const float area = Cross(corner(1) - corner(0), corner(2) - corner(0)).y / 2;
        ASSERT_GT(area, -1e-4f) << code;
        covered += area;
      }
    ASSERT_NEAR(covered, 9, 1e-3f) << code;
  }
}

TEST_F(Terrain, NeighboursAgreeOnTheNormalsOfACliff) {
  Make(R"("heights": [[0, 5], [0, 5], [0, 5]])");
  const MeshData& mesh = MeshOf();
  int crests = 0;
  for (const int vertex : mesh.parts[GTSquare::kGround]) {
    if (Distance(mesh.vertices[vertex], {1.95f, 2.5f, 3}) > 0.01f) continue;
    EXPECT_LT(Distance(mesh.normals[vertex], {-0.7071f, 0.7071f, 0}), 0.001f);
    ++crests;
  }
  EXPECT_GE(crests, 2);
}

TEST_F(Terrain, ARampIsWalkedUpAndACliffIsNot) {
  Make(
      R"("isWalkedOnByShape": true, "heights": [[0, 0, 2, 4, 4, 12, 12], [0, 0, 2, 4, 4, 12, 12], [0, 0, 2, 4, 4, 12, 12], [0, 0, 2, 4, 4, 12, 12]])");
  game.Load(R"([ { "name": "Walker", "position": [1.5, 0, 4.5], "components": { "NavMeshAgent": {} } } ])");
  game.Step(2);
  EXPECT_FALSE(game.Get<SceneObject>("Ground").Find<GameTerrain>());
  NavMeshAgent& walker = game.Get<NavMeshAgent>("Walker");
  walker.SetDestination({16.5f, 6, 4.5f});
  game.StepSeconds(8);
  EXPECT_GT(walker.Position().x, 10);
  EXPECT_NEAR(walker.Position().y, 2, 0.3f);
}

TEST_F(Terrain, CellsStackOrReplaceAndCollidingOnesMerge) {
  GameTerrain& terrain =
      Make(R"("_size": [4, 3], "cells": ["#.o", "##."], "legend": { "#": "T/Wall", "o": "T/Hole" })");
  const auto blocks = [&] {
    std::vector<Vector3> sizes;
    for (const auto& box : game.Get<SceneObject>("Colliders").FindAllBelow<BoxCollider>()) sizes.push_back(box->Size());
    return sizes;
  };
  EXPECT_EQ(blocks(), (std::vector<Vector3>{{6, 8, 3}, {3, 8, 3}}));
  EXPECT_EQ(game.Get<SceneObject>("edgeCollider").FindAll<BoxCollider>()[3]->Center(), Vector3(6, 0, 10.5f));
  EXPECT_EQ(terrain.GetTileType(2, 1), Type("Hole"));

  terrain.SetTileType(0, 1, Type("Moss"));
  EXPECT_EQ(terrain.tileInfos.Count(), 5);
  terrain.SetTileType(0, 1, Type("Hole"));
  EXPECT_EQ(terrain.tileInfos.Count(), 4);
  EXPECT_EQ(blocks().size(), 1u);
  terrain.RemoveAllHole();
  EXPECT_EQ(terrain.tileInfos.Count(), 2);

  terrain.SetTileType(3, 0, Type("Wall"));
  EXPECT_EQ(blocks().size(), 2u);
  terrain.InitPoints({3, 3});
  EXPECT_EQ(blocks().size(), 1u) << "nothing collides outside";
}

TEST_F(Terrain, LayersRepeatTheGroundWithTheirCellOfTheAtlas) {
  GameTerrain& terrain = Make(R"("textures": ["T/Atlas", "T/Atlas", "T/Atlas"], "paint": ["1.", ".3"])");
  const auto northWestOf = [&](int layer) {
    return MeshOf().coordinates[MeshOf().parts[GTSquare::kFirstLayer + layer][0]];
  };
  EXPECT_EQ(northWestOf(0), Vector2(0, 0.5f));
  EXPECT_EQ(northWestOf(2), Vector2(0.5f, 1)) << "the full square stands in";
  EXPECT_EQ(MeshOf().parts[GTSquare::kFirstLayer + 1].size(), 3u);

  terrain.RemoveTextureLayer(0);
  terrain.InitPoints({1, 9});
  terrain.InitPoints({3, 2});
  EXPECT_EQ(terrain.GetPoints(0, 1).textureType, 0);
  EXPECT_EQ(terrain.GetPoints(1, 0).textureType, 2);
  EXPECT_EQ(MeshOf().parts.size(), 5u);
}

TEST_F(Terrain, WallsAreMadeOfPanelsOrOfPiecesAlongAPath) {
  AssetStore& store = AssetStore::Current();
  for (const char* name : {"Corner", "Side", "Front"}) store.AddTemplate(name, "{}");
  store.AddTemplate("Fill", R"({ "components": { "BoxCollider": {}, "NavMeshObstacle": {} } })");
  store.AddData(
      "T",
      R"({ "Pieces": { "class": "TankWallGeneratorData", "cornerPrefab": "Corner", "sidePrefab": "Side", "wallFill": "Fill", "frontPrefabs": ["Front"] } })");
  game.Load(
      R"([ { "name": "Panels", "components": { "WallMaker": { "_wallTextureData": "T/Walls", "_wallType": [-1, 0, 9] } } },
    { "name": "Path", "components": { "TankWallGenerator": { "data": "T/Pieces", "pivots": [[0, 0], [0, 4], [0, 4], [3, 4]] } } } ])");
  EXPECT_EQ(MeshOf("Panels").coordinates[0].x, 0);
  EXPECT_EQ(MeshOf("Panels").coordinates[8].x, 0.75f);

  std::string pieces;
  for (const auto& child : game.Get<SceneObject>("Path").Children()) pieces += child->Name().substr(0, 2) + " ";
  EXPECT_EQ(pieces, "Co Fi Si Si Si Si Co Fi Fr Fr Fr Co ");
  EXPECT_EQ(game.Get<BoxCollider>("Fill(Clone)").GetBounds().Max().z, 15);
}

TEST_F(Terrain, TheBackgroundLeavesAGapAndIsLaidOnlyOnce) {
  game.Load(R"([ { "name": "Back", "components": { "TankExcessBGGenerator": { "width": 5, "height": 4,
    "sideBGSprite": ["Theme/Check"], "topBGSprite": ["Theme/Check"] } } } ])");
  game.Get<TankExcessBGGenerator>("Back").Generate();
  EXPECT_EQ(game.Get<SceneObject>("Back").ChildCount(), 2);
  const SceneObject& top = game.Get<SceneObject>("topSide");
  ASSERT_EQ(top.ChildCount(), 5);
  EXPECT_FLOAT_EQ(top.Child(1)->LocalPosition().x, -2.4f);
  EXPECT_FLOAT_EQ(top.Child(2)->LocalPosition().x, -4.8f - 3.66f);
}

TEST_F(Terrain, AClickSwitchesACellOfThePickingGrid) {
  game.Load(R"([ { "name": "Grid", "components": { "Isometric3D": { "size": [3.5, 0, 2.5] } } } ])");
  for (const auto [click, vertices] :
       {std::pair{Vector3(1.4f, 0, 0.6f), 4u}, {{3, 0, 2}, 4u}, {{3, 0, 1}, 8u}, {{1, 0, 1}, 4u}}) {
    game.Get<Isometric3D>("Grid").GetClick(click);
    EXPECT_EQ(MeshOf("Grid").vertices.size(), vertices);
  }
}

TEST_F(Terrain, TheSpinnerTurnsAndBuildsAtItsRate) {
  GameTerrain& terrain = Make(
      R"("_size": [2, 2], "staysInPlay": true }, "GTSpinnerTst": { "terrain": ".", "generateSpeed": 2, "rotationSpeed": 90)");
  terrain.Generate();
  for (auto& point : terrain.points) point.height = 3;
  const auto height = [&] { return MeshOf().vertices[0].y; };
  const float before = height();
  game.StepSeconds(0.4f);
  EXPECT_EQ(height(), before);
  game.StepSeconds(0.2f);
  EXPECT_GT(height(), before);
  EXPECT_NEAR(terrain.GetObject().EulerAngles().y, 54, 3);
}

TEST_F(Terrain, ABillboardIsStretchedToItsWholeHeightUnderTheCamera) {
  game.Load(R"([ { "name": "Sign", "components": { "IsoBillboardObjectHeight": { "adjustHeightOnPlay": true } } } ])");
  game.Step();
  const Vector3 scale = game.Get<SceneObject>("Sign").LocalScale();
  EXPECT_NEAR(scale.y * std::cos(GridmoldSetting::isoAngle() * DegreesToRadians), scale.x, 0.001f);
}

TEST(ObjectSpinner, TurnsOnPastAQuarterAboutAnyAxis) {
  TestGame game;
  game.Load(
      R"([ { "name": "Fan", "components": { "ObjectSpinner": { "rotationAmplitude": [90, 90, 0], "rotationDuration": [2, 0, 0] } } } ])");
  game.StepSeconds(4);
  EXPECT_LT(Distance(game.Get<SceneObject>("Fan").Forward(), {0, 0, -1}), 0.03f);
}

}  // namespace
}  // namespace gearlock

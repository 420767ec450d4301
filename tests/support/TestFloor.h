/*
 * Prepares a small stage for tests: the tuning values, the stage's data, and templates for the
 * stage and for a stone with a GrabableComponent. It writes to the current game's store, so there
 * has to be a current game first. Cell width, stage size and collider depend on each other and
 * have to be changed together.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/scene/Scenes.h"
#include "game/character/CharacterParameterData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "tests/support/Cells.h"
#include "tests/support/TestGame.h"

namespace gearlock::test_floor {

using Grid = ItemGridPositionManager;

/// Gives the current game the stage "Test/Floor" of 8 by 5 cells, each 3 wide. The column x = 0 is a wall, and so are
/// the cells (2, 2) and (6, 2), where machines may stand.
inline void AddFloor() {
  GlobalConstant::instance()->gridSize = 3;
  GlobalConstant::instance()->parabolicTossMaxHSpeed = 10;
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  tuning->jumpVSpeed = 10;
  tuning->jumpTotalDuration = 1;
  tuning->maxJumpHeight = 4;
  AssetStore& store = AssetStore::Current();
  // The entries are referred to with this name in front, as in "Test/Wall", by the tiles and by
  // both templates.
  store.AddData("Test", R"({
    "Wall": { "class": "GameStageTileType", "isColliding": true }, "Stone": "GrabableType", "Wood": "GrabableType",
    "Floor": { "class": "GameStageData", "size": [8, 5], "tileInformations": [
      { "pos": [0, 0], "type": "Test/Wall" }, { "pos": [0, 1], "type": "Test/Wall" }, { "pos": [0, 2], "type": "Test/Wall" },
      { "pos": [0, 3], "type": "Test/Wall" }, { "pos": [0, 4], "type": "Test/Wall" },
      { "pos": [2, 2], "type": "Test/Wall" }, { "pos": [6, 2], "type": "Test/Wall" } ] } })");
  // The collider is 8 × 3 = 24 wide and 5 × 3 = 15 deep. Centred at 12 and 7.5 it begins at the
  // origin, and its top lies at height 0.
  store.AddTemplate("Test/Floor", R"({ "name": "Stage", "layer": "Ground", "components": {
    "GameStage": { "data": "Test/Floor" }, "BoxCollider": { "center": [12, -0.5, 7.5], "size": [24, 1, 15] } } })");
  store.AddTemplate("Test/Stone", R"({ "name": "Stone", "layer": "Pickupables", "components": {
    "Rigidbody": { "isKinematic": true, "freezeRotation": [1, 1, 1] }, "BoxCollider": { "center": [0, 0.5, 0] },
    "GrabableComponent": { "_grabableType": "Test/Stone", "weight": 1 }, "AirborneComponent": { "enabled": false } } })");
}

}  // namespace gearlock::test_floor

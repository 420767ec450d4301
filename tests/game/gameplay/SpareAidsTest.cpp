// Small components that a scene may use, though the shipped ones don't.
#include "engine/navigation/NavMeshAgent.h"
#include "game/core/events/GameEvent.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/belts/ConnectibleRotationManager.h"
#include "tests/game/enemy/Deck.h"
#include "tests/support/Cells.h"
#include "tests/support/Operate.h"

namespace gearlock {
namespace {

// Gives these tests a suite name of their own on top of the Deck fixture.
struct SpareAids : Deck {};

// The way is 9 units long, a little over a second at speed 8, so 3 seconds leave time to arrive.
// Cells are 3 units wide, which puts x = 7.5 and z = 1.5 in cell (2, 0). On arrival the agent is
// switched off.
TEST_F(SpareAids, AWalkerGoesToItsGoalAndStops) {
  game.Load(R"([ { "name": "Goal", "position": [7.5, 0, 1.5] }, { "name": "Walker", "position": [16.5, 0, 1.5],
    "components": { "NavMeshAgent": { "speed": 8 }, "AgentMovement": { "goal": "/Goal" } } } ])");
  game.StepSeconds(3);
  EXPECT_EQ(CellOf(game.Get<SceneObject>("Walker").Position()), Vector2Int(2, 0));
  EXPECT_FALSE(game.Get<NavMeshAgent>("Walker").IsEnabled());
}

TEST_F(SpareAids, AnAuthorSnapsTintsAndTriesMachines) {
  AssetStore::Current().AddData("Test", R"({ "Splitter": {
    "class": "ModifierEffectStagePrefabInstantiator", "prefabResourcePath": "Devices/Splitter", "isGrabablePrefab": true } })");
  game.Load(R"([ { "name": "Sample", "position": [0, 2, 0], "components": {
    "ItemGridSnaping": { "gridPosition": [3, 2] }, "SpriteRecolor": {}, "CharacterColorer": { "color": "#ff0000" },
    "TestItemPushInstantiator": { "instantiatedModifier": ["Test/Splitter"] } } } ])");
  // The editing aids are called by name on the object, as no play input leads to them.
  Operate("Sample", "UpdatePosition");
  Operate("Sample", "OnStageEnter", Ref<ModifierData>(), GameStageManager::currentActiveStage());
  game.Step(2);
  // The middle of cell (3, 2) is 3 * 3 + 1.5 = 10.5 and 2 * 3 + 1.5 = 7.5; the height of 2 is
  // kept.
  EXPECT_EQ(game.Get<SceneObject>("Sample").Position(), Vector3(10.5f, 2, 7.5f));
  EXPECT_EQ(game.Get<SpriteRecolor>("Sample").GetColor(), Color::Red());
  EXPECT_TRUE(SceneManager::FindByName("Splitter(Clone)"));
}

TEST_F(SpareAids, ADirectionWithoutAnEntryIsNotTurned) {
  game.Load(R"([ { "name": "Turns", "components": { "ConnectibleRotationManager": { "connectibleDirectionMap": [
    { "initialDirection": "Game/Belts/North", "updatedDirection": "Game/Belts/East" } ] } } } ])");
  // West has no entry in the map and comes back as it is. LoadData takes the path without the
  // leading "Game/" that the scene data uses.
  for (const auto& [from, to] : {std::pair{"Belts/North", "Belts/East"}, {"Belts/West", "Belts/West"}})
    EXPECT_EQ(ConnectibleRotationManager::instance->GetRotatedDirection(LoadData<ConnectibleDirection>(from)),
              LoadData<ConnectibleDirection>(to));
}

}  // namespace
}  // namespace gearlock

#pragma once
#include <fmt/format.h>

#include "engine/input/Input.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "tests/support/Cells.h"
#include "tests/support/TestGame.h"

namespace gearlock {

/// In a session: the current game's copy of that player's hero.
inline CharacterView& HeroOfPlayer(int player) {
  const Ref<SceneObject> controller = SceneManager::FindByName("CharacterController" + std::to_string(player));
  return *controller->Find<CharacterController>()->characterView();
}

/// An empty floor of 12 by 12 cells for the real heroes. Player 1 enters on cell (5, 5), player 2 on (5, 8).
inline void LoadYard(std::string_view more = "") {
  AssetStore::Current().AddData("", R"({ "Yard": { "class": "GameStageData", "size": [12, 12] } })");
  StageDataVariable::Get()->SetCurrentGameStageData(AssetStore::Load<GameStageData>("Yard"));
  AssetStore::Current().AddTemplate("Crate", R"({ "name": "Crate", "layer": "Pickupables", "components": {
    "NetworkObject": {}, "AuthorityHandler": {}, "PlayerSyncMgr": {}, "Rigidbody": { "isKinematic": true },
    "BoxCollider": { "center": [0, 0.5, 0] }, "AirborneComponent": { "enabled": false },
    "GrabableComponent": { "_grabableType": "Game/Variable/Grabable/GrabableType_Scrap" } } })");
  SceneManager::Current().LoadText(fmt::format(R"([
    {{ "name": "Floor", "layer": "Ground", "position": [18, -0.5, 18], "components": {{ "BoxCollider": {{ "size": [36, 1, 36] }} }} }},
    {{ "name": "Grid", "components": {{ "ItemGridPositionManager": {{}}, "GameStageManager": {{}} }} }},
    {{ "name": "One", "tag": "Respawn", "position": [16.5, 0, 16.5], "components": {{ "PlayerSpawner": {{ "playerID": 1 }} }} }},
    {{ "name": "Two", "tag": "Respawn", "position": [16.5, 0, 25.5], "components": {{ "PlayerSpawner": {{ "playerID": 2 }} }} }},
    {{ "name": "Battle", "components": {{ "GameplaySceneController": {{}},
      "GameplayNetworkingInstantiator": {{ "GameplayPlayerCharacterRPCPrefab": "template:Character/Prefab_Player_Relay" }} }} }},
    {{ "template": "Character/Prefab_Player_Manager", "name": "Players", "components": {{ "GameplayPlayerCharacterManager": {{
      "gameplaySceneController": "/Battle", "gameplayNetworkingInstantiator": "/Battle" }} }} }}
    {} ])",
                                               more.empty() ? "" : "," + std::string(more)));
}

/// A game without a session, in the yard.
struct YardTest : testing::Test {
  /// Returns when the heroes have dropped in and listen to their players.
  void Enter(int players = 1, std::string_view more = "") {
    for (int id = 1; id <= players; ++id)
      VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
    LoadYard(more);
    game.Get<GameplayPlayerCharacterManager>("Players").CreateCharacter();
    game.Step(2);
    VariableGetter::GetGameplayStartCountdown1()->Raise();
    game.StepSeconds(1.1f);
  }

  CharacterView& Hero(int player = 1) {
    return *game.Get<GameplayPlayerCharacterManager>("Players").controllers[player - 1]->characterView();
  }
  std::string State(int player = 1) { return Hero(player).stateMachine()->ActiveStateName(); }
  CharacterParameterData& Tuning() { return *CharacterParameterData::instance(); }

  void Play(const std::string& text) { game.Play(text); }
  /// A key, and time for what it starts.
  void Press(const std::string& key, float seconds = 1) {
    Play("press " + key + "\nwait 2");
    game.StepSeconds(seconds);
  }

  Ref<GrabableComponent> Crate(const Vector3& position) {
    return Copy(AssetStore::Load<GrabableComponent>("Crate"), {.position = position});
  }
  Ref<GrabableComponent> PickUpCrate() {
    const Ref<GrabableComponent> crate = Crate(Hero().Position() + Hero().rotatedTransform->Forward() * 2);
    Press("K");
    EXPECT_EQ(State(), "IdleCarrying");
    return crate;
  }

  TestGame game{WithContent()};
};

}  // namespace gearlock

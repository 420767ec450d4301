#include "game/session/lobby/PlayerJoinController.h"

#include "engine/input/Input.h"
#include "engine/scene/Game.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {
namespace {

struct Paths {
  ASSET(GameEvent, GetJoinedTrigger, "EventTrigger/UI/Player Join/Trigger_PlayerJoin_JoinFirstTime");
};

}  // namespace

DESCRIBE(PlayerJoinController) { OPERATIONS(ForceAddPlayer, OnPlayerJoined); }

void PlayerJoinController::ForceAddPlayer(int playerIndex, bool isUsingController) {
  const Ref<PlayerDataVariable> data = VariableGetter::GetPlayerData(playerIndex + 1);
  const Input& input = Input::Current();
  const List<Controller*> freeGamepads = input.SystemPlayer()->Controllers(ControllerType::Joystick);
  if (InputPlayer* player = data->Player(); player && !isUsingController) {
    player->AddController(input.Keyboard());
    player->AddController(input.Mouse());
  } else if (player && !freeGamepads.IsEmpty()) {
    player->AddController(freeGamepads.First());
  }

  const Ref<PlayerDataSet> seated = VariableGetter::GetActivePlayerDataSet();
  if (!seated->IsExist(data->id())) seated->Add(data);
  const List<std::string>& heroes = CharacterExtension::GetUnlockedCharacter()->UnlockedData;
  if (!heroes.IsEmpty()) data->SetUsedCharacter(heroes[Game::Current().Random().Range(0, heroes.Count())]);
  OnPlayerJoined();
}

void PlayerJoinController::OnPlayerJoined() {
  Paths::GetJoinedTrigger()->Raise();
  LogInfo("Player joined and event raised.");
}

}  // namespace gearlock

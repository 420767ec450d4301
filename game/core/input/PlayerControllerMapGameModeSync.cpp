#include "game/core/input/PlayerControllerMapGameModeSync.h"

#include "engine/input/Input.h"

namespace gearlock {

DESCRIBE(PlayerControllerMapGameModeSync) {
  FIELDS(playerId);
  OPERATIONS(ChangeGameMode);
}

void PlayerControllerMapGameModeSync::OnWake() {
  if (InputPlayer* player = Input::Current().GetPlayer(playerId))
    player->OnControllerAdded += {this, &Self::OnControllerAdded};
  Apply();
}

void PlayerControllerMapGameModeSync::OnDestroyed() {
  if (InputPlayer* player = Input::Current().GetPlayer(playerId))
    player->OnControllerAdded -= {this, &Self::OnControllerAdded};
}

void PlayerControllerMapGameModeSync::ChangeGameMode(int mode) {
  currentGameMode = static_cast<GameMode>(mode);
  Apply();
}

void PlayerControllerMapGameModeSync::Apply() {
  InputPlayer* player = Input::Current().GetPlayer(playerId);
  if (!player) return;
  player->SetAllMapsEnabled(false);
  player->SetMapsEnabled(currentGameMode == GameMode::Gameplay, "Default");
  player->SetMapsEnabled(true, "Menu");
}

}  // namespace gearlock

#pragma once
#include "engine/input/InputPlayer.h"
#include "game/core/Core.h"

namespace gearlock {

/// Switches one player's bindings between play and menus. Those of the menus are on in both.
class PlayerControllerMapGameModeSync : public Component {
  ENGINE_CLASS(PlayerControllerMapGameModeSync, Component)

 public:
  ENGINE_INNER_ENUM(GameMode, Gameplay, Menu);

  /// The number of a GameMode.
  void ChangeGameMode(int mode);

 private:
  void OnWake() override;
  void OnDestroyed() override;
  void OnControllerAdded(const ControllerNotice&) { Apply(); }
  void Apply();

  int playerId = 0;  // from 0
  GameMode currentGameMode = GameMode::Menu;
};

}  // namespace gearlock

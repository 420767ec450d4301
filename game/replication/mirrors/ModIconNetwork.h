#pragma once
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

/// A modifier's icon of the host. On a client it moves into the strip of its side and hides that peer's own icons.
class ModIconNetwork : public ViewMirror {
  ENGINE_CLASS(ModIconNetwork, ViewMirror)
  void Sync(SceneObject& view) override;
  void JoinStrip();

  Replicated<bool> IsAlly;
  Replicated<NetworkText<64>> ModifierID;
  Replicated<ModIconFigures> State;
};

}  // namespace gearlock

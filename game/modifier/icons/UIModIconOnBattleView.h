#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A modifier's icon on the battle screen.
/// Unfinished: it doesn't show a modifier yet.
class UIModIconOnBattleView : public Component {
  ENGINE_CLASS(UIModIconOnBattleView, Component)

 public:
  /// On the host of a session: has the icon mirrored.
  void SendModData();
};

}  // namespace gearlock

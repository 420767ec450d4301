#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PlayerDataVariable;

/// Answers the joined players' requests for vibration on their gamepads.
class XboxGamePadController : public Component {
  ENGINE_CLASS(XboxGamePadController, Component)

 public:
  void Vibrate(const std::string& eventID, const List<Ref<PlayerDataVariable>>& targetPlayers);

 private:
  void OnStart() override;
};

}  // namespace gearlock

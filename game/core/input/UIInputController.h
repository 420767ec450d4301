#pragma once
#include "engine/ui/InputModule.h"
#include "game/core/Core.h"

namespace gearlock {

/// Shuts the players out of the screens while somebody's controller is missing.
class UIInputController : public Component {
  ENGINE_CLASS(UIInputController, Component)

 private:
  void OnEnabled() override;
  void OnConnectionChanged();

  Ref<InputModule> _inputModule;
};

}  // namespace gearlock

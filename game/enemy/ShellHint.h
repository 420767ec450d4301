#pragma once
#include "engine/scene/Component.h"

namespace gearlock {

/// On the picture of a shell that only a stomp opens. Mirrors show and hide that picture too.
class Shell : public Component {
  ENGINE_CLASS(Shell, Component)

 public:
  static bool IsAnyAboard();

 private:
  void OnEnabled() override { _worn->Add(this); }
  void OnDisabled() override { _worn->Remove(this); }

  static inline GameLocal<List<Ref<Shell>>> _worn;
};

/// On the tool that opens shells: points it out while it lies about and a shell is aboard.
class ShellHint : public Component {
  ENGINE_CLASS(ShellHint, Component)

  void OnUpdate() override;

  Ref<SceneObject> _sign;
};

}  // namespace gearlock

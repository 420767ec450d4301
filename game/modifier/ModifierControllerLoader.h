#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ModifierController;

/// Makes the two modifier controllers, unless an earlier scene has: they last as long as the game, and any scene may be
/// the first.
class ModifierControllerLoader : public Component {
  ENGINE_CLASS(ModifierControllerLoader, Component)

 private:
  void OnWake() override;

  List<Ref<ModifierController>> _templates;
};

}  // namespace gearlock

#include "engine/object/Describe.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"

namespace gearlock {

/// Beside an atlas picker: shows the icon of the tank that a slot holds when this is switched on.
class TankIconView : public Component {
  ENGINE_CLASS(TankIconView, Component)

  void OnEnabled() override {
    if (const Ref<TankVariable> tank = _slot->TankVariable()) Find<AtlasPicker>()->ChangeSprite(tank->IconID());
  }

  Ref<TankData> _slot;
};

DESCRIBE(TankIconView) {
  FIELDS(_slot);
  REQUIRED(_slot);
}

}  // namespace gearlock

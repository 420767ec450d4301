#include "engine/object/Describe.h"
#include "game/data/definitions/TankData.h"

namespace gearlock {

/// Shows its children only when the slot holds a tank.
class TankCheckerIsExist : public Component {
  ENGINE_CLASS(TankCheckerIsExist, Component)

  void OnEnabled() override {
    for (const Ref<SceneObject>& child : GetObject().Children()) child->SetActive(bool(_tankdata->TankVariable()));
  }

  Ref<TankData> _tankdata;
};

DESCRIBE(TankCheckerIsExist) {
  FIELDS(_tankdata);
  REQUIRED(_tankdata);
}

}  // namespace gearlock

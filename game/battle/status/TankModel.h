#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class TankData;

/// One tank slot as its views see it. Turns dirty when the slot gets another tank.
class TankModel : public ChangeableBaseModel {
 public:
  explicit TankModel(Ref<TankData> data);

  /// None for an empty slot.
  Ref<SceneObject> TankPrefab() const;

 private:
  Ref<TankData> _data;
};

}  // namespace gearlock

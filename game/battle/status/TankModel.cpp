#include "game/battle/status/TankModel.h"

#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

TankModel::TankModel(Ref<TankData> data) : _data(data) {
  if (_data) _data->OnTankChanged += {this, &TankModel::SetDirty};
}

Ref<SceneObject> TankModel::TankPrefab() const {
  const Ref<TankVariable> tank = _data ? _data->TankVariable() : nullptr;
  return tank ? tank->LoadPrefab() : nullptr;
}

}  // namespace gearlock

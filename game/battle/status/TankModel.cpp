#include "game/battle/status/TankModel.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

DESCRIBE(TankModel) { FIELDS(_isPlayer, _data, _gameResult); }

TankModel::TankModel(Ref<TankData> data) : _data(data) { FollowSlot(); }

TankModel::~TankModel() { AssetStore::Destroy(_ownData); }

void TankModel::FollowSlot() {
  if (!_data) return;
  _data->OnTankChanged -= {this, &TankModel::SetDirty};
  _data->OnTankChanged += {this, &TankModel::SetDirty};
}

void TankModel::ChangeTank(const std::string& tankName) {
  if (_data) return _data->SetTank(tankName);
  _data = _ownData = TankData::Create(tankName);
  SetDirty();
  FollowSlot();
}

Ref<SceneObject> TankModel::TankPrefab() const {
  const Ref<TankVariable> tank = _data ? _data->TankVariable() : nullptr;
  return tank ? tank->LoadPrefab() : nullptr;
}

bool TankModel::Result() const { return _gameResult && _gameResult->Value(); }

}  // namespace gearlock

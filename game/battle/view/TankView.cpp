#include "game/battle/view/TankView.h"

#include "engine/object/Describe.h"
#include "game/battle/status/TankModel.h"

namespace gearlock {

DESCRIBE(TankView) { FIELDS(isTankAlly, _visualParent, _reinitOnEnable, _onInitForceReplaceTank); }

void TankView::OnEnabled() {
  if (_reinitOnEnable && _model) Init(_model);
}

void TankView::Init(Shared<TankModel> model) {
  ClearValidateEvent();
  _model = std::move(model);
  SetBaseModel(_model);
  Initiated();
}

void TankView::Invalidate() {
  const Ref<SceneObject> prefab = _model ? _model->TankPrefab() : nullptr;
  if (_onInitForceReplaceTank || prefab != _currentTankPrefab) {
    Destroy(_currentTankModel);
    _currentTankPrefab = prefab;
    if (prefab) _currentTankModel = Copy(prefab, {.parent = _visualParent ? _visualParent : &GetObject()});
  }
  BaseView::Invalidate();
}

}  // namespace gearlock

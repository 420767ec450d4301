#include "game/battle/hud/UICharHealthController.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

Shared<UICharHealthModel> UICharHealthModel::OfPlayer(int playerId) {
  const auto model = Make<UICharHealthModel>();
  model->CharHealth = VariableGetter::GetPlayerHealth(playerId);
  model->CharMaxHealth = VariableGetter::GetPlayerMaxHealth(playerId);
  model->CharacterVar = VariableGetter::GetPlayer(playerId);
  return model;
}

DESCRIBE(UICharHealthController) {
  FIELDS(_view);
  OPERATIONS(Activate, Deactivate);
}

void UICharHealthController::SetModel(Shared<UICharHealthModel> model) {
  _initModel = std::move(model);
  if (_view) _view->Bind(_initModel);
}

}  // namespace gearlock

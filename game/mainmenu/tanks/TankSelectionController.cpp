#include "game/mainmenu/tanks/TankSelectionController.h"

#include "engine/object/Describe.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

DESCRIBE(TankSelectionController) {
  FIELDS(_tankInfoView, _tankSelectView, infoselect);
  OPERATIONS(SetInfoSelect, CloseInfoAndSelect);
}

void TankSelectionController::CloseInfoAndSelect() {
  _tankInfoView->Deactivate();
  _tankSelectView->Deactivate();
}

}  // namespace gearlock

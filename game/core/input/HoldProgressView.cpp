#include "game/core/input/HoldProgressView.h"

#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/widgets/MoverColor.h"

namespace gearlock {

DESCRIBE(HoldProgressView) { FIELDS(_holdImage, _checkedButton, _oppositeButton, _waitingTime, _crewWaitingTime); }

void HoldProgressView::Init(Shared<InputHold> model, Callback<void()> onSuccess) {
  _inputSuccess = std::move(onSuccess);
  ClearValidateEvent();
  SetBaseModel(model);
  Initiated();
  _wasShown = _holdImage->IsEnabled();
}

void HoldProgressView::AdditionalBaseModelSet(const Shared<IBaseModel>& model) {
  if (const Shared<InputHold> hold = model.As<InputHold>()) _holdModel = hold;
}

void HoldProgressView::Invalidate() {
  if (_holdModel) {
    const float held = _holdModel->GetProgress(_oppositeButton ? -_checkedButton : _checkedButton);
    const bool isCrewHere = VariableGetter::GetActivePlayerDataSet()->IsCrewHere();
    const float waitingTime = isCrewHere ? std::max(_waitingTime, _crewWaitingTime) : _waitingTime;
    _holdImage->SetFillAmount(held > 0 ? held / std::max(held, waitingTime) : 0);
    _holdImage->SetEnabled(_holdImage->FillAmount() > 0);
    if (_holdImage->FillAmount() == 1) _inputSuccess();
  }
  BaseView::Invalidate();
}

void HoldProgressView::ShowHolder(const InputController& player) {
  if (const Ref<MoverColor> color = _holdImage->Find<MoverColor>()) color->ShowPlayer(player);
}

void HoldProgressView::OnUpdate() {
  if (!_holdImage || _holdImage->IsEnabled() == _wasShown) return;
  _wasShown = !_wasShown;
  zuEventMonitor::IsWorldMapSelecting = _wasShown;
}

}  // namespace gearlock

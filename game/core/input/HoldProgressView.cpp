/*
 * Shows how long a button has been held as the fill of an image. Model changes reach Invalidate,
 * which sets the fill and calls the success callback, while OnUpdate passes the image's visibility
 * on to zuEventMonitor.
 */
#include "game/core/input/HoldProgressView.h"

#include "game/data/registry/zuEventMonitor.h"

namespace gearlock {

DESCRIBE(HoldProgressView) { FIELDS(_holdImage, _checkedButton, _oppositeButton, _waitingTime); }

void HoldProgressView::Init(Shared<InputHold> model, Callback<void()> onSuccess) {
  _inputSuccess = std::move(onSuccess);
  ClearValidateEvent();
  SetBaseModel(model);
  Initiated();
  // Starts from the image's present state, so OnUpdate reacts to later changes only.
  _wasShown = _holdImage->IsEnabled();
}

void HoldProgressView::AdditionalBaseModelSet(const Shared<IBaseModel>& model) {
  if (const Shared<InputHold> hold = model.As<InputHold>()) _holdModel = hold;
}

void HoldProgressView::Invalidate() {
  if (_holdModel) {
    const float held = _holdModel->GetProgress(_oppositeButton ? -_checkedButton : _checkedButton);
    // With a waiting time of 2, held 0.5 fills 0.25 and held 3 gives 3/3, exactly 1, which the
    // test for a full image relies on.
    _holdImage->SetFillAmount(held > 0 ? held / std::max(held, _waitingTime) : 0);
    _holdImage->SetEnabled(_holdImage->FillAmount() > 0);
    if (_holdImage->FillAmount() == 1) _inputSuccess();
  }
  BaseView::Invalidate();
}

void HoldProgressView::OnUpdate() {
  if (!_holdImage || _holdImage->IsEnabled() == _wasShown) return;
  _wasShown = !_wasShown;
  zuEventMonitor::IsWorldMapSelecting = _wasShown;
}

}  // namespace gearlock

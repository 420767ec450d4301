/*
 * Connects a view to its model. Initiated subscribes Invalidate to the model's OnDirty, and
 * ClearValidateEvent takes it off again; a model that isn't changeable is drawn only when set or
 * on request.
 */
#include "game/core/ui/BaseView.h"

namespace gearlock {

DESCRIBE(BaseView) {
  FIELDS(_actingParent);
  OPERATIONS(Invalidate, Activate, Deactivate);
}

void BaseView::OnWake() { PostAwake(); }

void BaseView::SetBaseModel(Shared<IBaseModel> model) {
  _baseModel = model;
  AdditionalBaseModelSet(model);
  Invalidate();
}

void BaseView::Initiated() {
  if (auto model = _baseModel.As<ChangeableBaseModel>()) model->OnDirty += {this, &BaseView::Invalidate};
}

void BaseView::Bind(Shared<IBaseModel> model) {
  // Must come before the new model is stored, as it unsubscribes from the one still held.
  ClearValidateEvent();
  SetBaseModel(std::move(model));
  Initiated();
}

void BaseView::ClearValidateEvent() {
  if (auto model = _baseModel.As<ChangeableBaseModel>()) model->OnDirty -= {this, &BaseView::Invalidate};
}

void BaseView::Invalidate() {
  // Writing false doesn't notify, so drawing can't trigger itself.
  if (auto model = _baseModel.As<ChangeableBaseModel>()) model->SetIsDirty(false);
}

void BaseView::Activate() { Shown().SetActive(true); }
void BaseView::Deactivate() { Shown().SetActive(false); }
bool BaseView::IsActive() const { return Shown().IsActiveSelf(); }

}  // namespace gearlock

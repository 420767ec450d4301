#include "game/scenes/pause/PauseItemView.h"

#include "engine/animation/Animator.h"
#include "engine/ui/EventSystem.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/scenes/pause/PauseDetailItemView.h"

namespace gearlock {

DESCRIBE(PauseItemView) {
  FIELDS(_itemAtlas, _overrideDetailScale);
  REQUIRED(_itemAtlas);
}
DESCRIBE(PauseItemViewRelicView) {}

void PauseItemView::Init(Shared<PauseDetailModel> model, Ref<PauseDetailItemView> detailView) {
  _detailView = detailView;
  Bind(std::move(model));
}

void PauseItemView::Invalidate() {
  if (!Model()) return;
  GetObject().SetName("Item " + Model()->GetIconID());
  _itemAtlas->ChangeSprite(Model()->GetIconID());
  BaseView::Invalidate();
}

void PauseItemView::OnSelect(const UiEvent&) {
  if (!_detailView) return;
  _detailView->Bind(Model());
  _detailView->SpawnAt(GetObject(), _overrideDetailScale);
}

void PauseItemView::OnDeselect(const UiEvent&) {
  if (_detailView) _detailView->Deactivate();
}

void PauseItemView::OnPointerExit(const PointerEvent& event) {
  const bool isMouse = event.pointer == -1;
  if (isMouse && event.system && event.system->Selected() == &GetObject()) event.system->ClearSelection();
}

void PauseItemView::AnimateAddition() {
  if (const auto animator = Find<Animator>()) animator->SetTrigger("addition");
}

void PauseItemView::AnimateRemoval() {
  if (const auto animator = Find<Animator>()) animator->SetTrigger("removal");
  _isToBeRemoved = true;
  StartRoutine(Vanish());
}

Routine PauseItemView::Vanish() {
  co_await RealSeconds(0.5f);
  Destroy(&GetObject());
}

void PauseItemView::OnDisabled() {
  if (_isToBeRemoved && !IsBeingDestroyed()) Destroy(&GetObject());
}

}  // namespace gearlock

/*
 * Shows short notices in a fixed number of slots. A request takes a notice from the pool, hangs it
 * under a free slot and plays it with a callback that gives it back. A slot counts as taken while
 * it has a child, so Init has to build the slots before the first request.
 */
#include "game/rewards/gains/QueuePopUpController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Rectangle.h"
#include "game/core/pool/GlobalPool.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/rewards/gains/QueuePopUpItemView.h"

namespace gearlock {

DESCRIBE(QueuePopUpView) {
  FIELDS(_container, _maxQueue);
  REQUIRED(_container);
}

// Only tops the list up to _maxQueue, so a second call adds nothing.
void QueuePopUpView::Init() {
  while (_queue.Count() < _maxQueue) {
    const Ref<SceneObject> slot = NewObject("Queue " + std::to_string(_queue.Count() + 1), _container);
    slot->Add<Rectangle>()->SetSize({});
    _queue.Add(slot);
  }
}

int QueuePopUpView::GetEmptyQueue() const {
  // Searches from the end: with 8 slots of which the last two are taken, the result is 5.
  int index = _queue.Count() - 1;
  while (index >= 0 && _queue[index]->ChildCount() > 0) --index;
  return index;
}

template <class Notice, class Content>
void QueuePopUpView::Show(const std::string& templateName, const Content& content) {
  const int slot = GetEmptyQueue();
  // Checked before the fetch, so a dropped notice never leaves the pool.
  if (slot < 0 || !GlobalPool::Instance) return;
  const Ref<SceneObject> notice = GlobalPool::Instance->Fetch(templateName, "UI/QueuePopUp");
  notice->SetParent(_queue[slot], false);
  notice->SetLocalScale(Vector3::One());
  notice->template Find<Notice>()->Show(content, [notice] { GlobalPool::Instance->ReturnToPool(notice); });
}

void QueuePopUpView::AddItem(Ref<ItemResourceData> newProjectile) {
  Show<QueuePopUpUpgradeView>("Prefab_QueuePopUp_Upgrade", newProjectile);
}

void QueuePopUpView::AddItem(const std::string& newText) {
  Show<QueuePopUpTextView>("Prefab_QueuePopUp_Text", newText);
}

DESCRIBE(QueuePopUpController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(RequestShowUpgrade, RequestShowText);
}

}  // namespace gearlock

#include "game/rewards/gains/QueuePopUpController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Rectangle.h"
#include "game/core/pool/GlobalPool.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantUpgradeView.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/rewards/faction/UIFactionView.h"
#include "game/rewards/gains/QueuePopUpItemView.h"
#include "game/rewards/treasure/UITreasureController.h"

namespace gearlock {

DESCRIBE(QueuePopUpView) {
  FIELDS(_container, _maxQueue);
  REQUIRED(_container);
}

void QueuePopUpView::Init() {
  while (_queue.Count() < _maxQueue) {
    const Ref<SceneObject> slot = NewObject("Queue " + std::to_string(_queue.Count() + 1), _container);
    slot->Add<Rectangle>()->SetSize({});
    _queue.Add(slot);
  }
}

int QueuePopUpView::GetEmptyQueue() const {
  int index = _queue.Count() - 1;
  while (index >= 0 && _queue[index]->ChildCount() > 0) --index;
  return index;
}

template <class Notice, class Content>
void QueuePopUpView::Show(const std::string& templateName, const Content& content) {
  const int slot = GetEmptyQueue();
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

void QueuePopUpController::RequestShowUpgrade(Ref<ItemResourceData> upgradedProjectile) {
  if (SceneManager::FindFirst<UIMerchantUpgradeView>()) return;
  ShowInTurn({this, [this, upgradedProjectile] { _view->AddItem(upgradedProjectile); }});
}

void QueuePopUpController::RequestShowText(const std::string& text) {
  ShowInTurn({this, [this, text] { _view->AddItem(text); }});
}

void QueuePopUpController::ShowInTurn(Callback<void()> notice) {
  if (_waiting.IsEmpty() && !IsCrewBusy()) return notice();
  _waiting.Add(notice);
}

bool QueuePopUpController::IsCrewBusy() {
  const Ref<FaderTransitionView> fader = FaderTransitionView::FaderInstance;
  const Ref<UITreasureController> treasure = UITreasureController::Instance;
  const Ref<UIFactionView> factions = SceneManager::FindFirst<UIFactionView>();
  return CutsceneExtension::IsCutscenePlaying() || (fader && fader->IsOnTransition()) ||
         (treasure && treasure->IsShowing()) || (factions && factions->IsActive());
}

void QueuePopUpController::OnUpdate() {
  constexpr float kBreath = 0.8f;  // one talk or screen may follow another
  if (_waiting.IsEmpty()) return;
  _quietSeconds = IsCrewBusy() ? 0 : _quietSeconds + Time::Delta();
  if (_quietSeconds < kBreath || !_view->IsEmpty()) return;
  const Callback<void()> notice = _waiting.First();
  _waiting.RemoveAt(0);
  notice();
}

}  // namespace gearlock

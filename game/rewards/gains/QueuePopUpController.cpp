#include "game/rewards/gains/QueuePopUpController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScreenLock.h"
#include "game/core/pool/GlobalPool.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/merchant/UIMerchantUpgradeView.h"
#include "game/rewards/gains/GenericObjectGainView.h"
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

void QueuePopUpView::Clear() {
  for (const Ref<SceneObject>& slot : _queue)
    for (const Ref<SceneObject>& notice : slot->Children()) GlobalPool::Instance->ReturnToPool(notice);
}

static constexpr float kBreath = 0.8f;  // seconds: one talk or screen may follow another

DESCRIBE(QueuePopUpController) {
  REQUIRES(CanvasGroup);
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(RequestShowUpgrade, RequestShowText, RequestShowLasting, DropAll);
}

static bool IsAtStall() {
  const Ref<UIMerchantMainController> stall = UIMerchantMainController::Instance;
  return stall && stall->IsOpen();
}

void QueuePopUpController::RequestShowUpgrade(Ref<ItemResourceData> upgradedProjectile) {
  if (SceneManager::FindFirst<UIMerchantUpgradeView>()) return;
  _isMerchantsAnswer = IsAtStall();
  ShowInTurn({{this, [this, upgradedProjectile] { _view->AddItem(upgradedProjectile); }}});
}

void QueuePopUpController::RequestShowText(const std::string& text) {
  ShowInTurn({{this, [this, text] { _view->AddItem(text); }}});
}

void QueuePopUpController::RequestShowLasting(const std::string& text) {
  ShowInTurn({{this, [this, text] { _view->AddItem(text); }}, true});
}

void QueuePopUpController::DropAll() {
  _waiting.RemoveWhere([](const Notice& notice) { return !notice.isLasting; });
  if (!_showsLasting) _view->Clear();
}

void QueuePopUpController::ShowInTurn(const Notice& notice) {
  if (!_waiting.IsEmpty() || _isCatchingUp || IsCrewBusy(notice.isLasting)) return void(_waiting.Add(notice));
  _quietSeconds = kBreath;
  Show(notice);
}

void QueuePopUpController::Show(const Notice& notice) {
  _showsLasting |= notice.isLasting;
  notice.show();
}

bool QueuePopUpController::IsCrewBusy(bool isLasting) const {
  if (_isMerchantsAnswer && IsAtStall()) return false;
  if (isLasting && SceneManager::IsLoaded("GameplayScene")) return true;
  const Ref<UITreasureController> treasure = UITreasureController::Instance;
  return ScreenLock::IsAnyEnabled() || (treasure && treasure->IsRewarding()) || GenericObjectGainView::IsAnyShown();
}

void QueuePopUpController::OnUpdate() {
  const bool isEmpty = _view->IsEmpty();
  _isCatchingUp &= !isEmpty;
  _showsLasting &= !isEmpty;
  _isMerchantsAnswer &= IsAtStall();
  if (_waiting.IsEmpty() && isEmpty) return;
  const bool isLasting = isEmpty ? _waiting.First().isLasting : _showsLasting;
  _quietSeconds = IsCrewBusy(isLasting) ? 0 : _quietSeconds + Time::Delta();
  const bool isQuiet = _quietSeconds >= kBreath;
  Find<CanvasGroup>()->alpha = isQuiet ? 1 : 0;  // else it would lie over faces and cards
  if (!isQuiet || _waiting.IsEmpty() || !isEmpty) return;
  const Notice notice = _waiting.First();
  _waiting.RemoveAt(0);
  _isCatchingUp = true;
  Show(notice);
}

}  // namespace gearlock

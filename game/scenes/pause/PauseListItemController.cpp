#include "game/scenes/pause/PauseListItemController.h"

#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/scenes/pause/PauseItemView.h"
#include "game/scenes/pause/PauseListRelay.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(PauseListItemController) {
  FIELDS(_template, _category, _reverseDetailView);
  REQUIRED(_template);
  OPERATIONS(ShowItems, ShowMod);
}

void PauseListItemController::OnEnabled() {
  if (Role::IsClient()) return;  // the host tells what there is
  ShowItems();
  if (_category == EPauseItemCategory::Projectile) {
    ItemResDataBankVar& bank = *VariableGetter::GetCurrentCurrentProjectileBank();
    WhileEnabled(bank.OnAdd, {this, &Self::ProjectileAdded});
    WhileEnabled(bank.OnRemove, {this, &Self::ProjectileRemoved});
    WhileEnabled(bank.OnUpgraded, {this, &Self::ProjectileUpgraded});
  } else {
    VariableModifiers& modifiers = *VariableGetter::GetAllyActiveModifier();
    WhileEnabled(modifiers.OnValueAdded, {this, &Self::ModAdded});
    WhileEnabled(modifiers.OnValueRemoved, {this, &Self::ModRemoved});
  }
}

void PauseListItemController::OnDisabled() {
  if (_detailView && !IsBeingDestroyed()) _detailView->Deactivate();
}

PauseListItemController::Entries PauseListItemController::GetItemByCategory() const {
  Entries entries;
  if (_category == EPauseItemCategory::Projectile) {
    for (const Ref<ItemResourceData>& projectile : VariableGetter::GetCurrentCurrentProjectileBank()->Value())
      entries.Add(Make<PauseDetailProjectileModel>(projectile));
  } else if (_category == EPauseItemCategory::Mod) {
    entries = GetRelicItem(ModifierType::Mod);
    for (const Shared<PauseDetailModel>& machine : GetRelicItem(ModifierType::Machine)) entries.Add(machine);
  }
  return entries;
}

PauseListItemController::Entries PauseListItemController::GetRelicItem(ModifierType type) {
  Entries entries;
  for (const Ref<ModifierData>& modifier : VariableGetter::GetAllActiveModifier())
    if (modifier->Type() == type && !modifier->IsHidden()) entries.Add(Make<PauseDetailRelicModel>(modifier));
  return entries;
}

void PauseListItemController::ShowItems() {
  shownItems = GetItemByCategory();
  if (!shownItems.IsEmpty()) ClearNetworkItems();
  for (int i = 0; i < shownItems.Count(); ++i) {
    ShowEntry(i);
    StartRoutine(SendToRPCItemData(shownItems[i]->GetIconID(), i == 0));
  }
  for (int i = shownItems.Count(); i < _instantatiatedItems.Count(); ++i) _instantatiatedItems[i]->Deactivate();
}

Ref<SceneObject> PauseListItemController::Container() const { return _template->GetObject().Parent(); }
Ref<PauseItemView> PauseListItemController::NewItemView() const { return Copy(_template, {.parent = Container()}); }

Ref<PauseItemView> PauseListItemController::ShowEntry(int index) {
  while (_instantatiatedItems.Count() <= index) _instantatiatedItems.Add(NewItemView());
  if (const Ref<SceneObject> card = shownItems[index]->GetItemDetailPrefab(); card && !_detailView) {
    _detailView = Copy(card, {.parent = Container()})->Find<PauseDetailItemView>();
    if (_reverseDetailView) _detailView->Reverse();
    _detailView->Deactivate();
  }
  const Ref<PauseItemView> view = _instantatiatedItems[index];
  view->Activate();
  view->Init(shownItems[index], _detailView);
  return view;
}

void PauseListItemController::AddItem(Shared<PauseDetailModel> entry) {
  shownItems.Add(entry);
  ShowEntry(shownItems.Count() - 1)->AnimateAddition();
  StartRoutine(SendToRPCItemData(entry->GetIconID(), false));
}

void PauseListItemController::RemoveItem(const PauseDetailModel& entry) {
  const int index = shownItems.FindIndex([&](const auto& shown) { return shown->GetName() == entry.GetName(); });
  if (index < 0 || !_instantatiatedItems[index]->GetObject().IsActiveInHierarchy()) return;
  const Ref<PauseItemView> view = _instantatiatedItems[index];
  StartRoutine(SendToRPCRemoveItemData(view->ItemAtlas()->AssetName()));
  // Out of the list, so that the others close up while it fades.
  if (const Ref<SceneObject> parent = GetObject().Parent()) view->GetObject().SetParent(parent->Parent());
  _instantatiatedItems.RemoveAt(index);
  shownItems.RemoveAt(index);
  view->AnimateRemoval();
}

void PauseListItemController::ProjectileAdded(Ref<ItemResourceData> projectile) {
  AddItem(Make<PauseDetailProjectileModel>(projectile));
}

void PauseListItemController::ProjectileRemoved(Ref<ItemResourceData> projectile) {
  if (projectile) RemoveItem(*Make<PauseDetailProjectileModel>(projectile));
}

void PauseListItemController::ProjectileUpgraded(Ref<ItemResourceData> result) {
  if (!result) return;
  ProjectileRemoved(result->upgradableFrom);
  ProjectileAdded(result);
}

void PauseListItemController::ModAdded(Ref<ModifierData> modifier) { AddItem(Make<PauseDetailRelicModel>(modifier)); }

void PauseListItemController::ModRemoved(Ref<ModifierData> modifier) {
  if (modifier) RemoveItem(*Make<PauseDetailRelicModel>(modifier));
}

// The clients' copies. They hear of additions and removals in their order.

static Routine AfterThisFrame() {
  co_await EndOfFrame();
  co_await NextFrame();
}

Routine PauseListItemController::SendToRPCItemData(std::string iconName, bool clear) {
  co_await AfterThisFrame();
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<PauseListRelay>())
    relay->RPC_SendListItemObj(iconName, CategoryWord(), clear);
}

Routine PauseListItemController::SendToRPCRemoveItemData(std::string iconName) {
  co_await AfterThisFrame();
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<PauseListRelay>())
    relay->RPC_SendListRemoveItemObj(iconName, CategoryWord());
}

List<Ref<PauseListItemController>> PauseListItemController::Receivers(const std::string& categoryWord) {
  List<Ref<PauseListItemController>> lists = SceneManager::FindAll<PauseListItemController>();
  lists.RemoveWhere([&](const Ref<PauseListItemController>& list) {
    const bool isFilled =
        list->_category == EPauseItemCategory::Projectile || list->_category == EPauseItemCategory::Mod;
    return !isFilled || list->CategoryWord() != categoryWord;
  });
  return lists;
}

void PauseListItemController::ReceiveItem(const std::string& categoryWord, const std::string& iconName, bool clear) {
  for (const auto& list : Receivers(categoryWord)) list->SetGeneratedItemFromRPC(iconName, clear);
}

void PauseListItemController::ReceiveRemoval(const std::string& categoryWord, const std::string& iconName) {
  for (const auto& list : Receivers(categoryWord)) list->SetRemoveItemFromRPC(iconName);
}

void PauseListItemController::SetGeneratedItemFromRPC(const std::string& iconName, bool clear) {
  constexpr int kMost = 200;  // no crew has found that many
  if (clear) ClearNetworkItems();
  if (NetworkItems.Count() >= kMost) return;
  const Ref<PauseItemView> view = NewItemView();
  view->Activate();
  view->ItemAtlas()->ChangeSprite(iconName);
  NetworkItems.Add(view);
  for (const Ref<PauseItemView>& own : _instantatiatedItems) own->Deactivate();
}

void PauseListItemController::SetRemoveItemFromRPC(const std::string& iconName) {
  const int index = NetworkItems.FindIndex(
      [&](const Ref<PauseItemView>& view) { return view->IsActive() && view->ItemAtlas()->AssetName() == iconName; });
  if (index < 0) return;
  Destroy(&NetworkItems[index]->GetObject());
  NetworkItems.RemoveAt(index);
}

void PauseListItemController::ClearNetworkItems() {
  for (const Ref<PauseItemView>& view : std::exchange(NetworkItems, {})) Destroy(&view->GetObject());
}

}  // namespace gearlock

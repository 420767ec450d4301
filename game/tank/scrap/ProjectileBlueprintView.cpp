#include "game/tank/scrap/ProjectileBlueprintView.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/replication/GameplayNetworkingInstantiator.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ProjectileBlueprintView) {
  FIELDS(_canvas, _canvasCamera, blueprintItemTemplate, projectileScrapOnQueue, eventMakeBlueprintFail);
  REQUIRED(projectileScrapOnQueue, eventMakeBlueprintFail);
  OPERATIONS(InitItems);
}

namespace {

constexpr float kSlotsPerSecond = 5;
constexpr float kDealDelay = 0.3f, kConsumeTime = 1;  // seconds

Ref<ProjectileBlueprintItemSet> Queue() { return ProjectileBlueprintController::blueprintOnQueueSet(); }

}  // namespace

void ProjectileBlueprintView::OnWake() {
  if (!instance) instance = this;
}

void ProjectileBlueprintView::OnEnabled() {
  if (Role::IsClient()) return;
  Queue()->SetOnValueChange({this, &Self::OnScrapOnQueueChange});
  Queue()->SetOnValueAdded({this, &Self::AddItemToQueue});
  Queue()->SetOnValueRemoved({this, &Self::RemoveItemFromQueue});
  WhileEnabled(projectileScrapOnQueue->onValueChange, {this, &Self::OnScrapOnQueueChange});
  eventMakeBlueprintFail->RegisterOnRaise({this, &Self::OnBlueprintFail});
}

void ProjectileBlueprintView::OnDisabled() {
  Queue()->UnsetOnValueChange({this, &Self::OnScrapOnQueueChange});
  Queue()->UnsetOnValueAdded({this, &Self::AddItemToQueue});
  Queue()->UnsetOnValueRemoved({this, &Self::RemoveItemFromQueue});
  eventMakeBlueprintFail->UnregisterOnRaise({this, &Self::OnBlueprintFail});
}

// Cards come and go.

void ProjectileBlueprintView::InitItems() {
  if (Role::IsHostOrOffline()) StartRoutine(DealQueuedItems());
}

Routine ProjectileBlueprintView::DealQueuedItems() {
  for (const Shared<ProjectileBluprintItem>& blueprint : List(Queue()->Items())) {
    if (Queue()->Items().Contains(blueprint)) AddItemToQueue(blueprint);  // it may have been made meanwhile
    co_await Seconds(kDealDelay);
  }
}

int ProjectileBlueprintView::IndexOf(const Shared<ProjectileBluprintItem>& blueprint) const {
  return _blueprintItems.FindIndex([&](const auto& card) { return card->IsDataEqual(blueprint); });
}

void ProjectileBlueprintView::AddItemToQueue(Shared<ProjectileBluprintItem> addedItem) {
  if (IndexOf(addedItem) >= 0) return LogWarning("Blueprint item already exists in queue!");
  Show(*_blueprintItems.Add(CreateNewBlueprintView()), addedItem);
}

Routine ProjectileBlueprintView::ChangeItemViewCorout(Ref<ProjectileBlueprintItemView> card,
                                                      Shared<ProjectileBluprintItem> blueprint) {
  Show(*card, blueprint);
  co_await NextFrame();
}

void ProjectileBlueprintView::Show(ProjectileBlueprintItemView& card,
                                   const Shared<ProjectileBluprintItem>& blueprint) const {
  card.Init(blueprint);
  card.UpdateInfo(projectileScrapOnQueue->scraps());
}

Ref<ProjectileBlueprintItemView> ProjectileBlueprintView::CreateNewBlueprintView() {
  const Ref<ProjectileBlueprintItemView> card = Copy(blueprintItemTemplate, {.parent = &GetObject()});
  card->SetActive(true);
  Place(*card, maxItemDisplayedOnView);
  if (Role::IsHost() && GameplayNetworkingInstantiator::Instance)
    GameplayNetworkingInstantiator::Instance->SpawnBlueprintItemViewNetwork(Role::LocalPlayer().id, &card->GetObject());
  return card;
}

void ProjectileBlueprintView::RemoveItemFromQueue(Shared<ProjectileBluprintItem> removedItem) {
  const int index = IndexOf(removedItem);
  if (index < 0) return;
  const Ref<ProjectileBlueprintItemView> card = _blueprintItems[index];
  _blueprintItems.RemoveAt(index);
  card->GetObject().SetParent(GetObject().Parent(), true);
  card->UpdateInfo(projectileScrapOnQueue->scraps());  // the controller hears of the last piece before the cards do
  card->Consume();
  Destroy(&card->GetObject(), kConsumeTime);
}

// Sliding.

void ProjectileBlueprintView::OnUpdate() {
  for (int i = 0; i < _blueprintItems.Count(); ++i) {
    ProjectileBlueprintItemView& card = *_blueprintItems[i];
    const float slot = SlotOf(card);
    const bool isMoving = slot > i + 1e-5f;
    if (isMoving) Place(card, MoveTowards(slot, float(i), kSlotsPerSecond * Time::Delta()));
    card.SetMoving(isMoving);
  }
}

float ProjectileBlueprintView::SlotWidth() const { return Find<Rectangle>()->Width() / maxItemDisplayedOnView; }

float ProjectileBlueprintView::SlotOf(const ProjectileBlueprintItemView& card) const {
  return card.Find<Rectangle>()->AnchoredPosition().x / SlotWidth() - 0.5f;
}

void ProjectileBlueprintView::Place(ProjectileBlueprintItemView& card, float slot) const {
  Rectangle& place = *card.Find<Rectangle>();
  place.SetAnchoredPosition({(slot + 0.5f) * SlotWidth(), place.AnchoredPosition().y});
}

// The recycler.

void ProjectileBlueprintView::OnScrapOnQueueChange() {
  for (const Ref<ProjectileBlueprintItemView>& card : _blueprintItems)
    card->UpdateInfo(projectileScrapOnQueue->scraps());
}

void ProjectileBlueprintView::OnBlueprintFail() {
  for (const Ref<ProjectileBlueprintItemView>& card : _blueprintItems) card->FailAnimation();
}

}  // namespace gearlock

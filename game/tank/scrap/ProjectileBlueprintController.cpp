/*
 * Deals projectile cards from the bank into a queue of blueprints, and dispenses a projectile when
 * the queued scrap completes a recipe or fits none. On the host or offline, each change of the
 * scrap queue runs OnScrapQueueChange, which dispenses and clears the scrap. A card moves from the
 * possible pool to the queue, then to the used pool, and back once the possible pool has run dry.
 * The bank must be stocked before the queue is filled. Clients take over both queues through
 * FollowHost.
 */
#include "game/tank/scrap/ProjectileBlueprintController.h"

#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/session/Role.h"
#include "game/tank/scrap/CraftingQueues.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ProjectileBlueprintController) {
  FIELDS(_failedBlueprintItem, varCurrentPlayerItemBank, projectileScrapOnQueueSet, eventItemAddedToDispenserQueue,
         eventItemDispensed, eventMakeBlueprintSuccess, eventMakeBlueprintFail);
  REQUIRED(varCurrentPlayerItemBank, projectileScrapOnQueueSet);
  OPERATIONS(StartSetAmmo, SendDataAmmoToClient, ForceDispenseBlueprint);
}

namespace {

const List<Shared<ProjectileBluprintItem>>& Blueprints() {
  return ProjectileBlueprintController::blueprintOnQueueSet()->Items();
}

std::string IdOf(const ProjectileBluprintItem& blueprint) { return blueprint.projectileInstance->initialData->GetID(); }

bool IsQueueFull() { return Blueprints().Count() >= GlobalConstant::instance()->maxItemOnQueue; }

/// None unless this is the host of a session.
Ref<GameplayPlayerCharacterRPC> RelayToClients() {
  const Ref<GameplayPlayerCharacterRPC> relay = *GameplayPlayerCharacterRPC::instance;
  return relay && relay->HasStateAuthority() ? relay : nullptr;
}

}  // namespace

Ref<ProjectileBlueprintItemSet> ProjectileBlueprintController::blueprintOnQueueSet() {
  if (!_blueprintOnQueueSet) _blueprintOnQueueSet = ProjectileBlueprintItemSet::Create();
  return *_blueprintOnQueueSet;
}

void ProjectileBlueprintController::OnEnabled() {
  // Clients don't listen, so the scrap that FollowHost puts in their queue dispenses nothing
  // there.
  if (Role::IsHostOrOffline())
    WhileEnabled(projectileScrapOnQueueSet->onValueChange, {this, &Self::OnScrapQueueChange});
}

void ProjectileBlueprintController::OnStart() {
  blueprintOnQueueSet()->ClearItem();
  projectileScrapOnQueueSet->Clear();
  _possibleItemPool.Clear();
  _usedItemPool.Clear();
  // The override wins over the described field, and the default projectile steps in when neither
  // yields one.
  if (const std::string id = _failedItemIDOverrideVariable()->Value(); !id.empty())
    _failedBlueprintItem = VariableGetter::GetProjectileDatabase()->Get(id);
  if (!_failedBlueprintItem) _failedBlueprintItem = VariableGetter::GetTankAIDefaultProjectile();
  if (!Role::IsConnected()) StartSetAmmo();
}

// Drawing cards.

void ProjectileBlueprintController::StartSetAmmo() {
  SetItemBank();
  SetFillItem();
}

void ProjectileBlueprintController::SetItemBank() {
  for (const Ref<ItemResourceData>& projectile : varCurrentPlayerItemBank->Value())
    if (projectile) AddItemToStock(Make<ItemResourceInstanceData>(projectile));
}

void ProjectileBlueprintController::AddItemToStock(Card card) { _possibleItemPool.Add(card); }

void ProjectileBlueprintController::SetFillItem() {
  // Draws are random, so a client's own would differ from the host's.
  if (Role::IsClient()) return;
  // A small bank ends the loop early: with three cards and room for five, the fourth try finds
  // both pools empty and returns none.
  while (!IsQueueFull())
    if (!TryToFillNextItemOnQueue()) return;
}

ProjectileBlueprintController::Card ProjectileBlueprintController::TryToFillNextItemOnQueue() {
  // Used cards come back just when no other is left to draw, which keeps a card from repeating
  // before the rest have come.
  if (_possibleItemPool.IsEmpty()) ReturnItemPool();
  Card card;
  // The draw leaves the card in the pool; AddItemToQueue takes it out.
  if (GetRandomAvailableItemData(card)) AddItemToQueue(card);
  return card;
}

void ProjectileBlueprintController::ReturnItemPool() { _possibleItemPool.AddRange(std::exchange(_usedItemPool, {})); }

bool ProjectileBlueprintController::GetRandomAvailableItemData(Card& card) const {
  if (_possibleItemPool.IsEmpty()) {
    Logger::Log("item run out of stock");
    return false;
  }
  Logger::Log("Add Randomizing item Blueprint");
  card = RandomItem(_possibleItemPool);
  return true;
}

void ProjectileBlueprintController::ItemSpawned(Card card) { _possibleItemPool.Remove(card); }

void ProjectileBlueprintController::AddItemToQueue(Card card) {
  Logger::Log("AddItemToQueue - , Current Count: " + std::to_string(Blueprints().Count()));
  ItemSpawned(card);
  // The blueprint is made before it joins the queue, so the list it is given holds just the
  // others.
  blueprintOnQueueSet()->AddItem(Make<ProjectileBluprintItem>(card, Blueprints()));
  RaiseIfSet(eventItemAddedToDispenserQueue, card);
}

void ProjectileBlueprintController::SendDataAmmoToClient(Card card) {
  const auto relay = RelayToClients();
  // With a single active player there is no client to tell.
  if (!relay || relay->Runner()->ActivePlayers().Count() <= 1) return;
  relay->RPCSetBlueprintDataToClient(card->initialData->GetID());
  Logger::Log("SendDataToClient: " + card->initialData->GetID());
}

void ProjectileBlueprintController::SetDataToClient(std::string projectileID) {
  if (Role::IsHost()) return;
  if (IsQueueFull()) return Logger::Log("Blueprint queue is already full!");
  Logger::Log("SetDataToClient: " + projectileID);
  if (const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(projectileID))
    AddItemToQueue(Make<ItemResourceInstanceData>(projectile));
}

CraftingQueues ProjectileBlueprintController::Queues() const {
  CraftingQueues queues{.scraps = projectileScrapOnQueueSet->scraps()};
  for (const auto& blueprint : Blueprints()) queues.blueprints.Add({IdOf(*blueprint), blueprint->recipe});
  return queues;
}

void ProjectileBlueprintController::FollowHost(const CraftingQueues& host) {
  const List<QueuedBlueprint>& wanted = host.blueprints;
  // Own A, B, C against the host's A, C, D: A stays, B goes, C moves into its place and matches,
  // and D is added afterwards. The index stands still on a removal because the next blueprint
  // moves up. Whatever lies beyond the host's count goes too, which keeps the recipe loop within
  // the host's list.
  for (int i = 0; i < Blueprints().Count();) {
    const Shared<ProjectileBluprintItem> blueprint = Blueprints()[i];
    if (i < wanted.Count() && IdOf(*blueprint) == wanted[i].projectileID)
      ++i;
    else
      blueprintOnQueueSet()->RemoveItem(blueprint);
  }
  for (int i = Blueprints().Count(); i < wanted.Count(); ++i) SetDataToClient(wanted[i].projectileID);
  // A new blueprint was made from the ID alone, and a kept one may hold an outdated recipe, so
  // both take the host's.
  for (int i = 0; i < Blueprints().Count(); ++i) Blueprints()[i]->recipe = wanted[i].recipe;

  // An equal queue is left alone, so its listeners aren't stirred by a needless clearing and
  // refilling.
  if (projectileScrapOnQueueSet->scraps() == host.scraps) return;
  projectileScrapOnQueueSet->Clear();
  for (const QueuedScrap& scrap : host.scraps) projectileScrapOnQueueSet->AddItem(scrap);
}

// Turning scrap into projectiles.

List<int> ProjectileBlueprintController::GetPossibleBlueprintToMake(int& craftableProjectileIdx) const {
  const List<QueuedScrap>& scraps = projectileScrapOnQueueSet->scraps();
  craftableProjectileIdx = -1;
  List<int> possible;
  if (scraps.IsEmpty()) return possible;
  for (int i = 0; i < Blueprints().Count(); ++i) {
    if (!Blueprints()[i]->SlotsFilledBy(scraps)) continue;
    possible.Add(i);
    // The scrap is known to fit by now, so equal counts mean a full recipe. With recipes 1-2 and 1
    // and a single scrap 1, places 0 and 1 are both possible and 1 is the complete one. Of several
    // complete ones the first wins.
    if (scraps.Count() == Blueprints()[i]->recipe.Count() && craftableProjectileIdx < 0) craftableProjectileIdx = i;
  }
  return possible;
}

void ProjectileBlueprintController::OnScrapQueueChange() {
  int complete;
  const bool anyFits = !GetPossibleBlueprintToMake(complete).IsEmpty();
  const bool isSuccess = complete >= 0;
  if (isSuccess) {
    DispenseItem(Blueprints()[complete]->projectileInstance);
  } else {
    // Scrap that still fits some recipe waits for more. An empty queue has to stop here as well,
    // or clearing the scrap would count as a failed recipe when it is reported as a change.
    if (anyFits || projectileScrapOnQueueSet->scraps().IsEmpty()) return;
    // This passes the plain projectile, not a card, so neither the pools nor the blueprints
    // change.
    DispenseItem(_failedBlueprintItem);
    projectileScrapOnQueueSet->Clear();
  }
  AnnounceResult(isSuccess);
  if (const auto relay = RelayToClients()) relay->Rpc_BroadcastBlueprintSuccess(isSuccess);
}

void ProjectileBlueprintController::AnnounceResult(bool isSuccess) {
  RaiseIfSet(isSuccess ? eventMakeBlueprintSuccess : eventMakeBlueprintFail);
}

// The order matters. The card enters the used pool before the refill, so that even a bank of one
// card can be dealt again at once. Its blueprint leaves before the new one is made, and so is not
// among those the new one is given. The scrap goes last, when the queue is already whole again.
// The card is taken by value because the blueprint that held it is removed on the way.
void ProjectileBlueprintController::DispenseItem(Card dispensedItem) {
  if (Blueprints().IsEmpty()) return;
  _usedItemPool.Add(dispensedItem);
  DispenseItem(dispensedItem->initialData);
  blueprintOnQueueSet()->RemoveItem(dispensedItem);
  TryToFillNextItemOnQueue();
  projectileScrapOnQueueSet->Clear();
}

void ProjectileBlueprintController::DispenseItem(Ref<ItemResourceData> dispensedProjectile) {
  if (dispensedProjectile) RaiseIfSet(eventItemDispensed, Make<ItemResourceInstanceData>(dispensedProjectile));
}

// Needs no scrap, but whatever scrap is queued is cleared along with it.
void ProjectileBlueprintController::ForceDispenseBlueprint(int index) {
  if (index < 0 || index >= Blueprints().Count()) return;
  DispenseItem(Blueprints()[index]->projectileInstance);
  AnnounceResult(true);
}

}  // namespace gearlock

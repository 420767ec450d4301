/*
 * Ties a player's network objects (controller, indicator, health bar, prompts) to the scene on
 * each peer, and keeps the clients' crafting queues equal to the host's. Binding has two ways in:
 * the host's four calls in order, and OnUpdate, which does the same steps from the replicated
 * records when the calls came too early. _bound keeps the two from binding one controller twice.
 * The queues travel as state: the host writes them in OnLateUpdate, and clients apply them there
 * after a change notice.
 */
#include "game/replication/GameplayPlayerCharacterRPC.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkObject.h"
#include "engine/ui/Canvas.h"
#include "game/battle/hud/UICharHealthController.h"
#include "game/battle/hud/UIPlayerOnboardingController.h"
#include "game/battle/sound/GameplaySoundController.h"
#include "game/character/CharacterController.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/session/SessionCrew.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"

namespace gearlock {

DESCRIBE(GameplayPlayerCharacterRPC) {
  FIELDS(eventMakeBlueprintSuccess, eventMakeBlueprintFail);
  REPLICATED(_records);
  REPLICATED_WITH_NOTICE(_queues, OnQueuesChanged);
  // Everyone includes the host, which binds its own copies through the same code; the notices
  // further down go to clients alone.
  REMOTE(RPCSpawnIndicatorsAction, Host, Everyone);
  REMOTE(RPCSpawnControlAction, Host, Everyone);
  REMOTE(RPCSpawnHealthUI, Host, Everyone);
  REMOTE(RPCSpawnOnboardingUI, Host, Everyone);
  REMOTE(RPCSetBlueprintDataToClient, Host, Clients);
  REMOTE(Rpc_BroadcastBlueprintSuccess, Host, Clients);
  REMOTE(Rpc_BroadcastPlayMusic, Host, Clients);
}

namespace {

Ref<GameplayPlayerCharacterManager> Manager() { return GameplayPlayerCharacterManager::InScene(); }

template <class T>
Ref<T> OfPlayer(int network_id) {
  // Goes through all candidates: one without a network object is passed over, and if several fit,
  // the last wins. The result stays empty when nothing matches.
  Ref<T> found;
  for (const Ref<T>& candidate : SceneManager::FindAll<T>(true))
    if (const Ref<NetworkObject> object = candidate->template Find<NetworkObject>();
        object && object->InputAuthority().id == network_id)
      found = candidate;
  return found;
}

/// Names a player's object and puts it in its place; none when it is missing.
template <class T>
Ref<T> Adopt(int network_id, const std::string& name, const Component& parent) {
  const Ref<T> part = OfPlayer<T>(network_id);
  if (!part) {
    Logger::LogError("Could not find " + name + " for network_id: " + std::to_string(network_id));
    return {};
  }
  // The id tells the players' objects apart: for id 3, CharacterController becomes
  // CharacterController3.
  part->GetObject().SetName(name + std::to_string(network_id));
  part->GetObject().SetParent(&parent.GetObject(), false);
  return part;
}

void BindIndicator(int network_id) { Adopt<GrabableIndicator>(network_id, "GrabableIndicator", *Manager()); }

/// None for a record that makes no sense.
Ref<CharacterController> BindController(int network_id, const std::string& playerData) {
  const auto record = GameplayPlayerCharacterManager::ReadPlayerRecord(playerData);
  if (!record) return {};
  const auto controller = Adopt<CharacterController>(network_id, "CharacterController", *Manager());
  Manager()->controllers.Add(controller);
  // Set before the controller is initialised, as the catch-up in OnUpdate reads the id back from
  // the controller for the health bar and prompts.
  record->data->SetId(Manager()->PlayerNumberOf(network_id, record->data->id()));
  // The indicator must exist by now, which CanBind has checked. The last argument is true only on
  // the peer that has input authority over this controller.
  controller->InitPlayerCharacter(record->data, OfPlayer<GrabableIndicator>(network_id),
                                  controller->HasInputAuthority());
  controller->InitCharacterSynch();
  SessionCrew::Remember({network_id}, record->data->usedCharacter());
  return controller;
}

void BindHealth(int playerId, int network_id) {
  if (const auto bar = Adopt<UICharHealthController>(network_id, "UIPlayerHealthController", *Manager()->playerCanvas))
    bar->SetModel(UICharHealthModel::OfPlayer(Manager()->PlayerNumberOf(network_id, playerId)));
}

/// The last step. A missing widget holds nobody up.
void BindOnboarding(int playerId, int network_id) {
  if (const auto prompts =
          Adopt<UIPlayerOnboardingController>(network_id, "UIPlayerOnboardingController", *Manager()->playerCanvas))
    prompts->Init(Manager()->PlayerNumberOf(network_id, playerId));
  Manager()->PlayerSpawnedFinish(network_id);
}

}  // namespace

// Binding a player's objects.

void GameplayPlayerCharacterRPC::RPCSpawnIndicatorsAction(int network_id) {
  REMOTE_CALL(RPCSpawnIndicatorsAction, network_id);
  if (Manager()) BindIndicator(network_id);
}

void GameplayPlayerCharacterRPC::RPCSpawnControlAction(int network_id, std::string Playerdata) {
  REMOTE_CALL(RPCSpawnControlAction, network_id, Playerdata);
  // Stored before the check that may return, so that a peer that cannot bind yet, the host
  // included, finds the record in OnUpdate.
  if (HasStateAuthority()) _records.Edit().Set(network_id, Playerdata);
  if (!CanBind(network_id)) return;
  // Marked before the record is read: a record that makes no sense is then not tried again each
  // frame.
  _bound.Set(network_id, OfPlayer<CharacterController>(network_id));
  BindController(network_id, Playerdata);
}

void GameplayPlayerCharacterRPC::RPCSpawnHealthUI(int currentPlayerId, int network_id) {
  REMOTE_CALL(RPCSpawnHealthUI, currentPlayerId, network_id);
  if (Manager()) BindHealth(currentPlayerId, network_id);
}

void GameplayPlayerCharacterRPC::RPCSpawnOnboardingUI(int currentPlayerId, int network_id) {
  REMOTE_CALL(RPCSpawnOnboardingUI, currentPlayerId, network_id);
  if (Manager()) BindOnboarding(currentPlayerId, network_id);
}

// Looks for both objects itself because Adopt logs an error for a missing one, and OnUpdate asks
// every frame.
bool GameplayPlayerCharacterRPC::CanBind(int network_id) const {
  return !_bound.Get(network_id) && GameplayPlayerCharacterManager::GetPlayerRef(network_id) && Manager() &&
         OfPlayer<CharacterController>(network_id) && OfPlayer<GrabableIndicator>(network_id);
}

/// Makes up for the calls that came before this peer had its scene.
void GameplayPlayerCharacterRPC::OnUpdate() {
  if (!IsSpawned()) return;
  // Walks a copy, since the host may remove a record inside the loop.
  for (const auto& [network_id, record] : Map(*_records)) {
    // The player has left. CanBind finds no player for the id either, so the removed record is not
    // bound below.
    if (HasStateAuthority() && !GameplayPlayerCharacterManager::GetPlayerRef(network_id))
      _records.Edit().Remove(network_id);
    if (!CanBind(network_id)) continue;
    _bound.Set(network_id, OfPlayer<CharacterController>(network_id));
    BindIndicator(network_id);
    const Ref<CharacterController> controller = BindController(network_id, record);
    if (!controller) continue;
    BindHealth(controller->playerData()->id(), network_id);
    BindOnboarding(controller->playerData()->id(), network_id);
  }
}

// The two queues.

Ref<ProjectileBlueprintController> GameplayPlayerCharacterRPC::Blueprints() {
  // Searched for again on each call until one is found, then kept.
  if (!projectileBlueprintController)
    projectileBlueprintController = SceneManager::FindFirst<ProjectileBlueprintController>(true);
  return projectileBlueprintController;
}

/// Calls tell the clients what enters the queues, with sound and sparks. What they hold in the end is state, which
/// leaves after those calls and reaches newcomers too.
void GameplayPlayerCharacterRPC::OnLateUpdate() {
  // Leaving here keeps _hasQueuesChanged set, so a notice that comes before the controller has
  // started is applied later. The flag starts out true, which also covers state that arrived with
  // no notice.
  if (!IsSpawned() || !Blueprints() || !Blueprints()->HasStarted()) return;
  if (HasStateAuthority()) {
    // Written only when different, so an unchanged frame makes no new state to send.
    if (const CraftingQueues queues = Blueprints()->Queues(); queues != *_queues) _queues = queues;
  } else if (std::exchange(_hasQueuesChanged, false)) {
    Blueprints()->FollowHost(_queues);
  }
}

// Notices for the clients.

void GameplayPlayerCharacterRPC::RPCSetBlueprintDataToClient(std::string projectileID) {
  REMOTE_CALL(RPCSetBlueprintDataToClient, projectileID);
  if (Blueprints()) Blueprints()->SetDataToClient(projectileID);
}

void GameplayPlayerCharacterRPC::Rpc_BroadcastBlueprintSuccess(bool Success) {
  REMOTE_CALL(Rpc_BroadcastBlueprintSuccess, Success);
  RaiseIfSet(Success ? eventMakeBlueprintSuccess : eventMakeBlueprintFail);
}

void GameplayPlayerCharacterRPC::Rpc_BroadcastPlayMusic(std::string id, bool isMusic) {
  REMOTE_CALL(Rpc_BroadcastPlayMusic, id, isMusic);
  if (const auto sound = SceneManager::FindFirst<GameplaySoundController>(true)) sound->PlayMusicFromRPC(id, isMusic);
}

}  // namespace gearlock

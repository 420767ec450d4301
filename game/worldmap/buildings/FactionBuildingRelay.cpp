/*
 * Carries the look of faction buildings from the host to the clients. A client's question holds a
 * position; the host finds the building there, reads its tank, item or animation, and answers
 * through the matching setter, which finds the building at the same position again and applies the
 * value. The two calls for flying items have no question before them. Nothing about a building is
 * stored here, so every call searches the scene afresh, and a position at which nothing is found
 * is passed over in silence.
 */
#include "game/worldmap/buildings/FactionBuildingRelay.h"

#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/worldmap/buildings/FactionBuildingController.h"
#include "game/worldmap/buildings/FactionBuildingView.h"

namespace gearlock {

// The pairs give the sender first and then the receiver: questions run from the clients to the
// host, and everything that changes a building runs from the host to the clients.
DESCRIBE(FactionBuildingRelay) {
  REMOTE(RPC_GetTankBuilding, Clients, Host);
  REMOTE(RPC_SetTankBuilding, Host, Clients);
  REMOTE(RPC_GetMissionBuilding, Clients, Host);
  REMOTE(RPC_SetMissionBuilding, Host, Clients);
  REMOTE(RPC_SetMissionBuildingPassItem, Host, Clients);
  REMOTE(RPC_WorldMissionSpawnPassedObj, Host, Clients);
  REMOTE(RPC_FactionBuildingAnimation, Clients, Host);
  REMOTE(RPC_SetFactionBuildingAnimation, Host, Clients);
  REMOTE(RPC_SetFactionBuildingAnimationLoop, Host, Clients);
}

// Compares positions for exact equality, so a building must stand at precisely the same
// coordinates on both sides to be found. Where several of the type share a position, the first one
// found wins. The result is empty when there is none, and callers have to test it.
template <class T>
static Ref<T> FindAt(const Vector3& position) {
  for (const Ref<T>& each : SceneManager::FindAll<T>())
    if (each->Position() == position) return each;
  return {};
}

// MayAsk comes before the search because FindAt goes through every building of the type. All three
// questions draw on the same allowance of a client, so asking about animations also uses up what
// is left for tanks and items.
void FactionBuildingRelay::RPC_GetTankBuilding(Vector3 pos) {
  REMOTE_CALL(RPC_GetTankBuilding, pos);
  if (!MayAsk(RemoteSender())) return;
  if (const auto building = FindAt<FactionBuildingAsTankController>(pos))
    RPC_SetTankBuilding(pos, building->VisualUsed());
}

void FactionBuildingRelay::RPC_SetTankBuilding(Vector3 pos, std::string tankName) {
  REMOTE_CALL(RPC_SetTankBuilding, pos, tankName);
  if (const auto building = FindAt<FactionBuildingAsTankController>(pos)) building->SetTankVisual(tankName);
}

void FactionBuildingRelay::RPC_GetMissionBuilding(Vector3 pos) {
  REMOTE_CALL(RPC_GetMissionBuilding, pos);
  if (!MayAsk(RemoteSender())) return;
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos))
    RPC_SetMissionBuilding(pos, building->GetVisualItemname());
}

// Goes through SetItemVisualFromRPC and not SetItemVisual, which keeps a value that came from the
// host apart from one that is set locally.
void FactionBuildingRelay::RPC_SetMissionBuilding(Vector3 pos, std::string objname) {
  REMOTE_CALL(RPC_SetMissionBuilding, pos, objname);
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos)) building->SetItemVisualFromRPC(objname);
}

// Moves a building that already exists. It calls Fly and not PassItem, because PassItem is the one
// that has the clients' copies fly as well.
void FactionBuildingRelay::RPC_SetMissionBuildingPassItem(Vector3 pos, Vector3 initialPosition, Vector3 targetPosition,
                                                          float duration) {
  REMOTE_CALL(RPC_SetMissionBuildingPassItem, pos, initialPosition, targetPosition, duration);
  if (const auto building = FindAt<FactionBuildingAsItemController>(pos))
    building->Fly(initialPosition, targetPosition, duration);
}

// Needs no building on the client: the item is made at the start of the flight and ends with it.
// NewFlyingItem returns nothing without its template, and then there is no flight.
void FactionBuildingRelay::RPC_WorldMissionSpawnPassedObj(Vector3 initialPos, Vector3 targetPos, std::string itemName,
                                                          float duration) {
  REMOTE_CALL(RPC_WorldMissionSpawnPassedObj, initialPos, targetPos, itemName, duration);
  if (const auto item = FactionBuildingAsItemController::NewFlyingItem(itemName, initialPos))
    item->Fly(initialPos, targetPos, duration);
}

// A one-time clip is answered with its follower too, so that the client can go on to the same loop
// by itself. The answer holds no elapsed time, only names. The search is for the view and not for
// a controller, since the view keeps what is playing.
void FactionBuildingRelay::RPC_FactionBuildingAnimation(Vector3 pos) {
  REMOTE_CALL(RPC_FactionBuildingAnimation, pos);
  if (!MayAsk(RemoteSender())) return;
  const Ref<FactionBuildingView> view = FindAt<FactionBuildingView>(pos);
  if (!view) return;
  if (view->GetIsAnimOntime())
    RPC_SetFactionBuildingAnimation(pos, view->GetAnimationName(), view->GetOnCompleteAnimationName());
  else
    RPC_SetFactionBuildingAnimationLoop(pos, view->GetAnimationName());
}

void FactionBuildingRelay::RPC_SetFactionBuildingAnimation(Vector3 pos, std::string animationName,
                                                           std::string onCompleteAnimation) {
  REMOTE_CALL(RPC_SetFactionBuildingAnimation, pos, animationName, onCompleteAnimation);
  if (const auto view = FindAt<FactionBuildingView>(pos))
    view->PlayAnimationOneTime(animationName, onCompleteAnimation);
}

void FactionBuildingRelay::RPC_SetFactionBuildingAnimationLoop(Vector3 pos, std::string animationName) {
  REMOTE_CALL(RPC_SetFactionBuildingAnimationLoop, pos, animationName);
  if (const auto view = FindAt<FactionBuildingView>(pos)) view->PlayAnimationLoop(animationName);
}

}  // namespace gearlock

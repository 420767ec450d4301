/*
 * Brings the clients' machines and background into line with the host's, and lets clients strike
 * the bullet-time switch on the host. SetSyncMachines sends each charging station and then the
 * frame pictures; the receiving calls find their objects again by position or by scene name, so
 * these must match on the peers. Replaced machines and cannon shots have calls of their own. The
 * bullet-time call is the one that runs from client to host.
 */
#include "game/replication/MachineControllerNetwork.h"

#include "engine/net/Describe.h"
#include "game/battle/switches/HitSwitches.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/replication/mirrors/ViewMirror.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/devices/ModifierObjectAutoCannonController.h"
#include "game/tank/tiles/ConveyorChargingStation.h"

namespace gearlock {

DESCRIBE(MachineControllerNetwork) {
  FIELDS(parent_name_FrameBG1_1, parent_name_FrameBG1_2, parent_name_FrameBG2);
  REMOTE(RPCSyncChargingStation, Host, Clients);
  REMOTE(RPCSyncFrameBG, Host, Clients);
  REMOTE(RPCSyncReplacedMachine, Host, Clients);
  REMOTE(RPCModifier_Object_BulletTime, Clients, Host);
  REMOTE(RPCModifier_Object_AutoCannon, Host, Clients);
}

namespace {

template <class Picker>
Ref<Picker> PickerBelow(const std::string& objectName) {
  const Ref<SceneObject> object = SceneManager::FindByName(objectName);
  return object ? object->FindBelow<Picker>() : nullptr;
}

}  // namespace

void MachineControllerNetwork::SetSyncMachines() {
  for (const auto& station : SceneManager::FindAll<ConveyorChargingStation>(true))
    RPCSyncChargingStation(station->Position(), station->GetObject().IsActiveSelf());
  SyncBagroundImage();
}

void MachineControllerNetwork::RPCSyncChargingStation(Vector3 ChargingPos, bool istrue) {
  REMOTE_CALL(RPCSyncChargingStation, ChargingPos, istrue);
  // The position is the station's key, compared exactly, so a station that has moved on one peer
  // alone is not matched.
  for (const auto& station : SceneManager::FindAll<ConveyorChargingStation>(true))
    if (station->Position() == ChargingPos) station->SetActive(istrue);
}

void MachineControllerNetwork::SyncBagroundImage() {
  // Only the first frame's picture is read, and it is sent for both sides.
  if (const auto frame = PickerBelow<AtlasUIPicker>(parent_name_FrameBG1_1); frame && frame->GetImage())
    for (const std::string& side : {parent_name_FrameBG1_1, parent_name_FrameBG1_2})
      RPCSyncFrameBG(side, ViewMirror::NameOf(frame->GetImage()->GetSprite()));
  if (const auto backdrop = PickerBelow<AtlasPicker>(parent_name_FrameBG2); backdrop && backdrop->GetSprite())
    RPCSyncFrameBG(parent_name_FrameBG2, ViewMirror::NameOf(backdrop->GetSprite()->GetSprite()));
}

void MachineControllerNetwork::RPCSyncFrameBG(std::string parent_name, std::string image_name) {
  REMOTE_CALL(RPCSyncFrameBG, parent_name, image_name);
  ViewMirror::ShowSprite(PickerBelow<AtlasPicker>(parent_name), image_name);
}

void MachineControllerNetwork::RPCSyncReplacedMachine() {
  REMOTE_CALL(RPCSyncReplacedMachine);
  const Ref<SceneObject> stage = GameStageManager::ActiveStageObject();
  if (!stage) return;
  // A stage part at exactly the position of a network object is taken as replaced and switched
  // off. A part that holds that network object itself is left on, or the machine would vanish with
  // it.
  for (const Ref<NetworkObject>& machine : SceneManager::FindAll<NetworkObject>())
    for (const Ref<SceneObject>& child : stage->Children())
      if (!machine->GetObject().IsBelow(*child) && child->Position() == machine->Position()) child->SetActive(false);
}

void MachineControllerNetwork::RPCModifier_Object_BulletTime() {
  REMOTE_CALL(RPCModifier_Object_BulletTime);
  // Each blow uses up one of the sender's allowance before the scene is searched; past the
  // allowance the call ends here.
  if (!_blows.Take(RemoteSender(), 1, Time::NowExact())) return;
  const auto machine = SceneManager::FindFirst<BulletTimeSwitchController>();
  // Reach is measured to the host's own machine; the client sends no position.
  if (machine && MayReach(RemoteSender(), machine->Position())) machine->OnGetHit();
}

void MachineControllerNetwork::RPCModifier_Object_AutoCannon(int direction, Vector3 tos_pos) {
  REMOTE_CALL(RPCModifier_Object_AutoCannon, direction, tos_pos);
  if (const auto cannon = SceneManager::FindFirst<ModifierObjectAutoCannonController>())
    cannon->Attack(direction, tos_pos);
}

}  // namespace gearlock

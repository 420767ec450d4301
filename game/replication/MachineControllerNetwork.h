#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/PlayerAllowances.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the tank's machines and its backgrounds alike on every peer.
class MachineControllerNetwork : public NetworkBehaviour {
  ENGINE_CLASS(MachineControllerNetwork, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<MachineControllerNetwork>> instance;

  /// The host tells which of its charging stations are there, and which backgrounds show.
  void SetSyncMachines();
  void SyncBagroundImage();
  /// Clients switch off what stands in the stage where a networked object has taken its place.
  void RPCSyncReplacedMachine();
  /// A client has hit the bullet-time switch.
  void RPCModifier_Object_BulletTime();
  /// Clients show a shot of the host's auto cannon.
  void RPCModifier_Object_AutoCannon(int direction, Vector3 tos_pos);

 private:
  void OnSpawned() override { instance = this; }
  /// Stations are known by their position.
  void RPCSyncChargingStation(Vector3 ChargingPos, bool istrue);
  void RPCSyncFrameBG(std::string parent_name, std::string image_name);

  // Objects of the scene that have a sprite picker on or below them. Both frames show the first one's sprite.
  std::string parent_name_FrameBG1_1 = "RightFrame", parent_name_FrameBG1_2 = "LeftFrame";
  std::string parent_name_FrameBG2 = "CameraManager";

  engine::PlayerAllowances _blows{8, 16};  // hands manage five a second
};

}  // namespace gearlock

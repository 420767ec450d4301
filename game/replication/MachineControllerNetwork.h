#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the tank's machines and its backgrounds alike on every peer.
/// Unfinished: it covers charging stations and backgrounds, but no other machine yet.
class MachineControllerNetwork : public NetworkBehaviour {
  ENGINE_CLASS(MachineControllerNetwork, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<MachineControllerNetwork>> instance;

  /// The host tells which of its charging stations are there, and which backgrounds show.
  void SetSyncMachines();
  void SyncBagroundImage();

 private:
  void OnSpawned() override { instance = this; }
  /// Stations are known by their position.
  void RPCSyncChargingStation(Vector3 ChargingPos, bool istrue);
  void RPCSyncFrameBG(std::string parent_name, std::string image_name);

  // Objects of the scene that have a sprite picker on or below them. Both frames show the first one's sprite.
  std::string parent_name_FrameBG1_1 = "RightFrame", parent_name_FrameBG1_2 = "LeftFrame";
  std::string parent_name_FrameBG2 = "CameraManager";
};

}  // namespace gearlock

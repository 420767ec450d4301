#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;

/// Lets every peer see a fired projectile leave the muzzle and fly out of the picture. It hits nothing.
/// It stands in for TankProjectileMidAirView until there is an enemy tank.
class CannonShotView : public NetworkBehaviour {
  ENGINE_CLASS(CannonShotView, NetworkBehaviour)

 public:
  void Launch(Shared<ItemResourceInstanceData> shot);

 private:
  void RPC_Launch(std::string projectileID);

  Ref<SceneObject> _muzzle;        // fires along its x axis
  Ref<SceneObject> _shotTemplate;  // its sprite picker, colour view and trail take the projectile's look
  float _range = 30;
  float _flightTime = 1.5f;  // seconds
  WiredEvent<> _onLaunched;
};

}  // namespace gearlock

#pragma once
#include "game/tank/devices/Device.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ItemResourceData;
class ObjectMaterialController;

/// One half of a device that players carry. With the partner one cell to the master's right the two charge, fire one
/// shot and are used up. Its template wires the reactions to its own grab and flight events.
class AngryStompTrigger : public Device {
  ENGINE_CLASS(AngryStompTrigger, Device)

 public:
  void Carried();
  void Dropped();
  void OnReflected();
  void OnLanded();
  void SetHighlight(bool isHighlight);
  void CheckNearbyPair();
  void BreakPairing();

 private:
  void OnLateUpdate() override;
  void SetShadowOnGround(bool isGrounded);
  void PairWith(Ref<AngryStompTrigger> tryPairTrigger);
  Routine ChargingCoroutine();
  void Fire();
  /// Negative while it isn't charging.
  void SetCharge(float charge);

  Ref<GameEvent> _triggerConnected, _triggerDisconnected, _triggerActivated;
  Ref<Animator> animator;   // triggers reflected, landed
  Ref<Animator> _animator;  // flag Charging
  Ref<ItemResourceData> _spawnedProjectile;
  std::string _removedModID;  // the modifier that brought it
  Ref<SceneObject> _blobShadow;
  Ref<ObjectMaterialController> _objMaterialController;
  bool _isMasterTrigger = false;
  float _chargeDuration = 0;  // seconds
  Ref<Image> _chargeFill;

  Ref<AngryStompTrigger> _pairTrigger;
  Routine _chargingCoroutine;  // of the master
  float _charge = -1;
  Replicated<float> _hostCharge{-1};
};

}  // namespace gearlock

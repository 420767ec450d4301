#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class ObjectMaterialController;

/// An item that hurts what it lands on. Content wires its operations to the item's grab and flight.
class ThrowWeapon : public Component, public IDamageSource {
  ENGINE_CLASS(ThrowWeapon, Component)

 public:
  void Damage();
  void OnCarried() { SetShadowOnGround(false); }
  void OnMidairStarted() { SetShadowOnGround(false); }
  void OnDropped() { SetShadowOnGround(true); }
  void OnMidairEnded() { SetShadowOnGround(true); }
  void SetShadowOnGround(bool isGrounded);

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return damageType; }

 private:
  int damage = 0;
  DamageSourceType damageType = DamageSourceType::Normal;
  Ref<ObjectMaterialController> objMaterialController;  // casts the shadow on the ground
  Ref<SceneObject> blobShadow;                          // is the shadow in the air
};

}  // namespace gearlock

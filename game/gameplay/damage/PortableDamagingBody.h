#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// Makes a moving object hurt what it touches. Its hits count after the frame's updates.
class PortableDamagingBody : public Component, public IDamageSource {
  ENGINE_CLASS(PortableDamagingBody, Component)

 public:
  void InitializeValues(int _selfDamage, int _damage, float _knockback, LayerMask _layer, bool _isCollision);
  void SetLayerMask(LayerMask layers) { layerMasks = layers; }
  /// Without one, whatever is damageable on its own object.
  void SetSelfDamageable(Ref<IDamageable> damageable) { selfDamageable = damageable; }
  void SetDamageSourceType(DamageSourceType type) { dmgSourceType = type; }

  Vector2 GetDirection() override;
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return dmgSourceType; }

  Callback<bool(const Collision&)> customCollisionCondition;
  Callback<bool(Collider&)> customTriggerCondition;
  std::optional<Vector2> presetDirection;

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnCollisionBegan(const Collision& collision) override;
  void Queue(Ref<Collider> other);
  void Strike(const Ref<Collider>& other);

  int selfDamage = 1, damage = 0;
  float knockback = 0;
  LayerMask layerMasks;         // what it can hit
  bool isForCollisions = true;  // else it is a trigger
  DamageSourceType dmgSourceType = DamageSourceType::Normal;

  Ref<IDamageable> selfDamageable;
};

}  // namespace gearlock

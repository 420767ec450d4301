#pragma once
#include "engine/math/Vector.h"
#include "engine/object/Enum.h"
#include "engine/object/Ref.h"
#include "engine/scene/SceneObject.h"

namespace gearlock {

struct WeaponSwing;

/// What became of a hit: it counted, the target took nothing, or the target repelled it.
ENGINE_ENUM(DamageHitInfo, success, ignored, reflected);

/// The kind of a hit. To an armour `Everything` stands for every kind, and `Nothing` passes every armour.
ENGINE_ENUM(DamageSourceType, Everything, Nothing, Normal, Stomp, Heavy, Environmental);

/// Whatever hits: heroes, enemies, projectiles, stomps, hazards, belts.
class IDamageSource {
 public:
  virtual ~IDamageSource() = default;

  /// Where it faces or moves on the floor: x is the world's x, y the world's z.
  virtual engine::Vector2 GetDirection() { return {}; }
  // For those who wield a Weapon: show this swing; leave the attacking pose.
  virtual void UpdateSwingAnimation(const WeaponSwing& swing) {}
  virtual void ExitActionAttacking() {}
  virtual engine::Ref<engine::SceneObject> GetGameObject() = 0;
  /// Of the hit that it deals now.
  virtual DamageSourceType GetSourceType() = 0;
};

/// Whatever can be hit. The forms without an attacker go to those with one unless a class says otherwise; a class that
/// leaves it at that writes `using IDamageable::TryGetDamaged, IDamageable::GetKnockbacked;`.
class IDamageable {
 public:
  virtual ~IDamageable() = default;

  virtual DamageHitInfo TryGetDamaged(int damage) { return TryGetDamaged(damage, {}); }
  virtual DamageHitInfo TryGetDamaged(int damage, engine::Ref<IDamageSource> attacker) = 0;
  /// A push, given as a velocity.
  virtual void GetKnockbacked(engine::Vector3 speed) { GetKnockbacked(speed, {}); }
  virtual void GetKnockbacked(engine::Vector3 speed, engine::Ref<IDamageSource> attacker) {}
  virtual void HitSound() {}
  virtual bool GetHealed(int heal) { return false; }
  virtual engine::Ref<engine::SceneObject> GetTransform() = 0;
};

}  // namespace gearlock

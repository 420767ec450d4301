#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

/// A small bullet with a body and a sphere. It flies straight or homes in; its owner says what a hit does.
class BasicProjectile : public Component, public IDamageSource {
  ENGINE_CLASS(BasicProjectile, Component)

 public:
  /// Makes it a weightless trigger of that size, on its way.
  void Launch(float radius, const Vector3& velocity);
  Vector3 GetVelocity() const;
  void SetVelocity(const Vector3& velocity);
  void SetUseGravity(bool usesGravity);
  void SetSetTrigger(bool isTrigger);
  void SetRadius(float radius);
  void SetOnTriggerEnter(Callback<void(Collider&)> callback) { onTrigger = std::move(callback); }
  void SetOnCollision(Callback<void(const Collision&)> callback) { onCollision = std::move(callback); }
  /// A target at another height doesn't steer it.
  void SetHomingTarget(Ref<SceneObject> target);
  static void StopHomingOn(const Ref<SceneObject>& target);
  /// Destroys it, and leaves its trail to fade.
  void Vanish();

  Vector2 GetDirection() override { return GetVelocity().XZ().Normalized(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Normal; }

  Ref<ParticleSystem> projectileParticle;
  bool isRotateable = false;  // the particle is turned the way it flies
  float rotationOffset = 0;   // degrees

 private:
  void OnStart() override { initialPosition = Position(); }
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override { onTrigger(other); }
  void OnCollisionBegan(const Collision& collision) override { onCollision(collision); }
  Vector3 WayToTarget() const;

  static inline GameLocal<List<Ref<BasicProjectile>>> _homing;

  Ref<SceneObject> trailParticleSystem;

  Callback<void(Collider&)> onTrigger;
  Callback<void(const Collision&)> onCollision;
  Ref<SceneObject> homingTarget;
  Vector3 initialPosition;
  float initialDistance = 0;
};

}  // namespace gearlock

#pragma once
#include "engine/physics/Physics.h"
#include "engine/scene/Activity.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class Material;
class MeshRenderer;
}  // namespace engine

namespace gearlock {

class PortableDamagingBody;

/// A prop that a heavy blow sets sliding. Meanwhile it is no obstacle, and the damaging body below it is on.
/// At rest it is ground, which no weapon meets, so blows reach it through the damageable body below it.
class SlidingProp : public Component, public IDamageable {
  ENGINE_CLASS(SlidingProp, Component)

 public:
  DamageHitInfo TryGetDamaged(int) override { return DamageHitInfo::ignored; }
  DamageHitInfo TryGetDamaged(int, Ref<IDamageSource> attacker) override {
    return attacker ? TakeBlow(*attacker) : DamageHitInfo::ignored;
  }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 protected:
  void OnWake() override;
  virtual DamageHitInfo TakeBlow(IDamageSource& attacker) { return DamageHitInfo::reflected; }

  /// Whether walls or props stand in its place, moved by the offset.
  bool IsBlocked(const Vector3& offset, const List<Ref<Collider>>& ownColliders = {}) const;
  CastHit LookAhead(const Vector3& direction) const;
  void ComeLoose(Activity& slide);
  /// Asked each frame of a slide: somebody doesn't give way.
  bool IsHeldUp();
  /// For a while, its damager lets this one through.
  void Spare(Ref<SceneObject> hitter);

  float speed = 10;
  WiredEvent<> _onStartMove;
  Routine activeMoveCorout;
  float _heldUp = 0;  // seconds

 private:
  Ref<PortableDamagingBody> Damager() const;
  Routine DamagerExceptionTimer(Ref<SceneObject> hitter);

  Routine _sparing;
  Vector3 _lastPlace;
};

/// A cart: it slides along one axis until it meets something.
class MovableEnvironmentalObject : public SlidingProp {
  ENGINE_CLASS(MovableEnvironmentalObject, SlidingProp)

 public:
  void SetWalkable(bool isWalkable) { GetObject().SetLayer(isWalkable ? "Ground" : "EnvObject"); }

 private:
  void OnWake() override;
  void OnStart() override;
  DamageHitInfo TakeBlow(IDamageSource& attacker) override;
  void Slide();
  Routine MovingCoroutine();
  void UpdateAnimationFrame();
  void AdjustAgentsPosition();
  Vector3 Axis() const { return xAxisLock ? Vector3::Forward() : Vector3::Right(); }

  bool xAxisLock = false, zAxisLock = true;  // it moves along x unless that is locked
  bool isStartMove = false, isStartMovePositive = false;
  List<Ref<Material>> animationMaterials;  // one for each unit of its way, in turn
  List<Ref<MeshRenderer>> renderers;
  List<Ref<Collider>> extendedCollider;  // its own, which never block it
  WiredEvent<> _onEndMove, _onStop;

  float initialPosition = 0;  // along its axis
};

/// A puck: it bounces from wall to wall until a stomp breaks it.
class StompableBouncingObject : public SlidingProp {
  ENGINE_CLASS(StompableBouncingObject, SlidingProp)

  DamageHitInfo TakeBlow(IDamageSource& attacker) override;
  Routine Bounce(Vector3 direction);
};

}  // namespace gearlock

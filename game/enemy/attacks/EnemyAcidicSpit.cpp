#include "game/enemy/attacks/EnemyAcidicSpit.h"

#include "engine/object/LayerMask.h"
#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/damage/PortableDamagingBody.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"

namespace gearlock {

DESCRIBE(EnemyAcidicSpit) {
  REQUIRES(GrabableComponent, AirborneComponent);
  FIELDS(damage, knockback, ps, acidSustainDuration, spitOnGround);
  REQUIRED(spitOnGround);
}

void EnemyAcidicSpit::OnStart() {
  Find<GrabableComponent>()->SetHarmful(true);
  Find<AirborneComponent>()->SetOnStartAirborne({this, &Self::TakeOff});
  Find<AirborneComponent>()->SetOnComplete({this, &Self::Splash});
}

void EnemyAcidicSpit::TakeOff() {
  if (ps) ps->Play();
  GetObject().Add<PortableDamagingBody>()->InitializeValues(damage, damage, knockback,
                                                            LayerMask::Of({"Player", "Pickupables"}), true);
}

/// An item bounces off the position of what it meets. A wall's may be anywhere, and the spit would leave the tank.
void EnemyAcidicSpit::OnCollisionBegan(const Collision& collision) {
  if (!collision.other || collision.other->GetObject().Layer() != LayerByName("EnvObject")) return;
  if (!Physics::RayCast(Position(), Vector3::Down(), Physics::kAnyLength, LayerMask::Of({"Ground"})))
    return Destroy(&GetObject());  // on top of the wall
  const Vector2 inward = collision.contacts.First().normal.XZ().Normalized();
  if (inward == Vector2()) return;  // on top of a post
  const Vector3 velocity = Find<Rigidbody>()->Velocity();
  Find<Rigidbody>()->SetVelocity({inward.x * velocity.XZ().Length(), velocity.y, inward.y * velocity.XZ().Length()});
}

void EnemyAcidicSpit::Splash() {
  SettleOnGround(GetObject());
  const Ref<SceneObject> puddle = spitOnGround;
  puddle->SetParent(GetObject().Parent());
  puddle->SetActive(true);
  Tween::Scale(puddle, 1, acidSustainDuration).OnEnd([puddle] { Destroy(puddle); });
  Destroy(&GetObject());
}

}  // namespace gearlock

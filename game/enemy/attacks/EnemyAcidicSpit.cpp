#include "game/enemy/attacks/EnemyAcidicSpit.h"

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

void EnemyAcidicSpit::Splash() {
  SettleOnGround(GetObject());
  const Ref<SceneObject> puddle = spitOnGround;
  puddle->SetParent(GetObject().Parent());
  puddle->SetActive(true);
  Tween::Scale(puddle, 1, acidSustainDuration).OnEnd([puddle] { Destroy(puddle); });
  Destroy(&GetObject());
}

}  // namespace gearlock

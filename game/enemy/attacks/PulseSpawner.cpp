/*
 * A timer plays the wind-up and then releases a ring, which carries its damage outwards as it is
 * scaled up. Pulse does the releasing and can be used without the spawner.
 */
#include "game/enemy/attacks/PulseSpawner.h"

#include "engine/render/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/gameplay/damage/PortableDamagingBody.h"

namespace gearlock {

DESCRIBE(PulseSpawner) {
  FIELDS(pulseAtk, pulseDamage, pulseKnockback, pulseMaxSize, pulseExpandDuration, layerMask, delay, ps, _onWindUp);
  REQUIRED(pulseAtk);
}

namespace {
constexpr float kWindup = 2;  // seconds
}

void Pulse::Release(const Ref<SceneObject>& parent, const Vector3& center) const {
  const Ref<SceneObject> ring = Copy(ringTemplate, {.parent = parent, .position = center});
  // Tipped over, the ring lies flat, so it widens along its own x and y while z stays 1.
  ring->SetEulerAngles({90, 0, 0});
  for (const auto& body : ring->FindAllBelow<PortableDamagingBody>())
    body->InitializeValues(0, damage, knockback, victims, false);
  Tween::Scale(ring, {size, size, 1}, seconds).SetEase(ease).OnEnd([ring] { Destroy(ring); });
}

void PulseSpawner::OnUpdate() {
  delayCounter += Time::Delta();
  // With a delay of 5 the wind-up starts at 3 seconds, and the flag keeps it to once a beat.
  if (delayCounter + kWindup >= delay && !std::exchange(isWindupPlayed, true)) {
    if (ps) ps->Play(true);
    _onWindUp();
  }
  if (delayCounter <= delay) return;
  // Subtracting keeps the overshoot, so late frames don't slow the beat.
  delayCounter -= delay;
  isWindupPlayed = false;
  Attack();
}

void PulseSpawner::Attack() {
  const Vector3 center = Position() + Vector3::Up();
  Pulse{pulseAtk, pulseDamage, static_cast<float>(pulseKnockback), layerMask, pulseMaxSize, pulseExpandDuration}
      .Release(&GetObject(), center);
  SpecialEffects::ShowAll(&SpecialEffects::PulseWave, center, 1);
}

}  // namespace gearlock

/*
 * Pulls ageing particles to a target point and fires an event for each arrival. OnUpdate steers
 * and counts, and OnLateUpdate turns the count into events and resets it.
 */
#include "game/core/tweens/LumapaneParticleAbsorber.h"

#include "engine/ui/Rectangle.h"

namespace gearlock {

DESCRIBE(LumapaneParticleAbsorber) {
  REQUIRES(Rectangle);
  FIELDS(_onParticleAbsorbed, ps, startAbsorbOnLifetimePercentage);
}

// Steers by the frame, as the particles move: by physics steps some arrivals would be missed and some counted twice.
void LumapaneParticleAbsorber::OnUpdate() {
  if (!ps || ps->ParticleCount() == 0) return;
  const float step = ps->usesUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
  if (step <= 0) return;

  const Vector3 target = TargetPoint();
  std::vector<Particle> particles = ps->GetParticles();
  for (Particle& particle : particles) {
    // Counted before the check below, so a particle that ends unsteered counts too.
    if (particle.remainingLife <= step) ++_arriving;
    // With startLife 2 and remainingLife 1.5 the share lived is 0.25, which meets a threshold of
    // 0.25; the small margin absorbs rounding.
    if (1 - particle.remainingLife / particle.startLife < startAbsorbOnLifetimePercentage - 0.00001f) continue;
    // At least one step, which avoids division by zero and keeps the blend at 1 or less.
    const float timeLeft = std::max(step, particle.remainingLife);
    const Vector3 way(target.x - particle.position.x, target.y - particle.position.y, 0);
    particle.velocity = Lerp(particle.velocity, way / timeLeft, step / timeLeft);
  }
  ps->SetParticles(std::move(particles));
}

void LumapaneParticleAbsorber::OnLateUpdate() {
  for (int left = std::exchange(_arriving, 0); left > 0; --left) _onParticleAbsorbed();
}

Vector3 LumapaneParticleAbsorber::TargetPoint() const {
  return ps->isLocal ? Vector3(Find<Rectangle>()->AnchoredPosition(), 0) : Position();
}

}  // namespace gearlock

/*
 * Steers live particles by rewriting their velocities: each update takes them out of the system,
 * blends every living one's velocity towards the target and puts them back.
 */
#include "game/presentation/effects/ParticleAbsorbScripts.h"

#include "engine/render/ParticleSystem.h"

namespace gearlock {

DESCRIBE(ParticleAbsorbScripts) {
  REQUIRES(ParticleSystem);
  FIELDS(targetTransform, offsetTarget);
}

void ParticleAbsorbScripts::Emit(int number, Vector3 initialPosition, float yRotation) {
  const Vector3 angles = GetObject().EulerAngles();
  SetPosition(initialPosition);
  GetObject().SetEulerAngles({angles.x, yRotation, angles.z});
  Find<ParticleSystem>()->Emit(number);
}

void ParticleAbsorbScripts::OnUpdate() {
  const Ref<ParticleSystem> system = Find<ParticleSystem>();
  if (!targetTransform || system->ParticleCount() == 0) return;
  const Vector3 target = targetTransform->Position() + offsetTarget;
  std::vector<Particle> particles = system->GetParticles();
  for (Particle& particle : particles) {
    // The remaining life is a divisor below, so a dead particle must be skipped.
    if (particle.remainingLife <= 0) continue;
    const float progress = 1 - particle.remainingLife / particle.startLife;
    // The second velocity covers the remaining way in exactly the remaining life. Its weight is
    // the square of the progress: with 1 second left of 2, progress is 0.5 and the weight 0.25.
    particle.velocity =
        Lerp(particle.velocity, (target - particle.position) / particle.remainingLife, progress * progress);
  }
  system->SetParticles(std::move(particles));
}

}  // namespace gearlock

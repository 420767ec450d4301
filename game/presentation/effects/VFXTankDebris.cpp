/*
 * Turns damage into a share of the maximum and emits two bursts, each between its own smallest and
 * largest count.
 */
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// Throws chips and smoke off a tank that is hit, more for more damage.
class VFXTankDebris : public Component {
  ENGINE_CLASS(VFXTankDebris, Component)

 public:
  void EmitFromDamage(int damage) {
    // With the default values, damage 5 gives a share of 0.5, hence 6 chips and 3 puffs of smoke.
    // Damage above the maximum counts as the maximum, and a maximum of zero or less gives the full
    // burst.
    const float share = maxDamange > 0 ? Clamp01(float(std::max(damage, minDamage)) / float(maxDamange)) : 1;
    debris->Emit(int(share * float(maxDebri - minDebri) + float(minDebri)));
    smokeDebris->Emit(int(share * float(maxSmoke - minSmoke) + float(minSmoke)));
  }
  void RandomEmit() { EmitFromDamage(Random::Current().Range(minDamage, maxDamange)); }

 private:
  Ref<ParticleSystem> debris, smokeDebris;
  int minDamage = 1, maxDamange = 10;
  int minDebri = 2, maxDebri = 10;
  int minSmoke = 1, maxSmoke = 5;
};

DESCRIBE(VFXTankDebris) {
  FIELDS(debris, smokeDebris, minDamage, maxDamange, minDebri, maxDebri, minSmoke, maxSmoke);
  REQUIRED(debris, smokeDebris);
  OPERATIONS(EmitFromDamage, RandomEmit);
}

}  // namespace gearlock

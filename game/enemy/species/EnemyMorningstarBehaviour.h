#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class CharacterSet;
class IDamageSource;
class Morningstar;

/// Stalks its target in armour, gathers itself, blows everybody away, and then spins: only then can it be hurt, and
/// the first hit ends the spin.
class EnemyMorningstarBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyMorningstarBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  void OnStart() override;
  void OnEnabled() override { _damageShield = 1; }
  Routine Stalk(Ref<CharacterView> target);
  Routine ChargeUp();
  void Shockwave();
  Routine Spin(Ref<CharacterView> target);
  bool Absorb(Ref<IDamageSource> attacker, int& damage);

  float detectionPhaseRadius = 0;    // also of the shockwave
  float detectionPhaseDuration = 0;  // counts only within that radius
  float phaseTransitionDuration = 0, spinningPhaseDuration = 0;
  Ref<Morningstar> morningStar;
  Ref<CharacterSet> activePlayerCharactersSet;

  Ref<SuperArmor> _guard;
  int _damageShield = 1;  // hits still absorbed; below 0 once one has got through
};

}  // namespace gearlock

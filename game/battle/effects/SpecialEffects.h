#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IDamageable;
class ParticleAbsorbScripts;

/// Plays the short, frequent effects inside the tank, and holds time still for a moment on a hit.
/// Without one in the scene nothing happens. Positions are in the world; scales count on all axes.
class SpecialEffects : public Component {
  ENGINE_CLASS(SpecialEffects, Component)

 public:
  /// So many of one effect can play at once; further requests are dropped.
  static constexpr int MAX_VFX_IN_POOL = 5;
  static inline GameLocal<Ref<SpecialEffects>> instance;

  // clang-format off
  static void Impact(Vector3 position, float scale = 1)           { Play(&Self::impactEffect, position, scale); }
  static void BulletClash(Vector3 position, float scale = 1)      { Play(&Self::_bulletClash, position, scale); }
  static void Explode(Vector3 position, float scale = 1)          { Play(&Self::explosion, position, scale); }
  static void Reflected(Vector3 position, float scale = 1)        { Play(&Self::reflectedEffect, position, scale); }
  static void AttackWarning(Vector3 position, float scale = 1)    { Play(&Self::attackWarning, position, scale); }
  static void Poof(Vector3 position, float scale = 1)             { Play(&Self::poofEffect, position, scale); }
  static void HelpingHand(Vector3 position, float scale = 1)      { Play(&Self::helpingHandEffect, position, scale); }
  static void JumpPoof(Vector3 position, float scale = 1)         { Play(&Self::jumpPoofEffect, position, scale); }
  static void GroundCrack(Vector3 position, float scale = 1)      { Play(&Self::stompEffect, position, scale); }
  static void GetEffect(Vector3 position, float scale = 1)        { Play(&Self::getEffect, position, scale); }
  static void ManaPulse(Vector3 position, float scale = 1)        { Play(&Self::manaPulse, position, scale); }
  static void HelpingHandEnter(Vector3 position, float scale = 1) { Play(&Self::helpingHandEnter, position, scale); }
  static void Pulse(Vector3 position, float scale = 1)            { Play(&Self::pulseEffect, position, scale); }
  static void ConveyorDamage(Vector3 position, float scale = 1)   { Play(&Self::conveyorDamageEnemy, position, scale); }
  static void ConveyorRotate(Vector3 position, float scale = 1)   { Play(&Self::conveyorRotate, position, scale); }
  // clang-format on
  using Effect = void (*)(Vector3 position, float scale);
  /// For what only the host has: the clients see the effect too.
  static void ShowAll(Effect effect, Vector3 position, float scale);
  /// An effect that the host shows all.
  static void ShowFromHost(int index, Vector3 position, float scale);

  // These give the effect, or none when the request was dropped.
  static Ref<SceneObject> KnockbackEffect(Vector3 position, float scale = 1) {
    return Play(&Self::knockbackEffect, position, scale);
  }
  static Ref<SceneObject> HealingEffect(Vector3 position) { return Play(&Self::healPulseEffect, position, 1); }
  static Ref<SceneObject> CallVFX(Vector3 position, Ref<SceneObject> effect, float scale);

  // Any number of these can play at once.
  static void ConveyorLanding(Vector3 position) { PlayUnlimited("VFX/Intra Tank/VFX_ConveyorDamage", position); }
  static void ConveyorLandingCrit(Vector3 position) {
    PlayUnlimited("VFX/Intra Tank/VFX_ConveyorDamageCrit", position);
  }
  static void ConveyorCritProc(Vector3 position) { PlayUnlimited("VFX/Intra Tank/VFX_ConveyorCritProc", position); }

  static void ShockWave(Vector3 epicenter);
  /// Around what throws back whoever stands near.
  static void PulseWave(Vector3 epicenter, float scale);
  /// A copy of any template, destroyed after `delay` scaled seconds.
  static void SpawnGenericVFX(Ref<SceneObject> effect, Vector3 position, float scale, float delay);
  /// Particles fly from the damageable into the absorber.
  static void ManaAbsorb(int number, Ref<IDamageable> damageable, Ref<SceneObject> absorber);
  /// Stops game time for real seconds. During a freeze the longer of the two durations counts.
  static void ScreenFreeze(float freezeDuration, int delayedFrameCount);
  static void ScreenShake(float trauma);

  /// A free copy of the template, or none.
  Ref<SceneObject> FetchVFX(Ref<SceneObject> effect) const;

 private:
  using Slot = Ref<SceneObject> SpecialEffects::*;

  static Ref<SceneObject> Play(Slot slot, Vector3 position, float scale);
  static void PlayUnlimited(std::string_view path, Vector3 position);

  void OnWake() override;
  void OnDisabled() override;
  void AddToPool(Ref<SceneObject> effect);
  Routine Freeze(int delayedFrameCount);
  void EndFreeze();

  Ref<SceneObject> explosion, _bulletClash, impactEffect, reflectedEffect, attackWarning, poofEffect, helpingHandEffect,
      jumpPoofEffect, stompEffect, getEffect, knockbackEffect, manaPulse, helpingHandEnter, healPulseEffect,
      pulseEffect, conveyorDamageEnemy, conveyorRotate;
  Ref<ParticleAbsorbScripts> manaAbsorber;

  Map<Ref<SceneObject>, List<Ref<SceneObject>>> vfxPool;  // a copy is free while it is inactive
  Routine _freeze;
  float currentFreezeTimer = 0;
  std::optional<float> _scaleBeforeFreeze;  // while time stands still
};

}  // namespace gearlock

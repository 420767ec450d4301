/*
 * Offers static calls that play an effect without the caller holding a reference to the component.
 * The pooled calls each pass a pointer to one of the Effect members, a position and a scale to
 * Play, so that the choice of a copy lies in one place. Freezing time is separate from the pool
 * and has its own routine and state.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Plays the short effects of the tank's interior from a small pool. Without one in the scene nothing plays.
class SpecialEffects : public Component {
  ENGINE_CLASS(SpecialEffects, Component)

 public:
  using Effect = Ref<SceneObject>;

  // The member pointer names a field, not its value, so the call itself needs no instance; finding
  // one is left to Play.
  static void Impact(Vector3 position, float scale) { Play(&Self::impactEffect, position, scale); }
  static void BulletClash(Vector3 position, float scale) { Play(&Self::_bulletClash, position, scale); }
  static void Explode(Vector3 position, float scale) { Play(&Self::explosion, position, scale); }
  static void Reflected(Vector3 position, float scale) { Play(&Self::reflectedEffect, position, scale); }
  static void AttackWarning(Vector3 position, float scale) { Play(&Self::attackWarning, position, scale); }
  static void Poof(Vector3 position, float scale) { Play(&Self::poofEffect, position, scale); }
  // Plays at scale 1, as do the other pooled calls that take a position alone.
  static void HelpingHand(Vector3 position) { Play(&Self::helpingHandEffect, position, 1); }
  static void JumpPoof(Vector3 position, float scale) { Play(&Self::jumpPoofEffect, position, scale); }
  // Plays stompEffect; there is no field of the call's own name.
  static void GroundCrack(Vector3 position, float scale) { Play(&Self::stompEffect, position, scale); }
  static void GetEffect(Vector3 position, float scale) { Play(&Self::getEffect, position, scale); }
  // Returns the copy for callers that want to follow it, and it may be none. A copy counts as free
  // once inactive, so a reference kept beyond that can point to an effect playing for someone
  // else.
  static Effect KnockbackEffect(Vector3 position, float scale) { return Play(&Self::knockbackEffect, position, scale); }
  static void ManaPulse(Vector3 position, float scale) { Play(&Self::manaPulse, position, scale); }
  static void HelpingHandEnter(Vector3 position, float scale) { Play(&Self::helpingHandEnter, position, scale); }
  static Effect HealingEffect(Vector3 position) { return Play(&Self::healPulseEffect, position, 1); }
  static void Pulse(Vector3 position, float scale) { Play(&Self::pulseEffect, position, scale); }
  static void ConveyorDamage(Vector3 position, float scale) { Play(&Self::conveyorDamageEnemy, position, scale); }
  static void ConveyorRotate(Vector3 position, float scale) { Play(&Self::conveyorRotate, position, scale); }
  static void ConveyorLanding(Vector3 position) { Play(&Self::_vfxConveyorLanding, position, 1); }
  static void ConveyorLandingCrit(Vector3 position) { Play(&Self::_vfxConveyorLandingCrit, position, 1); }
  static void ConveyorCritProc(Vector3 position) { Play(&Self::_vfxConveyorCrit, position, 1); }

  static void ShockWave(Vector3 epicenter);
  /// Outside the pool; it is destroyed after `delay` seconds.
  static void SpawnGenericVFX(Effect effect, Vector3 position, float scale, float delay);
  /// Stops the game's time for real seconds. A freeze during another only lengthens that one.
  static void ScreenFreeze(float freezeDuration, int delayedFrameCount);
  static void ScreenShake(float trauma);

 private:
  static constexpr int MAX_VFX_IN_POOL = 5;

  /// None while all copies of the effect are playing.
  static Effect Play(Effect SpecialEffects::* effect, Vector3 position, float scale);
  void OnWake() override;
  void OnDisabled() override;
  Routine Freeze(int delayedFrameCount);
  void Thaw();

  static inline GameLocal<Ref<SpecialEffects>> instance;

  // A pooled effect needs a member here and a call above that passes its pointer to Play.
  Effect impactEffect, _bulletClash, explosion, reflectedEffect, attackWarning, poofEffect, helpingHandEffect,
      jumpPoofEffect, stompEffect, getEffect, knockbackEffect, manaPulse, helpingHandEnter, healPulseEffect, pulseEffect,
      conveyorDamageEnemy, conveyorRotate, _vfxConveyorLanding, _vfxConveyorLandingCrit, _vfxConveyorCrit;

  // Grouped by effect, so busy copies of one don't keep another from playing.
  Map<Effect, List<Effect>> vfxPool;  // a copy is free while it is inactive
  Routine _freeze;
  // Game time stands still during a freeze, so this can't be counted in it.
  float currentFreezeTimer = 0;
  // Optional, so that a stored scale of 0 differs from nothing stored.
  std::optional<float> _scaleBeforeFreeze;
};

class ShockwaveSpawner : public Component {
  ENGINE_CLASS(ShockwaveSpawner, Component)

 public:
  static void Explode(Vector3 epicenter, Vector3 initialScale, Vector3 finalScale, float duration);

 private:
  void OnWake() override { instance = this; }

  static inline GameLocal<Ref<ShockwaveSpawner>> instance;

  Ref<SceneObject> shockwave;  // a sprite that fades with its material's "_Magnitude"
};

}  // namespace gearlock

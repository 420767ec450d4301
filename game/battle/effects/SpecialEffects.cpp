/*
 * Plays pooled copies of effect templates and runs the hit freeze for the one component that
 * OnWake puts in instance. The static calls go through Play or CallVFX to FetchVFX, which looks
 * for an inactive copy, and Show then places and starts it. A copy's active flag is the only
 * record of whether it is in use, so whatever deactivates a copy returns it to the pool. The
 * freeze is one routine that shares its timer and the saved time scale with ScreenFreeze and
 * EndFreeze.
 */
#include "game/battle/effects/SpecialEffects.h"

#include "game/battle/camera/CameraManager.h"
#include "game/core/pool/ParticlePoolObject.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/damage/Damage.h"
#include "game/presentation/effects/ParticleAbsorbScripts.h"
#include "game/presentation/effects/ShockwaveSpawner.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

namespace {

// Activating the copy also marks it as taken: FetchVFX passes over it until it is inactive again.
void Show(SceneObject& effect, const Vector3& position) {
  effect.SetPosition(position);  // first: particles that start with the object must start in the right place
  if (const auto view = effect.FindBelow<ParticlePoolObject>(true)) view->Activate();
  effect.SetActive(true);
  if (const auto particles = effect.FindBelow<ParticleSystem>()) particles->Play();
}

/// Those that the host shows all, in an order that every peer knows.
constexpr SpecialEffects::Effect kShared[] = {&SpecialEffects::Poof, &SpecialEffects::GroundCrack,
                                              &SpecialEffects::Pulse, &SpecialEffects::Impact,
                                              &SpecialEffects::PulseWave};

}  // namespace

DESCRIBE(SpecialEffects) {
  FIELDS(explosion, _bulletClash, impactEffect, reflectedEffect, attackWarning, poofEffect, helpingHandEffect,
         jumpPoofEffect, stompEffect, getEffect, knockbackEffect, manaAbsorber, manaPulse, helpingHandEnter,
         healPulseEffect, pulseEffect, conveyorDamageEnemy, conveyorRotate);
}

void SpecialEffects::OnWake() {
  instance = this;
  // The mana absorber is left out, since ManaAbsorb copies it under each absorber instead of
  // taking it from the pool.
  for (const Ref<SceneObject>& effect :
       {impactEffect, _bulletClash, explosion, reflectedEffect, attackWarning, poofEffect, helpingHandEffect,
        jumpPoofEffect, stompEffect, getEffect, knockbackEffect, manaPulse, helpingHandEnter, healPulseEffect,
        pulseEffect, conveyorDamageEnemy, conveyorRotate}) {
    // Two fields may hold the same template. Without the check it would get ten copies instead of
    // five.
    if (!effect || vfxPool.Contains(effect)) continue;
    for (int i = 0; i < MAX_VFX_IN_POOL; ++i) AddToPool(effect);
  }
}

// A stopped routine can't reach its own EndFreeze, so it is called here, or time would stay at 0.
// With no freeze under way it changes nothing.
void SpecialEffects::OnDisabled() {
  _freeze.Stop();
  EndFreeze();
}

// Copies start inactive, which makes them free at once, and hang under this component's object.
void SpecialEffects::AddToPool(Ref<SceneObject> effect) {
  vfxPool.GetOrAdd(effect).Add(Copy(effect, {.parent = &GetObject(), .active = false}));
}

Ref<SceneObject> SpecialEffects::FetchVFX(Ref<SceneObject> effect) const {
  if (const auto* copies = vfxPool.Find(effect))
    for (const Ref<SceneObject>& copy : *copies)
      if (copy && !copy->IsActiveSelf()) return copy;
  return {};
}

Ref<SceneObject> SpecialEffects::Play(Slot slot, Vector3 position, float scale) {
  return instance ? CallVFX(position, (**instance).*slot, scale) : nullptr;
}

Ref<SceneObject> SpecialEffects::CallVFX(Vector3 position, Ref<SceneObject> effect, float scale) {
  const Ref<SceneObject> copy = instance ? instance->FetchVFX(effect) : nullptr;
  if (!copy) return {};
  // Set on every use, because a reused copy still has the scale of its last one.
  copy->SetLocalScale({scale, scale, scale});
  Show(*copy, position);
  return copy;
}

// Plays the effect here first, then sends the clients its place in kShared, not the function
// itself. GroundCrack, for example, goes out as 1. An effect that isn't in the list gets 5, one
// past the end, which ShowFromHost ignores.
void SpecialEffects::ShowAll(Effect effect, Vector3 position, float scale) {
  effect(position, scale);
  const int index = static_cast<int>(std::ranges::find(kShared, effect) - std::begin(kShared));
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCEffect(index, position, scale);
}

void SpecialEffects::ShowFromHost(int index, Vector3 position, float scale) {
  if (index >= 0 && index < std::ssize(kShared)) kShared[index](position, scale);
}

void SpecialEffects::PlayUnlimited(std::string_view path, Vector3 position) {
  const Ref<SceneObject> effect = instance ? AssetStore::Load<SceneObject>(path) : nullptr;
  if (!effect) return;
  // The pool grows by one copy only when none is free, so the second fetch finds the new one.
  // Three overlapping calls for a new path leave three copies for later calls to reuse.
  if (!instance->FetchVFX(effect)) instance->AddToPool(effect);
  Show(*instance->FetchVFX(effect), position);
}

void SpecialEffects::ShockWave(Vector3 epicenter) {
  if (instance && instance->Find<ShockwaveSpawner>())
    ShockwaveSpawner::Explode(epicenter, {0.3f, 0.3f, 0.3f}, {2.3f, 2.3f, 2.3f}, 1);
}

void SpecialEffects::PulseWave(Vector3 epicenter, float scale) {
  // The second size is five times the first: a scale of 2 gives 2 and 10 on each axis.
  ShockwaveSpawner::Explode(epicenter, Vector3::One() * scale, Vector3::One() * 5 * scale, 1);
}

// Bypasses the pool: each call makes a copy of its own, which keeps the template's rotation.
void SpecialEffects::SpawnGenericVFX(Ref<SceneObject> effect, Vector3 position, float scale, float delay) {
  if (!instance || !effect) return;
  const Ref<SceneObject> copy =
      Copy(effect, {.parent = &instance->GetObject(), .position = position, .rotation = effect->Rotation()});
  copy->SetLocalScale({scale, scale, scale});
  Destroy(copy, delay);
}

void SpecialEffects::ManaAbsorb(int number, Ref<IDamageable> damageable, Ref<SceneObject> absorber) {
  if (!instance) return;
  // An emitter copied by an earlier call sits under the absorber and is used again.
  Ref<ParticleAbsorbScripts> emitter = absorber->FindBelow<ParticleAbsorbScripts>(true);
  if (!emitter) {
    if (!instance->manaAbsorber) return;
    emitter = Copy(instance->manaAbsorber, {.parent = absorber, .position = absorber->Position()});
    emitter->targetTransform = absorber;
  }
  const Vector3 source = damageable->GetTransform()->Position();
  const Vector3 way = source - absorber->Position();
  // The angle is the heading from the absorber to the source around the vertical axis, 0 along +z
  // and 90 along +x. Repeat brings it into 0 to 360, so a source straight along -x gives 270
  // instead of -90.
  emitter->Emit(number, source, Repeat(std::atan2(way.x, way.z) * RadiansToDegrees, 360));
}

void SpecialEffects::ScreenFreeze(float freezeDuration, int delayedFrameCount) {
  if (!instance) return;
  if (instance->_freeze.IsRunning()) {
    // The new duration competes with the time that is left, not with the first duration: with 0.05
    // left, a request for 0.2 sets 0.2, and one for 0.03 changes nothing. The delay of the later
    // request is ignored.
    instance->currentFreezeTimer = std::max(instance->currentFreezeTimer, freezeDuration);
    return;
  }
  instance->currentFreezeTimer = freezeDuration;
  instance->_freeze = instance->StartRoutine(instance->Freeze(delayedFrameCount));
}

Routine SpecialEffects::Freeze(int delayedFrameCount) {
  if (delayedFrameCount > 0) co_await Frames(delayedFrameCount);
  if (Time::Scale() == 0) co_return;  // somebody else has stopped time, and may start it before the freeze ends
  // Saved only once the delay is over, so a change of scale during those frames is kept.
  _scaleBeforeFreeze = Time::Scale();
  Time::SetScale(0);
  while (currentFreezeTimer > 0) {
    // Unscaled time, since scaled time stands still here and the loop would never end. With 0.05 s
    // and frames of 0.02 s the timer goes 0.03, 0.01, -0.01, which holds time for three frames.
    currentFreezeTimer -= Time::UnscaledDelta();
    co_await NextFrame();
  }
  EndFreeze();
}

void SpecialEffects::EndFreeze() {
  // Whoever has halted the game will start it again.
  if (_scaleBeforeFreeze && !PauseExtension::IsGameHalted()) Time::SetScale(*_scaleBeforeFreeze);
  // Dropped even when the scale wasn't put back, so that a later EndFreeze can't apply an old
  // value.
  _scaleBeforeFreeze.reset();
}

void SpecialEffects::ScreenShake(float trauma) {
  const Ref<GameplayManager> gameplay = GameplayManager::Instance();
  if (gameplay && gameplay->cameraManager) gameplay->cameraManager->AddTrauma(trauma);
}

}  // namespace gearlock

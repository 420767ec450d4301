#include "game/character/CharacterAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/net/NetworkAnimator.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Tween.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {
constexpr int kLandingLayer = 3;
constexpr int kDanceCount = 5;
}  // namespace

void CharacterAnimation::Init(int playerId) { _danceTrigger = GameplayExtension::GetPlayerIdleTrigger(playerId); }

void CharacterAnimation::Start() {
  const Ref<Animator> animator = GetValidAnimator();
  if (!_hero->animatorOverrideController)
    _hero->animatorOverrideController = _ownOverrides = AnimationOverrides::Over(animator->GetController());
  animator->SetController(_hero->animatorOverrideController);
}

void CharacterAnimation::CleanUp() {
  if (_ownOverrides) AssetStore::Destroy(_ownOverrides);
}

// The animator

Ref<NetworkAnimator> CharacterAnimation::SharedAnimator() const {
  return Role::IsConnected() && _hero->controller_ ? _hero->controller_->NetworkAnimator() : Ref<NetworkAnimator>();
}

Ref<Animator> CharacterAnimation::GetValidAnimator() {
  if (!_animator) _animator = _hero->visual->FindBelow<Animator>(true);
  if (const Ref<NetworkAnimator> shared = SharedAnimator(); shared && !shared->GetAnimator())
    shared->SetAnimator(_animator);
  return _animator;
}

void CharacterAnimation::SetAnimatorFloat(const std::string& name, float value) {
  GetValidAnimator()->SetFloat(name, value);
}

void CharacterAnimation::SetAnimatorTrigger(const std::string& name) {
  if (!GetValidAnimator()) return;
  if (const Ref<NetworkAnimator> shared = SharedAnimator())
    shared->SetTrigger(name);
  else
    _animator->SetTrigger(name);
}

void CharacterAnimation::SetAnimatorLayerWeight(int layer, float weight) {
  GetValidAnimator()->SetLayerWeight(layer, weight);
}

void CharacterAnimation::UpdateAnimator() { GetValidAnimator()->AdvanceBy(0); }

// Blows

void CharacterAnimation::UpdateSwingAnimation(const WeaponSwing& swing) {
  _hero->Movement().UpdateDirectionFromInput();
  for (const auto& [slot, clip] : {std::pair{"c_attack_b", swing.backSwing},
                                   {"c_attack_f", swing.forwardSwing},
                                   {"c_attack_s", swing.sideSwing},
                                   {"c_attack_bs", swing.sideBackSwing},
                                   {"c_attack_fs", swing.sideFrontSwing}})
    if (clip) _hero->OverrideAnimatorClip(slot, clip);
  UpdateAnimator();
  _hero->SetAnimatorBool("isAttack", true);
  SetAnimatorTrigger("Combo");
}

void CharacterAnimation::StopForHit() {
  _hitStop.Stop();
  _hitStop = _hero->StartRoutine(HitStop(_hero->constants->hitstopDuration));
}

Routine CharacterAnimation::HitStop(float seconds) {
  Activity stop(*_hero);
  stop.Switch(GetValidAnimator(), &Animator::SetEnabled, false);
  co_await Seconds(seconds);
}

// On the way

void CharacterAnimation::LandingLayerBlendStart() {
  SetAnimatorLayerWeight(kLandingLayer, 1);
  Tween::To(
      _hero, [] { return 1.0f; }, [this](float weight) { SetAnimatorLayerWeight(kLandingLayer, weight); }, 0.0f,
      _hero->constants->landingDuration);
}

void CharacterAnimation::SetFootstepParticleActive(bool isActive) {
  if (_hero->_footStepPS) _hero->_footStepPS->SetEmissionEnabled(isActive);
}

void CharacterAnimation::ShrinkAndGrow(float shrinkSeconds, float growSeconds) {
  if (_hero->SendsToPeers()) _hero->characterPosSynch->RPCShrinkAndGrow(_hero->Authority, shrinkSeconds, growSeconds);
  _resizing.Stop();
  if (_hero->IsActiveAndEnabled()) _resizing = _hero->StartRoutine(Resize(shrinkSeconds, growSeconds));
}

Routine CharacterAnimation::Resize(float shrinkSeconds, float growSeconds) {
  constexpr float kSpeck = 0.01f;  // a body of no size can't be placed
  const Ref<SceneObject> body = &_hero->GetObject();
  Activity passage(*_hero);
  passage.AtEnd({body.Get(), [body] { body->SetLocalScale(Vector3::One()); }});
  for (float time = 0; time < shrinkSeconds + growSeconds; time += Time::Delta()) {
    const float size = time < shrinkSeconds ? 1 - time / shrinkSeconds : (time - shrinkSeconds) / growSeconds;
    body->SetLocalScale(Vector3::One() * std::max(size, kSpeck));
    co_await NextFrame();
  }
}

// Left alone

/// Also while nobody's stick but a scene leads the hero.
bool CharacterAnimation::IsLeftAlone() const {
  return !_hero->Input().HasAny() && _hero->movementStateMachine()->ActiveStateName() == "Idle";
}

Routine CharacterAnimation::IdleDance() {
  while (true) {
    for (float idle = 0; idle < _hero->constants->idleTimeBeforeDance; idle = IsLeftAlone() ? idle + Time::Delta() : 0)
      co_await NextFrame();
    RaiseIfSet(_danceTrigger, true);
    if (_hero->IsOwnedHere()) SetAnimatorInt("danceId", Random::Current().Range(1, kDanceCount + 1));
    _hero->SetAnimatorBool("forceDirFrontSide", true);
    _hero->SetAnimatorBool("isGroundMovement", false);
    do co_await NextFrame();
    while (IsLeftAlone());
    StopDancing();
    _hero->SetAnimatorBool("isGroundMovement", true);
  }
}

void CharacterAnimation::StopDancing() {
  SetAnimatorInt("danceId", -1);
  _hero->SetAnimatorBool("forceDirFrontSide", false);
  RaiseIfSet(_danceTrigger, false);
}

}  // namespace gearlock

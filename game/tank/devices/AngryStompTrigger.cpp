#include "game/tank/devices/AngryStompTrigger.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Image.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(AngryStompTrigger) {
  FIELDS(_triggerConnected, _triggerDisconnected, _triggerActivated, animator, _animator, _spawnedProjectile,
         _removedModID, _blobShadow, _objMaterialController, _isMasterTrigger, _chargeDuration, _chargeFill);
  REQUIRED(animator, _animator, _spawnedProjectile, _blobShadow, _objMaterialController, _chargeFill);
  OPERATIONS(Carried, Dropped, OnReflected, OnLanded, SetHighlight, CheckNearbyPair, BreakPairing);
  REPLICATED(_hostCharge);
}

void AngryStompTrigger::Carried() {
  SetShadowOnGround(false);
  VariableGetter::GetGrabObjectEvent()->Raise();
}

void AngryStompTrigger::Dropped() {
  SetShadowOnGround(true);
  CheckNearbyPair();
}

void AngryStompTrigger::OnReflected() {
  SpecialEffects::Impact(Position());
  animator->SetTrigger("reflected");
  RaiseIfSet(VariableGetter::GetObjectReflected());
}

void AngryStompTrigger::OnLanded() {
  SpecialEffects::ConveyorLanding(Position());
  animator->SetTrigger("landed");
  RaiseIfSet(VariableGetter::GetDropObjectHeavyEvent());
}

void AngryStompTrigger::SetHighlight(bool isHighlight) { _objMaterialController->SetHighlight(isHighlight); }

void AngryStompTrigger::SetShadowOnGround(bool isGrounded) {
  _objMaterialController->SetShadowCasting(isGrounded);
  _blobShadow->SetActive(!isGrounded);
}

void AngryStompTrigger::CheckNearbyPair() {
  if (Role::IsClient()) return;
  const Vector3 step = Vector3::Right() * ItemGridPositionManager::CellSize() * (_isMasterTrigger ? 1.0f : -1.0f);
  for (const Ref<Collider>& collider : Physics::OverlapBox(Position() + step, Vector3::One())) {
    const Ref<Self> other = collider->Find<Self>();
    if (other && other->_isMasterTrigger != _isMasterTrigger && !_pairTrigger) PairWith(other);
  }
}

void AngryStompTrigger::PairWith(Ref<AngryStompTrigger> tryPairTrigger) {
  _pairTrigger = tryPairTrigger;
  _pairTrigger->_pairTrigger = this;
  Self& master = _isMasterTrigger ? *this : *_pairTrigger;
  master._chargingCoroutine = master.StartRoutine(ChargingCoroutine());
  RaiseIfSet(_triggerConnected);
}

void AngryStompTrigger::BreakPairing() {
  if (!_pairTrigger) return;
  for (Self* half : {_pairTrigger.Get(), this}) {
    half->_chargingCoroutine.Stop();
    half->SetCharge(-1);
    half->_pairTrigger = nullptr;
  }
  RaiseIfSet(_triggerDisconnected);
}

Routine AngryStompTrigger::ChargingCoroutine() {
  for (float t = 0; t < _chargeDuration && _pairTrigger; t += Time::Delta()) {
    SetCharge(t / _chargeDuration);
    _pairTrigger->SetCharge(t / _chargeDuration);
    co_await NextFrame();
  }
  if (_pairTrigger) Fire();
}

void AngryStompTrigger::Fire() {
  RaiseIfSet(_triggerActivated);
  VariableGetter::GetEventAllyShoot()->Raise(Make<ItemResourceInstanceData>(_spawnedProjectile));
  ModifierRelay::Remove(_removedModID);
  for (Self* half : {_pairTrigger.Get(), this}) half->Remove();
}

void AngryStompTrigger::SetCharge(float charge) {
  _charge = charge;
  _animator->SetBool("Charging", charge >= 0);
  _chargeFill->SetFillAmount(charge);
}

void AngryStompTrigger::OnLateUpdate() {
  if (Share(_hostCharge, _charge)) SetCharge(_charge);
}

}  // namespace gearlock

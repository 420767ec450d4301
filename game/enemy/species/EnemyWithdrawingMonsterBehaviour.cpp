#include "game/enemy/species/EnemyWithdrawingMonsterBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/PortableDamageableBody.h"

namespace gearlock {

DESCRIBE(EnemyWithdrawingMonsterBehaviour) {
  FIELDS(leftHead, rightHead, headVisual, headWithdrawnPos, headTuckDuration, spikeVisual, spikeCollider,
         spikeBloatAnticipation, spikeBloatDuration, spikeVisualBloatScale);
  REQUIRED(leftHead, rightHead, headVisual, spikeVisual, spikeCollider);
}

void EnemyWithdrawingMonsterBehaviour::OnStart() {
  _leftHeadPos = headVisual->LocalPosition();
  _spikeScale = spikeVisual->LocalScale();
  for (const auto& head : {leftHead, rightHead})
    head->OnAnyDamage({this, [this](int damage) { return _main->TryGetDamaged(damage); }});
  _main->SetFsmMethod("OnEnterWithdrawing", {this, [this] { _main->StartStateCoroutine(WithdrawingCoroutine()); }});
  _main->SetFsmMethod("OnEnterSpikeAttacking", {this, [this] { _main->StartStateCoroutine(SpikingCoroutine()); }});
}

void EnemyWithdrawingMonsterBehaviour::OnUpdate() {
  if (!spikeFlag && _main->health->GetHealthPercentage() < 0.5f) spikeFlag = _main->Transition("Spike");
}

Routine EnemyWithdrawingMonsterBehaviour::WithdrawingCoroutine() {
  co_await TuckIn();
  co_await PushOutOnOtherSide();
}

Routine EnemyWithdrawingMonsterBehaviour::SpikingCoroutine() {
  co_await TuckIn();
  _main->attacks->ShowWarning();
  co_await Seconds(spikeBloatAnticipation);
  Activity swelling(*this);
  swelling.Switch(spikeCollider, &Collider::SetEnabled, true);
  co_await Tween::Scale(spikeVisual, spikeVisualBloatScale, spikeBloatDuration / 2).SetEase(Ease::InSine);
  co_await Tween::Scale(spikeVisual, _spikeScale, spikeBloatDuration / 2).SetEase(Ease::OutSine);
  swelling.End();
  co_await PushOutOnOtherSide();
}

Routine EnemyWithdrawingMonsterBehaviour::TuckIn() {
  _main->agent->ResetPath();
  leftHead->SetActive(false);
  rightHead->SetActive(false);
  co_await Tween::LocalPosition(headVisual, headWithdrawnPos, headTuckDuration);
}

Routine EnemyWithdrawingMonsterBehaviour::PushOutOnOtherSide() {
  const float side = _isHeadLeft ? -1 : 1;
  headVisual->SetLocalScale({side, 1, 1});
  co_await Tween::LocalPosition(headVisual, Scale(_leftHeadPos, {side, 1, 1}), headTuckDuration);
  ShowHead(!_isHeadLeft);
  _main->Transition("Stop");
}

void EnemyWithdrawingMonsterBehaviour::ShowHead(bool isLeft) {
  _isHeadLeft = isLeft;
  leftHead->SetActive(isLeft);
  rightHead->SetActive(!isLeft);
}

void EnemyWithdrawingMonsterBehaviour::OnDisabled() {
  if (!HasStarted() || IsBeingDestroyed() || _main->GetObject().IsActiveInHierarchy()) return;
  for (const Ref<SceneObject>& part : {headVisual, spikeVisual}) Tween::KillAllOf(part);
  headVisual->SetLocalPosition(_leftHeadPos);
  headVisual->SetLocalScale(Vector3::One());
  spikeVisual->SetLocalScale(_spikeScale);
  ShowHead(true);
  spikeFlag = false;
}

}  // namespace gearlock

#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class PortableDamageableBody;

/// Only its head can be hit, which it then pushes out on the other side. Below half health it bristles, once a life.
class EnemyWithdrawingMonsterBehaviour : public EnemySpecies {
  ENGINE_CLASS(EnemyWithdrawingMonsterBehaviour, EnemySpecies)

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  Routine WithdrawingCoroutine();
  Routine SpikingCoroutine();
  Routine TuckIn();
  Routine PushOutOnOtherSide();
  void ShowHead(bool isLeft);

  Ref<PortableDamageableBody> leftHead, rightHead;
  Ref<SceneObject> headVisual;  // starts on the left
  Vector3 headWithdrawnPos{0, 2, 0};
  float headTuckDuration = 0;
  Ref<SceneObject> spikeVisual;
  Ref<Collider> spikeCollider;
  float spikeBloatAnticipation = 0, spikeBloatDuration = 0;
  Vector3 spikeVisualBloatScale;

  Vector3 _leftHeadPos, _spikeScale;
  bool _isHeadLeft = true;
  bool spikeFlag = false;
};

}  // namespace gearlock

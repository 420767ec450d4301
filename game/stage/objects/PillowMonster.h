#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class Animator;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class HelpingHandComponent;

ENGINE_ENUM(PillowMonsterState, idle, puffed, deflated);

/// A living cushion. Puffed up, it has a helping hand, and goes flat under the first thing that lands in that.
/// In a session it is what it is on the host.
class PillowMonster : public NetworkBehaviour, public IDamageable {
  ENGINE_CLASS(PillowMonster, NetworkBehaviour)

 public:
  using IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  PillowMonsterState State() const { return currentState; }

 private:
  void OnStart() override;
  void OnUpdate() override;
  void RPCEnter(PillowMonsterState state);
  void Enter(PillowMonsterState state);
  bool IsHelpinghandableOnTop() const;

  Ref<Animator> visualAnimator;
  Ref<SpriteRenderer> sr;
  Ref<Sprite> spriteIdle, spritePuffed, spriteDeflated;
  Ref<HelpingHandComponent> helpinghandComp;       // on a child, with a box
  float puffedDuration = 0, deflatedDuration = 0;  // seconds
  bool isRequirePunch = true;                      // else it puffs up by itself, and stays so

  PillowMonsterState currentState = PillowMonsterState::idle;
  float stateTimer = 0;
};

}  // namespace gearlock

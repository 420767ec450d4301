#pragma once
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/grab/HelpingHandComponent.h"

namespace gearlock {

/// A ball that takes no harm, but slides when it is pushed and hurts the enemies and items in its way.
/// On the ground its agent carries it, in the air its body.
class ItemKnockbackable : public Component, public IDamageable, public IHelpinghandable {
  ENGINE_CLASS(ItemKnockbackable, Component)

 public:
  using IDamageable::GetKnockbacked, IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int, Ref<IDamageSource> attacker) override;
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) override;
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  bool IsHelpinghandableNow(Ref<HelpingHandComponent>) override { return true; }
  bool TossedUpward() override;
  Vector3 GetVelocity() const;

 private:
  void OnUpdate() override;
  Routine KnockbackDamageCorout();
  void SetAirborne(bool isAirborne);

  bool airborne = false;
  Routine knockbackDamageCorout, _hop;
};

/// Marks nothing; kept for content that names it.
class KnockbackReceiver : public Component {
  ENGINE_CLASS(KnockbackReceiver, Component)
};

}  // namespace gearlock

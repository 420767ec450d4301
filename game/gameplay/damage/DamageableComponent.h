#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

using DamageEvent = WiredEvent<int>;

/// Lets a prop answer to certain hits; content wires what they do.
class DamageableComponent : public Component, public IDamageable {
  ENGINE_CLASS(DamageableComponent, Component)

 public:
  DamageHitInfo TryGetDamaged(int damage) override { return TryGetDamaged(damage, {}); }
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  /// What would become of a hit. While disabled it ignores all.
  DamageHitInfo CheckDamageHitInfo(Ref<IDamageSource> attacker) const;
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

  // Each listener is kept once.
  void SetOnDamage(Callback<void()> addition) { onDamaged.AddOnce(addition); }
  void SetOnDamageNumber(Callback<void(int)> addition) { onDamagedNumber.AddOnce(addition); }

  bool isReceiveFromChar = true, isReceiveFromEnemy = false;
  bool isDamageable = true;                                              // else the hits that it accepts bounce off
  List<DamageSourceType> acceptedSourceTypes{DamageSourceType::Normal};  // exactly these; `Everything` is no wildcard
  WiredEvent<> onDamaged;
  DamageEvent onDamagedNumber;

 private:
  bool Accepts(const Ref<IDamageSource>& attacker) const;
};

}  // namespace gearlock

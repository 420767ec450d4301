#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/damage/IStompable.h"

namespace gearlock {

/// A big button that only a stomp presses. It stays down until it is popped out.
class StompableSwitch : public Component, public IDamageable, public IStompable {
  ENGINE_CLASS(StompableSwitch, Component)

 public:
  /// Does nothing while it is down.
  void Press();
  void PopOut();

  using IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  DamageHitInfo GetStomped(Ref<StompComponent> stomper) override;
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 private:
  static constexpr float popDuration = 0.2f, emergedPos = 0.25f, submergedPos = -1;

  void OnStart() override;

  Ref<SceneObject> button;
  WiredEvent<> onStomp;
  bool isStompable = true;
};

}  // namespace gearlock

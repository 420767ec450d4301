#pragma once
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/grab/HelpingHandComponent.h"

namespace gearlock {

/// Something that an enemy has thrown. It hurts what its trigger touches; a hero's weapon or a helping hand sends it
/// back, once.
class ReflectableObject : public Component, public IHelpinghandable {
  ENGINE_CLASS(ReflectableObject, Component)

 public:
  // clang-format off
  ReflectableObject& SetSource(Ref<IDamageSource> value) { source = value; return *this; }
  ReflectableObject& SetDamage(int value)                { damage = value; return *this; }
  ReflectableObject& SetKnockbackSpeed(float value)      { knockback = value; return *this; }
  ReflectableObject& SetIsDamaging(bool value)           { _isDamaging = value; return *this; }
  ReflectableObject& SetIsDestroyedOnLand(bool value)    { _isDestroyedOnLand = value; return *this; }
  // Each takes the place of the plain reflection.
  ReflectableObject& SetOnHelpingHandReflectToss(Callback<void()> call)  { _onHelpingHandReflectToss = call; return *this; }
  ReflectableObject& SetOnHelpingHandReflectEnter(Callback<void()> call) { _onHelpingHandReflectEnter = call; return *this; }
  ReflectableObject& SetOnAttackReflect(Callback<void()> call)           { _onAtkReflect = call; return *this; }
  // clang-format on
  ReflectableObject& SetVelocity(const Vector3& velocity);

  void AtkReflect();
  /// Wins over a hit in the same frame.
  void HelpingHandReflect();
  void Reflect();
  bool IsHelpinghandableNow(Ref<HelpingHandComponent>) override { return _isReflectable; }
  bool TossedUpward() override;

 private:
  void OnPhysicsStep() override;
  void OnTriggerEntered(Collider& other) override;
  void Strike(const Ref<Collider>& other);
  Routine RenewContacts();

  int damage = 0;
  float knockback = 0;
  bool _isDamaging = true, _isDestroyedOnLand = true;

  Ref<IDamageSource> source;
  bool _isReflectable = true;
  Callback<void()> _onHelpingHandReflectToss, _onHelpingHandReflectEnter, _onAtkReflect;
};

}  // namespace gearlock

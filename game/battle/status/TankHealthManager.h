#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class GameEventInt;
class IntVariable;
class ItemResourceInstanceData;
class TankData;

/// Turns the shots that reach one tank into damage, and damage into lost armour and health. Host only: on a client it
/// switches its object off.
class TankHealthManager : public Component {
  ENGINE_CLASS(TankHealthManager, Component)

 public:
  /// Announces the damage in the next frame; the any-damage channel brings it to GetDamaged.
  void GetShot(Shared<ItemResourceInstanceData> itemDamaging);
  void GetDamaged(int damage);

  /// Armour still wears down meanwhile.
  void SetInvulnerable(bool isInvul) { _isInvulnerable = isInvul; }
  void SetVulnerable(bool isVul) { Toggle(_isVulnerable, isVul, 2); }
  void ArmorBreak(bool isBreak) { Toggle(_isArmorBreak, isBreak, 2); }
  void HalfDamage(bool isHalf) { Toggle(_isHalfDamage, isHalf, 0.5f); }
  void ClearArmor();
  void AutoLose();

  bool IsAlly() const { return isAlly; }

 private:
  void OnStart() override;
  void OnDestroyed() override;
  Routine DelayedShotDamageProcess(Shared<ItemResourceInstanceData> item);
  int AnnounceKindOfHit(const ItemResourceInstanceData& item);
  int WeaknessDamage(int base) const;
  void Toggle(bool& flag, bool isOn, float factor);
  float& DamageModifier() const;

  bool isAlly = false;
  Ref<IntVariable> healthManaged, _maxHealth, armorManaged, maxArmorManaged;
  Ref<TankData> tankData;
  Ref<GameEventInt> getDamageAnyEvent, getDamageNormalEvent, getDamageWeaknessEvent, getDamageImmunityEvent;
  Ref<GameEvent> tankDestroyedEvent;

  bool _isInvulnerable = false, _isArmorBreak = false, _isVulnerable = false, _isHalfDamage = false;
};

}  // namespace gearlock

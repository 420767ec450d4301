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

  /// None on a client.
  static Ref<TankHealthManager> Of(bool isAlly) { return isAlly ? *_ofAlly : *_ofEnemy; }
  /// What a shot on its way will do.
  int DamageBy(const ItemResourceInstanceData& item) const;
  /// More where the tank is weak to it, less where it resists.
  int HarmBy(const ItemResourceInstanceData& item) const;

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
  int AnnounceKindOfHit(const ItemResourceInstanceData& item, int least);
  float ModifierWith(const ItemResourceInstanceData& item) const;
  static int DamageOf(const ItemResourceInstanceData& item, float modifier);
  int HarmOf(const ItemResourceInstanceData& item, float modifier) const;
  int WeaknessDamage(int base) const;
  void Toggle(bool& flag, bool isOn, float factor);
  float& DamageModifier() const;

  bool isAlly = false;
  Ref<IntVariable> healthManaged, _maxHealth, armorManaged, maxArmorManaged;
  Ref<TankData> tankData;
  Ref<GameEventInt> getDamageAnyEvent, getDamageNormalEvent, getDamageWeaknessEvent, getDamageImmunityEvent;
  Ref<GameEvent> tankDestroyedEvent;

  static inline GameLocal<Ref<TankHealthManager>> _ofAlly, _ofEnemy;

  bool _isInvulnerable = false, _isArmorBreak = false, _isVulnerable = false, _isHalfDamage = false;
};

}  // namespace gearlock

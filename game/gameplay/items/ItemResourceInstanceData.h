#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/util/StackableEffector.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

class VFXSpawnerData;

/// One live projectile: the card in the queue, the item on a belt, the shot in flight.
class ItemResourceInstanceData : public IBaseModel {
  ENGINE_CLASS(ItemResourceInstanceData, IBaseModel)

 public:
  using Effector = Ref<StackableEffectorAdditionMultiplicationPair>;
  using Notice = Callback<void(Shared<ItemResourceInstanceData>)>;

  ItemResourceInstanceData() = default;
  explicit ItemResourceInstanceData(Ref<ItemResourceData> data);
  /// A fresh one of the kind that the source began as.
  explicit ItemResourceInstanceData(const Shared<ItemResourceInstanceData>& source);

  int CurrentDamage() const { return Damage; }
  int CurrentDurability() const { return Durability; }
  int GetMaxDurability() const { return MaxDurability; }
  float CurrentSpeed() const { return Speed; }
  List<Ref<TankBuff>> CurrentDebuff() const { return Debuffs; }
  bool GetIsInfoHidden() const { return currentData && currentData->IsInfoHidden(); }
  bool IsCurrentlyDivineShield() const { return IsDivineShield; }
  void SetIsCurrentlyDivineShield(bool hasShield) { IsDivineShield = hasShield; }
  bool IsCurrentlyStealth() const { return IsStealth; }
  void SetIsCurrentlyStealth(bool isHidden) { IsStealth = isHidden; }

  /// Takes on a copy of another kind and its base numbers; effectors count again from `OnDataChange` on.
  void ChangeTo(Ref<ItemResourceData> newData);
  /// Becomes the kind again that it began as, with that kind's numbers, so that its card can be drawn anew.
  void ResetToInitialData() { ChangeTo(initialData); }
  void OnDataChange();
  void AddCurrentDurability(int addedDurability);
  void ReduceCurrentDurability(int removedDurability) { AddCurrentDurability(-removedDurability); }
  void SetInitialAirShotDirection(int direction) { StartDirection = direction; }

  // A number is (base + sum of additions) × product of multiplications.
  void AddDamageEffector(Effector effector);
  void AddDurabilityEffector(Effector effector);
  void AddSpeedEffector(Effector effector);
  void RemoveSpeedEffector(Effector effector);

  // Work for whichever view shows the projectile: it listens, and takes what has gathered.
  void ApplyTankProjectileAction(Ref<TankProjectileAction> action);
  void RegisterOnAddingProjectileAction(Callback<void()> listener) { _onAddingProjectileAction += listener; }
  void UnregisterOnAddingProjectileAction(Callback<void()> listener) { _onAddingProjectileAction -= listener; }
  List<Ref<TankProjectileAction>> TakeDelayedProjectileActions() {
    return std::exchange(_delayedProjectileActions, {});
  }
  void ApplyVFXSpawnData(Shared<VFXSpawnerData> vfxData);
  void RegisterOnAddingVFXSpawner(Callback<void()> listener) { _onAddingVFXData += listener; }
  void UnregisterOnAddingVFXSpawner(Callback<void()> listener) { _onAddingVFXData -= listener; }
  List<Shared<VFXSpawnerData>> TakeDelayedVFXSpawn() { return std::exchange(_delayedVFXSpawn, {}); }

  /// How the owner of the card hears of its fate.
  void SetupEvent(Notice onFired, Notice onTransformedIntoEnemy, Notice onEnemyDie);
  void SetupAirEvent(Callback<void(std::string)> effectAddedAction) { _onEffectAdded = effectAddedAction; }
  void Fired() { _onFired(this); }
  void TransormIntoEnemy() { _onTransformedIntoEnemy(this); }
  void EnemyKilled() { _onEnemyDie(this); }
  /// Has gone into another shot on the belts. A crew's card comes back at once, since no scrap will bring it.
  void Merged();
  void CallForceDestroy() { OnForceDestroyCalled.Invoke(); }

  HeldItemData initialData;  // what it was made from: an asset, or for a shot the data of the item that was fired
  HeldItemData currentData;  // its own copy of the kind that it is now

  int StartDirection = 0;  // 0 shot upwards, 1 downwards
  int Damage = 0;
  int Durability = 0;
  int MaxDurability = 0;
  float Speed = 0;
  List<Ref<TankBuff>> Debuffs;
  bool IsDivineShield = false;
  bool IsStealth = false;

  Chain<void()> onDurabilityChanged, onDamageChanged;
  Chain<void()> OnForceDestroyCalled;  // asks the flying projectile to die

 private:
  void UpdateData();
  void UpdateDamage();
  void UpdateDurability();
  void UpdateSpeed();

  PairEffectorManager _damageEffector, _durabilityEffector, _speedEffector;
  bool _hasUpdatedDurability = false;
  Notice _onFired, _onTransformedIntoEnemy, _onEnemyDie;
  Callback<void(std::string)> _onEffectAdded;
  List<Ref<TankProjectileAction>> _delayedProjectileActions;
  List<Shared<VFXSpawnerData>> _delayedVFXSpawn;
  Chain<void()> _onAddingProjectileAction, _onAddingVFXData;
};

/// What views show a projectile by.
class ItemResourceModel : public IBaseModel {
  ENGINE_CLASS(ItemResourceModel, IBaseModel)

 public:
  ItemResourceModel() = default;
  ItemResourceModel(Shared<ItemResourceInstanceData> data, bool isDataInsideTank)
      : Data(std::move(data)), IsDataInsideTank(isDataInsideTank) {}
  ItemResourceModel(Ref<ItemResourceData> data, bool isDataInsideTank)
      : ItemResourceModel(Make<ItemResourceInstanceData>(data), isDataInsideTank) {}

  Shared<ItemResourceInstanceData> Data;
  bool IsDataInsideTank = false;  // else it is shown as it flies
};

}  // namespace gearlock

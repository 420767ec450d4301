#pragma once
#include "game/core/observable/Variables.h"
#include "game/data/definitions/ProjectileTierData.h"

namespace gearlock {

class ItemResourceColor;
class ProjectileType;
class TankBuff;
class TankProjectileAction;
class TankProjectileModifier;
class TankProjectileState;

class HeldItemData;

/// One kind of projectile. Play never writes to the asset: each live projectile has a working copy of it.
class ItemResourceData : public DataAsset {
  ENGINE_CLASS(ItemResourceData, DataAsset)

 public:
  /// As the database, saves and peers know it.
  std::string GetID() const;
  /// A copy with the same id, which is destroyed when nothing holds it any more.
  HeldItemData MakeWorkingCopy();

  // Texts for players; "!notFound" when there is none.
  std::string GetName() const;
  std::string GetEnglishName() const;
  std::string GetDescription() const;
  // Their ids.
  std::string RawName() const;
  std::string RawDesc() const;

  float AirSpeed() const { return _airSpeed.Value(); }
  int Damage() const { return _damage.Value(); }
  /// The durability: what it takes and deals when projectiles meet.
  int MidAirDamage() const { return _durability.Value(); }
  bool IsInfoHidden() const { return _isInfoHidden; }
  int Tier() const { return _tier; }
  const std::string& GetInTankImage() const { return TankSpriteName; }
  const std::string& GetMidAirImage() const { return MidAirSpriteName; }

  // Without an element: none, white, empty.
  Ref<ItemResourceColor> ItemColor() const;
  Color GetColor() const;
  List<int> Ingridients() const;

  // The upgrade chain.
  Ref<ItemResourceData> GetMostBasicForm();
  Ref<ItemResourceData> GetMostAdvanceForm();
  /// 1 for the most basic form.
  int Level() const;
  /// Itself, its earlier forms going back, then its later ones.
  List<Ref<ItemResourceData>> GetAllLinkedItemData();

  /// Tier 0 stands in for an unknown one.
  static const ProjectileTierData& GetProjectileTierData(int tier);
  int GetProjectileBuyPrice() const { return GetProjectileTierData(_tier).BuyingPrice; }
  int GetProjectileUpgradePrice() const { return GetProjectileTierData(_tier).UpgradeCost; }
  int GetResearchDisplayedDuration() const { return GetProjectileTierData(_tier).ResearchDisplayDuration; }
  int ResearchPrice() const;
  float GetDropChance(int section) const { return GetProjectileTierData(_tier).GetDropChance(section); }
  float GetMerchantDisplayedChance(int section) const {
    return GetProjectileTierData(_tier).GetMerchantDisplayedChance(section);
  }

  /// Loads a second at the present belt speed.
  float GetProjectileLoadSpeed() const;
  float GetProjectileLoadTime() const { return 1 / GetProjectileLoadSpeed(); }

  /// Its worth as one number, for balancing.
  float GetProjectileValue() const;
  float GetProjectileMaxPossibleValue() { return GetMostAdvanceForm()->GetProjectileValue(); }
  /// The place in the tier table whose typical value is nearest.
  static int GetProjectileTier(float attributeValue);

  // Checks and aids for whoever authors projectiles.
  bool IsTierNotAsRecommended() const { return GetProjectileTier(GetProjectileValue()) != _tier; }
  bool IsNameValid() const;
  bool IsNameInvalid() const { return !IsNameValid(); }
  bool IsDescriptionValid() const;
  bool IsDescriptionInvalid() const { return !IsDescriptionValid(); }
  bool IsUpgradableToInvalid() const { return upgradableInto && upgradableInto->upgradableFrom != this; }
  bool IsUpgradableFromInvalid() const { return upgradableFrom && upgradableFrom->upgradableInto != this; }
  /// Whether all its forms fly equally fast.
  bool IsTetrisable();
  /// Links speed, damage and durability to the shared variables that hold the same values.
  void AutoFindAttributeClass();
  /// Writes the first linked value that differs back into its fixed one.
  void SaveAttributeClassValue();
  List<Ref<TankProjectileState>> GetAllProjectileStateUsed() const;

  Ref<ProjectileType> projectileType;
  Ref<TankProjectileState> defaultState;
  List<Ref<TankProjectileAction>> onStartActions, onDeadActions;
  List<Ref<TankBuff>> debuffs;
  List<Ref<TankProjectileModifier>> projectileBehaviors;
  Ref<ItemResourceData> upgradableInto, upgradableFrom;
  std::string SpawnedEnemyName;  // what it turns into when it falls to the floor
  std::string MidAirSpriteName;
  List<std::string> ExtraMidAirSpriteName;
  std::string TankSpriteName;

 private:
  void OnLoaded() override;
  void OnReleased() override;
  /// The forms that `link` leads to, nearest first. Ends where a chain runs into itself.
  List<Ref<ItemResourceData>> FormsAlong(Ref<ItemResourceData> ItemResourceData::*link) const;

  std::string _nameID;  // "Name" in content; `Name()` is the asset's
  std::string Description;
  int _tier = 0;
  FloatValueClassable _airSpeed{1};
  IntValueClassable _damage{1}, _durability{1};
  bool _isInfoHidden = false;
  int _additionalResearchPrice = 0;

  bool _isWorkingCopy = false;
};

/// A reference that keeps a working copy alive; to a shared asset it is an ordinary one. Whoever needs a projectile's
/// data for longer than the projectile has them keeps one of these, not a `Ref`.
class HeldItemData : public Ref<ItemResourceData> {
 public:
  HeldItemData(std::nullptr_t = nullptr) {}
  HeldItemData(Ref<ItemResourceData> data) : Ref(data) {
    if (*this) Get()->Hold();
  }
  HeldItemData(const HeldItemData& other) : HeldItemData(Ref(other)) {}
  HeldItemData& operator=(HeldItemData other) {
    std::swap<Ref>(*this, other);
    return *this;
  }
  ~HeldItemData() {
    if (*this) Get()->Release();
  }
};

struct ItemRecipe {
  Ref<ItemResourceData> result, material1, material2;
  ENGINE_STRUCT(ItemRecipe, result, material1, material2)
};

/// Orders projectiles by their element's colour, the brightest first.
struct CompareByColor {
  static int Compare(const Ref<ItemResourceData>& x, const Ref<ItemResourceData>& y);
  bool operator()(const Ref<ItemResourceData>& x, const Ref<ItemResourceData>& y) const { return Compare(x, y) < 0; }
};

}  // namespace gearlock

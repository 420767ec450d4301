#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceData;

/// Projectile kinds by id.
class ProjectileDatabase : public DataAsset {
  ENGINE_CLASS(ProjectileDatabase, DataAsset)

 public:
  /// None for an unknown id.
  Ref<ItemResourceData> Get(const std::string& id) const;
  /// The first that is listed.
  Ref<ItemResourceData> GetDefaultProjectile() const;
  /// All ids.
  List<std::string> GetAllData() const;
  List<Ref<ItemResourceData>> GetAllProjectileItem() const;
  /// The ids that the research station can sell.
  const List<std::string>& BuyableProjectiles() const { return _buyableProjectiles; }

 private:
  void CheckContent(ContentFaults& faults) const override;

  struct Entry {
    std::string x;  // the id
    std::string y;  // the whole path of the definition
    ENGINE_STRUCT(Entry, x, y)
  };

  List<Entry> _allProjectiles;
  List<std::string> _buyableProjectiles;
};

}  // namespace gearlock

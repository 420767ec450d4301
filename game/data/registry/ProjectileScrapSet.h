#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ProjectileScrapController;

/// Pieces of scrap. One that is added twice is listed twice.
class ProjectileScrapSet : public DataAsset {
  ENGINE_CLASS(ProjectileScrapSet, DataAsset)

 public:
  ASSET(ProjectileScrapSet, Variable, "Variable/Tank Battle/ProjectileScrapSet_Active");

  WiredEvent<> onValueChange;

  const List<Ref<ProjectileScrapController>>& scraps() const { return _scraps; }
  void SetScraps(const List<Ref<ProjectileScrapController>>& scraps);
  int ScrapCount() const { return _scraps.Count(); }

  void AddItem(Ref<ProjectileScrapController> scrap);
  void RemoveItem(Ref<ProjectileScrapController> scrap);
  void Clear() { SetScraps({}); }
  /// Drops destroyed pieces; notifies nobody.
  void ClearNull();

  Ref<ProjectileScrapController> GetNearestScrapOnGroundFrom(const Vector3& initialPosition) const;

 private:
  List<Ref<ProjectileScrapController>> _scraps;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

class StagePrefabReplacer;

/// The places in a stage where modifiers can put their objects.
class PrefabReplacerSet : public DataAsset {
  ENGINE_CLASS(PrefabReplacerSet, DataAsset)

 public:
  List<Ref<StagePrefabReplacer>> items;
  /// When a member has come or gone.
  Chain<void()> OnValueChange;

  void Add(Ref<StagePrefabReplacer> replacer);
  void Remove(Ref<StagePrefabReplacer> replacer);

  int ItemCount() const { return items.Count(); }
  List<Ref<StagePrefabReplacer>> GetArray() const;
  Ref<StagePrefabReplacer> GetRandomObject() const;
  /// Different ones, as many as there are at most.
  List<Ref<StagePrefabReplacer>> GetRandomObject(int num) const;
  /// Any of those of that size that have the highest priority.
  Ref<StagePrefabReplacer> GetObjectWithSize(const Vector2Int& size) const;
};

}  // namespace gearlock

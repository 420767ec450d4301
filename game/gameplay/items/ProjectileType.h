#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceColor : public DataAsset {
  ENGINE_CLASS(ItemResourceColor, DataAsset)

 public:
  Color TintColor = Color::White();
};

/// A projectile's element: what it beats, its colour, and the scrap that its recipes are made of.
class ProjectileType : public DataAsset {
  ENGINE_CLASS(ProjectileType, DataAsset)

 public:
  bool IsSuperEffectiveAttacking(Ref<ProjectileType> targetType) const;
  bool IsNotEffectiveAttacking(Ref<ProjectileType> targetType) const;
  bool IsResistingAttackedFrom(Ref<ProjectileType> sourceType) const;
  bool IsWeakAttackedFrom(Ref<ProjectileType> sourceType) const;

  List<Ref<ProjectileType>> strongAttackingTarget, weakAttackingTarget;
  Ref<ItemResourceColor> ItemColor;

  // Scrap colours, 0 to 3. A recipe is the primary one and one of the secondary ones.
  List<int> ingridient;
  int primaryIngridient = 0;
  List<int> secondaryIngridients;
};

}  // namespace gearlock

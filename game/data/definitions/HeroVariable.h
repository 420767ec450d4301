#pragma once
#include "game/core/util/SmartRandom.h"
#include "game/data/definitions/DropdownString.h"

namespace gearlock {

class FactionData;
class ModifierData;
class TankVariable;

/// A hero on offer for a run.
class HeroVariable : public DataAsset {
  ENGINE_CLASS(HeroVariable, DataAsset)

 public:
  const std::string& ID() const { return Name(); }
  const std::string& PortraitName() const { return _portraitName; }
  Ref<FactionData> factionAllignment() const;
  /// What the starting projectiles are worth for each second of loading.
  float GetHeroAverageProjectileValue() const;
  /// None comes again before all have come.
  std::string GetRandomTreasure();

  std::string HeroName;
  Ref<TankVariable> HeroTank;
  List<Ref<ModifierData>> StartingModifiers;
  List<TreasureString> TreasurePossibilities;
  Color HeroColor;

 private:
  std::string _factionAllignment;
  std::string _portraitName;

  std::optional<SmartRandom<TreasureString>> _randomTreasure;
};

class HeroList : public DataAsset {
  ENGINE_CLASS(HeroList, DataAsset)

 public:
  List<Ref<HeroVariable>> HeroVariableList;
};

}  // namespace gearlock

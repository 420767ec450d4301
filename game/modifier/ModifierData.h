#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct ModifierTierData;

ENGINE_ENUM(ModifierType, Machine, Mod, Level, AIMod);

/// One modifier: something that changes the rules for a side until the run ends.
/// Unfinished: it has no effects yet.
class ModifierData : public DataAsset {
  ENGINE_CLASS(ModifierData, DataAsset)

 public:
  /// The first tier when none has that id.
  static const ModifierTierData& GetTierData(int id);

  /// The asset's name; a copy has the id of its original.
  std::string ID() const;
  int Tier() const { return _tier; }
  ModifierType Type() const { return _type; }
  int MODStrengthValue() const { return _MODStrengthValue; }
  bool IsHidden() const { return _isHidden; }
  bool BuyableOnMissionStart() const { return _buyableOnMissionStart; }
  int Price() const;
  int ResearchPrice() const;
  int StartingMissionPrice() const;
  float GetMerchantDisplayedChance(int section) const;
  int GetResearchDisplayedDuration() const;
  int GetMaxHealthAddition() const { return 0; }

  std::string ModifierName() const;
  std::string ModifierDescription() const;

  bool isGood = false;
  std::string iconName;
  bool IsChangeLayout = false;  // of the stages
  bool IsCurse = false;
  bool OneTimeUse = false;  // acts when it is added, and is not kept

 private:
  int _tier = 0;
  ModifierType _type = ModifierType::Machine;
  int _additionalResearchPrice = 0;
  int _MODStrengthValue = 0;
  bool _isHidden = false, _buyableOnMissionStart = false;
};

}  // namespace gearlock

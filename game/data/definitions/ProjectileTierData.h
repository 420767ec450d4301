#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// Prices and chances that all projectiles of a tier share.
struct ProjectileTierData {
  float GetDropChance(int section) const { return _dropChancePerSection.Evaluate(static_cast<float>(section)); }
  float GetMerchantDisplayedChance(int section) const {
    return _displayOnMerchantChancePerSection.Evaluate(static_cast<float>(section));
  }

  int TierID = 0;
  float OptimalAttributeValue = 0;  // the projectile value that is typical of the tier
  float CommonalityPoint = 0;       // weight in random choices
  int BuyingPrice = 0;
  int UpgradeCost = 0;
  int DiscardCost = 0;
  Color RarityColor = Color::White();
  int ResearchPrice = 0;
  int ResearchDisplayDuration = 0;
  Curve _dropChancePerSection, _displayOnMerchantChancePerSection;

  ENGINE_STRUCT(ProjectileTierData, TierID, OptimalAttributeValue, CommonalityPoint, BuyingPrice, UpgradeCost,
                DiscardCost, RarityColor, ResearchPrice, ResearchDisplayDuration, _dropChancePerSection,
                _displayOnMerchantChancePerSection)
};

}  // namespace gearlock

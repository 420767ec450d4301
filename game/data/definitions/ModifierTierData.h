/*
 * Bundles the numbers of one modifier tier; the two chances vary by map section and are read from
 * curves, while the rest are fixed for the tier.
 */
#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// Prices and chances that all modifiers of a tier share.
struct ModifierTierData {
  // The section number is the curve's horizontal position: section 2 reads the curve at 2.0.
  float GetDropChance(int section) const { return _dropChancePerSection.Evaluate(static_cast<float>(section)); }
  float GetMerchantDisplayedChance(int section) const {
    return _displayOnMerchantChancePerSection.Evaluate(static_cast<float>(section));
  }

  int Id = 0;
  float CommonalityPoint = 0;  // weight in random choices
  int BuyingPrice = 0;
  int DiscardCost = 0;
  int ResearchPrice = 0;
  int ResearchDisplayDuration = 0;
  int StartingMissionPrice = 0;
  Color TierColor = Color::White();
  Curve _dropChancePerSection, _displayOnMerchantChancePerSection;

  // Names the fields for the engine, so a new field has to be added here as well.
  ENGINE_STRUCT(ModifierTierData, Id, CommonalityPoint, BuyingPrice, DiscardCost, ResearchPrice,
                ResearchDisplayDuration, StartingMissionPrice, TierColor, _dropChancePerSection,
                _displayOnMerchantChancePerSection)
};

}  // namespace gearlock

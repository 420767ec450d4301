#include "game/modifier/ModifierData.h"

#include "engine/object/CopyName.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/story/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(ModifierData) {
  FIELDS(IsCurse, _isHidden, _buyableOnMissionStart);
  FIELDS(isGood, _tier, _type, _additionalResearchPrice, _MODStrengthValue, iconName, IsChangeLayout, OneTimeUse);
}

const ModifierTierData& ModifierData::GetTierData(int id) {
  const List<ModifierTierData>& tiers = GlobalConstant::instance()->ModifierTiersData;
  return tiers[std::max(0, tiers.FindIndex([&](const ModifierTierData& tier) { return tier.Id == id; }))];
}

std::string ModifierData::ID() const { return OriginalName(Name()); }

int ModifierData::Price() const { return GetTierData(_tier).BuyingPrice; }
int ModifierData::StartingMissionPrice() const { return GetTierData(_tier).StartingMissionPrice; }
int ModifierData::GetResearchDisplayedDuration() const { return GetTierData(_tier).ResearchDisplayDuration; }
float ModifierData::GetMerchantDisplayedChance(int section) const {
  return GetTierData(_tier).GetMerchantDisplayedChance(section);
}

int ModifierData::ResearchPrice() const {
  return std::max(0, GetTierData(_tier).ResearchPrice + _additionalResearchPrice);
}

std::string ModifierData::ModifierName() const {
  return GameTextManager::GetTextOr(ID() + "-name", GameTextManager::kMissingName);
}

std::string ModifierData::ModifierDescription() const {
  return GameTextManager::GetTextOr(ID() + "-desc", GameTextManager::kMissingName);
}

}  // namespace gearlock

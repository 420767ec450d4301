#include "game/modifier/ModifierData.h"

#include "engine/object/CopyName.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(ModifierData) {
  FIELDS(_tier, _type, _additionalResearchPrice, _MODStrengthValue, iconName, IsChangeLayout, OneTimeUse);
}

const ModifierTierData& ModifierData::GetTierData(int id) {
  const List<ModifierTierData>& tiers = GlobalConstant::instance()->ModifierTiersData;
  return tiers[std::max(0, tiers.FindIndex([&](const ModifierTierData& tier) { return tier.Id == id; }))];
}

std::string ModifierData::ID() const { return OriginalName(Name()); }

int ModifierData::ResearchPrice() const {
  return std::max(0, GetTierData(_tier).ResearchPrice + _additionalResearchPrice);
}

}  // namespace gearlock

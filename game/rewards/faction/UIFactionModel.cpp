#include "game/rewards/faction/UIFactionModel.h"

#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/session/Role.h"

namespace gearlock {

constexpr int kFullPower = 100;

List<StringIntPair> UIFactionModel::Rewards() const {
  List<StringIntPair> rewards;
  if (isValueSetNetworked) {
    for (const auto& [factionID, power] : rewardsNetworkDict) rewards.Add({factionID, power});
  } else {
    for (const FactionReward& reward : MissionData::Current().factionRewards)
      rewards.Add({reward.faction->GetID(), reward.powerGained});
  }
  return rewards;
}

void UIFactionModel::CalculateMissionFactionReward() {
  Logger::Log("FACTION POWER SET");
  for (const StringIntPair& reward : Rewards())
    SaveGameFactionPowerVariable::Get()->AddFactionPower(reward.x, reward.y);
}

bool UIFactionModel::IsFactionRewardShouldBeDisplayed() const {
  return Rewards().Any([](const StringIntPair& reward) { return reward.y != 0; });
}

int UIFactionModel::GetFactionPower(const std::string& factionID) const {
  return isValueSetNetworked ? powersNetworkDict.Get(factionID)
                             : SaveGameFactionPowerVariable::Get()->GetFactionPower(factionID);
}

bool UIFactionModel::IsFactionUnlocked(const std::string& factionID) const {
  if (isValueSetNetworked) return powersNetworkDict.Contains(factionID);
  const Ref<FactionData> faction = FactionExtension::GetFaction(factionID);
  return faction && faction->Unlocked();
}

int UIFactionModel::GetInitialFactionPower(const std::string& factionID) const {
  const int power = GetFactionPower(factionID);
  if (power == kFullPower) return power;  // how much of the reward was cut off is not known
  for (const StringIntPair& reward : Rewards())
    if (reward.x == factionID) return std::max(0, power - reward.y);
  return power;
}

List<StringBoolPair> UIFactionModel::UpdatedFactions() const {
  return isValueSetNetworked ? networkedupdatedFaction : MissionData::Current().UpdatedFlagsOnCompleted();
}

Map<std::string, int> UIFactionModel::GetFactionRewards() const {
  Map<std::string, int> rewards;
  if (Role::IsHost())
    for (const FactionReward& reward : MissionData::Current().factionRewards)
      rewards.Set(reward.faction->GetID(), reward.powerGained);
  return rewards;
}

}  // namespace gearlock

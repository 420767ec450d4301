#include "game/rewards/faction/UIFactionModel.h"

#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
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
  return FactionExtension::GetAllFactionData().Any([this](const Ref<FactionData>& faction) {
    return faction && IsFactionUnlocked(faction->GetID()) && !NewMilestone(*faction).empty();
  });
}

std::string UIFactionModel::NewMilestone(const FactionData& faction) const {
  for (const auto& [flag, isOn] : MissionData::Current().UpdatedFlagsOnCompleted())
    if (isOn && faction.FactionMilestoneFlags.Contains(flag)) return flag;
  return {};
}

bool UIFactionModel::IsFlagOn(const std::string& name, const List<StringBoolPair>& changedFlags) {
  for (const StringBoolPair& flag : changedFlags)
    if (flag.x == name) return flag.y;
  return SaveGameExtension::GetGameFlags()->GetFlag(name);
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
  return std::max(0, power - RewardOf(factionID));
}

int UIFactionModel::RewardOf(const std::string& factionID) const {
  for (const StringIntPair& reward : Rewards())
    if (reward.x == factionID) return reward.y;
  return 0;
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

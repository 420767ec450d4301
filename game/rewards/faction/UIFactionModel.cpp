/*
 * Tells what the current mission does to the factions' saved power and to the story flags. The
 * power before the mission isn't stored but worked out backwards from the saved one, so
 * CalculateMissionFactionReward has to run first, and only once, as each call adds the rewards
 * again. The flags come from the mission data or, for a guest on a run, from what has been
 * collected over the network.
 */
#include "game/rewards/faction/UIFactionModel.h"

#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/session/Role.h"

namespace gearlock {

constexpr int kFullPower = 100;

void UIFactionModel::CalculateMissionFactionReward() {
  Logger::Log("FACTION POWER SET");
  for (const FactionReward& reward : MissionData::Current().factionRewards)
    SaveGameFactionPowerVariable::Get()->AddFactionPower(reward.faction->GetID(), reward.powerGained);
}

bool UIFactionModel::IsFactionRewardShouldBeDisplayed() const {
  return MissionData::Current().factionRewards.Any([](const FactionReward& reward) { return reward.powerGained != 0; });
}

int UIFactionModel::GetFactionPower(const std::string& factionID) const {
  return SaveGameFactionPowerVariable::Get()->GetFactionPower(factionID);
}

bool UIFactionModel::IsFactionUnlocked(const std::string& factionID) const {
  const Ref<FactionData> faction = FactionExtension::GetFaction(factionID);
  return faction && faction->Unlocked();
}

int UIFactionModel::GetInitialFactionPower(const std::string& factionID) const {
  const int power = GetFactionPower(factionID);
  // From 95 with a reward of 10, a saved 100 would lead back to 90, which is wrong. A full bar
  // therefore starts where it ends.
  if (power == kFullPower) return power;  // how much of the reward was cut off is not known
  // A saved 30 with a reward of 10 gives 20, and the result never falls below 0. A faction without
  // a reward keeps its saved power.
  for (const FactionReward& reward : MissionData::Current().factionRewards)
    if (reward.faction->GetID() == factionID) return std::max(0, power - reward.powerGained);
  return power;
}

List<StringBoolPair> UIFactionModel::UpdatedFactions() const {
  return Role::IsGuestOnRun() ? networkedupdatedFaction : MissionData::Current().UpdatedFlagsOnCompleted();
}

Map<std::string, int> UIFactionModel::GetFactionRewards() const {
  Map<std::string, int> rewards;
  if (Role::IsHost())
    for (const FactionReward& reward : MissionData::Current().factionRewards)
      rewards.Set(reward.faction->GetID(), reward.powerGained);
  return rewards;
}

}  // namespace gearlock

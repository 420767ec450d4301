#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

class FactionData;

/// What the mission that has just ended does to the factions' power.
class UIFactionModel : public IBaseModel {
 public:
  /// Adds the rewards to the saved powers.
  void CalculateMissionFactionReward();
  /// Only when somebody builds something: the pages of the missions tell of all other power.
  bool IsFactionRewardShouldBeDisplayed() const;
  /// The flag of what the mission has a faction build, or an empty name. Power may have passed the mark long before.
  std::string NewMilestone(const FactionData& faction) const;
  /// The power before the mission, worked out from the saved one, which holds the reward already.
  int GetInitialFactionPower(const std::string& factionID) const;
  int GetFactionPower(const std::string& factionID) const;
  bool IsFactionUnlocked(const std::string& factionID) const;

  /// The story flags that the mission sets or clears.
  List<StringBoolPair> UpdatedFactions() const;
  /// `changedFlags` hold over the saved ones.
  static bool IsFlagOn(const std::string& name, const List<StringBoolPair>& changedFlags);
  void NetworkUpdateFlagChangedFactions(bool changed, const std::string& flagName) {
    networkedupdatedFaction.Add({flagName, changed});
  }
  /// For the host to send; empty elsewhere.
  Map<std::string, int> GetFactionRewards() const;

  /// On a guest, who is shown the host's factions: all values are those that the host has sent.
  bool isValueSetNetworked = false;
  Map<std::string, int> rewardsNetworkDict, powersNetworkDict;

 private:
  List<StringIntPair> Rewards() const;
  int RewardOf(const std::string& factionID) const;

  List<StringBoolPair> networkedupdatedFaction;
};

}  // namespace gearlock

#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

/// What the mission that has just ended does to the factions' power.
class UIFactionModel : public IBaseModel {
 public:
  /// Adds the rewards to the saved powers.
  void CalculateMissionFactionReward();
  bool IsFactionRewardShouldBeDisplayed() const;
  /// The power before the mission, worked out from the saved one, which holds the reward already.
  int GetInitialFactionPower(const std::string& factionID) const;
  int GetFactionPower(const std::string& factionID) const;
  bool IsFactionUnlocked(const std::string& factionID) const;

  /// The story flags that the mission sets or clears.
  List<StringBoolPair> UpdatedFactions() const;
  void NetworkUpdateFlagChangedFactions(bool changed, const std::string& flagName) {
    networkedupdatedFaction.Add({flagName, changed});
  }
  /// For the host to send; empty elsewhere.
  Map<std::string, int> GetFactionRewards() const;

 private:
  List<StringBoolPair> networkedupdatedFaction;
};

}  // namespace gearlock

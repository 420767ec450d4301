#pragma once
#include "game/core/AssetPath.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

/// How strong each faction has become.
class SaveGameFactionPowerVariable : public DataAsset {
  ENGINE_CLASS(SaveGameFactionPowerVariable, DataAsset)

 public:
  ASSET(SaveGameFactionPowerVariable, Get, "Variable/Gamestate/Variable_State_FactionPower");

  struct Milestone {
    int threshold = 0;
    bool isReached = false;  // the faction's flag for it is set
    bool operator==(const Milestone&) const = default;
  };

  List<StringIntPair> Values;
  Chain<void()> OnUpdate;

  int Limit() const { return _limit; }
  const List<int>& Milestones() const { return _milestones; }

  bool IsFactionUnlocked(const std::string& factionID) const;
  /// The earlier of equally strong ones; empty without factions.
  std::string GetLeadingFactionID() const;
  int GetFactionPower(const std::string& factionID) const;

  void UnlockFaction(const std::string& factionID);
  // Power stays within 0 and the limit. An unknown faction changes nothing.
  void AddFactionPower(const std::string& factionID, int addition);
  void SetFactionPower(const std::string& factionID, int power);

  /// 0 up to the first threshold, with a fraction between two, their count from the last one on.
  float GetMilestoneFromFactionPower(int factionPower) const;
  int GetFactionPowerFromMilestone(float index) const;
  /// Those for which the faction names a flag.
  List<Milestone> GetMilestoneData(const std::string& faction) const;

 private:
  int _limit = 100;
  List<int> _milestones;  // ascending
};

}  // namespace gearlock

#pragma once
#include "game/core/AssetPath.h"
#include "game/data/definitions/MissionData.h"

namespace gearlock {

/// Holds one mission: an authored one, the current one, or the one that the menu shows.
/// Holders share their record, so a mission from a peer is read into a new one.
class MissionSingle : public DataAsset {
  ENGINE_CLASS(MissionSingle, DataAsset)

 public:
  ASSET(MissionSingle, TutorialMissionSingle, "/Missions/TutorialMission");

  /// Lowest priority first.
  struct MissionPriorityComparer {
    bool operator()(const Ref<MissionSingle>& a, const Ref<MissionSingle>& b) const {
      return a->Mission->Priority < b->Mission->Priority;
    }
  };

  Shared<gearlock::MissionData> Mission = Make<gearlock::MissionData>();
  Chain<void(Shared<gearlock::MissionData>)> OnMissionChanged;

  const Shared<gearlock::MissionData>& MissionData() const { return Mission; }
  /// Notifies also of the same mission.
  void SetMissionData(Shared<gearlock::MissionData> mission);
  void SetAsTutorialMission();
  bool IsOnTutorialMission() const;

  // Tell the quests how the run has ended.
  void SetMissionSuccess();
  void SetMissionFailed();

  int GetMissionLenght() const { return Mission->MissionLength(); }
  bool IsMissionHasItemToGet() const { return Mission->HasMissionItem(); }
  const MissionItem& GetMissionItem() const { return Mission->MissionItem(); }
};

class MissionList : public DataAsset {
  ENGINE_CLASS(MissionList, DataAsset)

 public:
  List<Shared<MissionData>> Missions;
};

}  // namespace gearlock

#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class MissionData;

/// The drafted missions, and the one whose page is open. That one is also published as the focused mission.
class HeroSelectionModel : public ChangeableBaseModel {
 public:
  /// Needs at least one.
  explicit HeroSelectionModel(List<Shared<MissionData>> missions);

  const List<Shared<MissionData>>& DraftedMissions() const { return _missions; }
  int HeroSelectedIndex() const { return _index; }
  int GetTotalChoices() const { return _missions.Count(); }
  Shared<MissionData> GetSelectedMission() const { return _missions[_index]; }
  bool GetSelectedMissionIsCompleted() const;

  void NextSelection() { ChangeSelectionIndex(_index + 1); }
  void PreviousSelection() { ChangeSelectionIndex(_index - 1); }
  /// Wraps at both ends.
  void ChangeSelectionIndex(int index);

 private:
  List<Shared<MissionData>> _missions;
  int _index = 0;
};

}  // namespace gearlock

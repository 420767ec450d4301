#include "game/mainmenu/selection/HeroSelectionModel.h"

#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

HeroSelectionModel::HeroSelectionModel(List<Shared<MissionData>> missions) : _missions(std::move(missions)) {
  // A crew that has failed wants to try again.
  const std::string last = VariableGetter::GetCurrentMission()->Mission->MissionID();
  const int again =
      _missions.FindIndex([&](const Shared<MissionData>& mission) { return mission->MissionID() == last; });
  ChangeSelectionIndex(std::max(again, 0));
  if (GetSelectedMissionIsCompleted()) ChangeSelectionIndex(0);
}

bool HeroSelectionModel::GetSelectedMissionIsCompleted() const {
  return SaveGameExtension::GetCompletedMission()->IsUnlocked(GetSelectedMission()->MissionID());
}

void HeroSelectionModel::ChangeSelectionIndex(int index) {
  _index = (index + GetTotalChoices()) % GetTotalChoices();
  const Ref<MissionSingle> focused = MainMenuEventExtension::GetSelectedMission();
  focused->SetMissionData(GetSelectedMission());
  SetDirty();
}

}  // namespace gearlock

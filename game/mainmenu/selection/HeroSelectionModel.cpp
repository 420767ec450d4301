/*
 * Keeps an index into the drafted missions and copies the mission behind it into the shared
 * focused-mission variable at every change, starting with the constructor.
 */
#include "game/mainmenu/selection/HeroSelectionModel.h"

#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

HeroSelectionModel::HeroSelectionModel(List<Shared<MissionData>> missions) : _missions(std::move(missions)) {
  ChangeSelectionIndex(0);
}

bool HeroSelectionModel::GetSelectedMissionIsCompleted() const {
  return SaveGameExtension::GetCompletedMission()->IsUnlocked(GetSelectedMission()->MissionID());
}

void HeroSelectionModel::ChangeSelectionIndex(int index) {
  // Adding the count first avoids a negative remainder: with 4 missions, -1 gives 3 % 4 = 3, and 4
  // gives 8 % 4 = 0.
  _index = (index + GetTotalChoices()) % GetTotalChoices();
  const Ref<MissionSingle> focused = MainMenuEventExtension::GetSelectedMission();
  focused->SetMissionData(GetSelectedMission());
  SetDirty();
}

}  // namespace gearlock

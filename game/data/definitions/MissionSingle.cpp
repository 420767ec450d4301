/*
 * Swaps the held mission and sends the run's outcome to the quests as messages.
 */
#include "game/data/definitions/MissionSingle.h"

#include "engine/quest/QuestMessage.h"

namespace gearlock {

DESCRIBE(MissionSingle) {
  FIELDS(Mission);
  OPERATIONS(SetAsTutorialMission, SetMissionSuccess, SetMissionFailed);
}

DESCRIBE(MissionList) { FIELDS(Missions); }

void MissionSingle::SetMissionData(Shared<gearlock::MissionData> mission) {
  // Stored before the notification, so a listener that reads Mission already sees the new one.
  Mission = mission;
  OnMissionChanged(mission);
}

void MissionSingle::SetAsTutorialMission() { SetMissionData(TutorialMissionSingle()->Mission); }

// Compares quest ids and not records, so a separately loaded copy of the tutorial counts too.
bool MissionSingle::IsOnTutorialMission() const {
  return Mission && TutorialMissionSingle() && Mission->MissionID() == TutorialMissionSingle()->Mission->MissionID();
}

void MissionSingle::SetMissionSuccess() { QuestMessage::Send({.sender = this, .message = "Journey:Win"}); }

void MissionSingle::SetMissionFailed() { QuestMessage::Send({.sender = this, .message = "Journey:Lose"}); }

}  // namespace gearlock

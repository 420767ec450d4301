/*
 * Carries what happens on a run into quests and the saved game. A destroyed tank becomes a "kill"
 * message with its ID. A successful finish runs CompleteMission and then UpdateGameFlags, which
 * both read the current mission and write nothing for a guest on a run. On waking, the journal
 * puts itself into QuestJournalVariable, where QuestPicker finds it when it has no journal of its
 * own.
 */
#include "game/mainmenu/missions/GameQuestJournal.h"

#include "engine/object/Describe.h"
#include "engine/quest/QuestMessage.h"
#include "game/core/util/Pairs.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameQuestJournal) { OPERATIONS(TankEnemyDestroyed, OnMissionFinished, CompleteMission, UpdateGameFlags); }

void GameQuestJournal::OnWake() {
  QuestJournal::OnWake();
  if (const Ref<QuestJournalVariable> variable = QuestJournalVariable::Get()) variable->SetValue(this);
}

Ref<Quest> GameQuestJournal::GetMainQuest() const { return QuestExtension::GetMainQuest(*this); }

void GameQuestJournal::TankEnemyDestroyed() {
  // The ID is that of the enemy tank current at the time of the call; a tank without an ID sends
  // no message.
  const std::string tankID = TankData::GetEnemyTank()->GetTankID();
  if (!tankID.empty()) QuestMessage::Send({.message = "kill", .parameter = tankID, .values = {Json(0)}});
}

void GameQuestJournal::OnMissionFinished(bool success) {
  if (!success) return;
  CompleteMission();
  UpdateGameFlags();
}

void GameQuestJournal::CompleteMission() {
  if (Role::IsGuestOnRun()) return;
  SaveGameExtension::GetCompletedMission()->Unlock(MissionData::Current().MissionID(), true);
}

void GameQuestJournal::UpdateGameFlags() {
  if (Role::IsGuestOnRun()) return;
  for (const StringBoolPair& flag : MissionData::Current().UpdatedFlagsOnCompleted())
    SaveGameExtension::GetGameFlags()->SetFlag(flag.x, flag.y);
}

}  // namespace gearlock

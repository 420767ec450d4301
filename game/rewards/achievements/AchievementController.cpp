/*
 * Turns what happens in the game into achievement progress, which is then saved, announced and
 * passed to the platform. Callers clear the shared query, load facts under their keys and offer
 * it; each achievement picks out the key it watches. Progress comes back through
 * AchievementProgressEvent, to which saving is hooked first and the platform once it is ready.
 * OnLateUpdate gathers a frame's progress into one update event.
 */
#include "game/rewards/achievements/AchievementController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/achievements/PlatformAchievement.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

using Query = AchievementQuery;

DESCRIBE(AchievementController) {
  FIELDS(_allAchievements, _tankColectionAchievements, _researchAchievements, _missionsAchivements, _battleAchievements,
         _endingAchievements, _updateEvent, _platinumAchievementData, _platformAchievementController);
  OPERATIONS(ClearQuerry, LoadPlayerCount, LoadLevelModifier, LoadNewResearch, LoadCompletedTutorial,
             LoadCompletedMission, LoadCompletedCredit, LoadNewTank, QuerryAchievement, OnMissionFinished);
  OPERATIONS(ForceResearch, ForceCompleteMission, ForceEndingMission, ForceCheckAllTank, ForceBattleAchievements);
}

void AchievementController::OnWake() { KeepAcrossLoadsIfRoot(GetObject()); }

void AchievementController::OnStart() {
  SaveGameExtension::GetCompletedTutorial()->OnUpdate += {this, &Self::OnTutorialCompleted};
  SaveGameExtension::GetCompletedMission()->OnUpdate += {this, &Self::OnMissionCompleted};
  StartRoutine(LoadProgress());
}

Routine AchievementController::LoadProgress() {
  co_await NextFrame();
  for (const Ref<AchievementData>& achievement : _allAchievements)
    if (const int* saved = SaveGameExtension::GetAchievementSave()->UnlockedData.Find(achievement->ID()))
      achievement->SetFromSavedData(*saved);
  // Hooked only after the saved numbers are in place, since SaveProgress writes the current number
  // over the stored one.
  AchievementProgressEvent += {this, &Self::SaveProgress};

  if (!_platformAchievementController) _platformAchievementController = Find<GenericAchievementController>();
  // Without a platform the routine ends here; progress is still saved and announced.
  if (!_platformAchievementController) co_return;
  co_await Until([this] { return _platformAchievementController->IsReady(); });
  // The platform first gets the whole state, which covers progress made while it was not ready.
  // From the hook below on, it hears of each step as it comes.
  for (const Ref<AchievementData>& achievement : _allAchievements) UpdateAchievementToPlatform(achievement->Progress());
  AwardIfAllDone();
  AchievementProgressEvent += {this, &Self::UpdateAchievementToPlatform};
}

// Queries.

void AchievementController::OnTutorialCompleted(const std::string& id) {
  // The query keeps its facts between offers. Without this, an older fact would be offered again
  // together with the new one.
  ClearQuerry();
  LoadCompletedTutorial(id);
  QuerryAchievement();
}

void AchievementController::OnMissionCompleted(const std::string& id) {
  ClearQuerry();
  LoadCompletedMission(id);
  QuerryAchievement();
}

void AchievementController::OnMissionFinished(bool isWon) {
  if (!isWon) return;
  ClearQuerry();
  LoadPlayerCount("MissionComplete");
  QuerryAchievement();
}

void AchievementController::LoadPlayerCount(const std::string& suffix) {
  // The suffix completes the key, so a head count can be offered for one occasion without reaching
  // achievements that watch another.
  _querry.facts.Set(Query::Q_PLAYER_COUNT + suffix, CrewSize());
}

void AchievementController::LoadLevelModifier() {
  _querry.facts.Set(Query::Q_LEVEL_MOD, StageDataVariable::Get()->CurrentStageModifier());
}

void AchievementController::LoadCompletedCredit() {
  const Ref<FactionData> faction = MissionData::Current().FactionAffiliation();
  // A mission without a faction counts as one of Faction_Red, so the fact is set in either case.
  _querry.facts.Set(Query::Q_CREDIT, faction ? faction->GetID() : std::string("Faction_Red"));
}

void AchievementController::QuerryAchievement() { Offer(_querry, _allAchievements, false); }

// Achievements do not know the controller; the callback passes their progress into the event. A
// forced offer reaches finished achievements too.
void AchievementController::Offer(const Query& query, const Achievements& group, bool isForced) {
  for (const Ref<AchievementData>& achievement : group)
    achievement->OnUpdateTriggered(
        query, [this](AchievementProgress progress) { AchievementProgressEvent(progress); }, isForced);
}

void AchievementController::Force(const Query& query, const Achievements& group) {
  // SaveProgress sets the flag during the offer. Putting the old value back keeps a forced pass
  // from raising the update event, while real progress from earlier in the frame still raises it.
  // Saving, announcing and the report to the platform happen as usual, because they hang on the
  // progress event.
  const bool wasUpdated = _updatedThisFrame;
  Offer(query, group, true);
  _updatedThisFrame = wasUpdated;
}

void AchievementController::ForceResearch() {
  // This fact needs the real count: AchievementGetResearchPercentage reads the number even when it
  // is forced.
  Force({{{Query::Q_RESEARCH, GetCurrentResearchCount()}}}, _researchAchievements);
}

void AchievementController::ForceCompleteMission() {
  // Only the presence of the keys matters here. A forced mission achievement asks the saved game,
  // and one for a crew size asks the crew, so neither reads the value.
  Force({{{Query::Q_MISSION, std::string()}, {Query::Q_PLAYERS_OF_MISSION, std::string()}}}, _missionsAchivements);
}

void AchievementController::ForceEndingMission() {
  Force({{{Query::Q_MISSION, std::string()}, {Query::Q_CREDIT, std::string()}}}, _endingAchievements);
}
void AchievementController::ForceCheckAllTank() {
  Force({{{Query::Q_TANK, std::string()}}}, _tankColectionAchievements);
}

void AchievementController::ForceBattleAchievements() {
  Force({{{Query::Q_LEVEL_MOD, StageDataVariable::Get()->CurrentStageModifier()}}}, _battleAchievements);
}

// Progress.

void AchievementController::SaveProgress(const AchievementProgress& progress) {
  SaveGameStringIntegersVariable& saved = *SaveGameExtension::GetAchievementSave();
  // Must be read before Set replaces the number, to catch the moment of completion. With a target
  // of 5 and 4 saved, a report of 5 is announced; a further report of 5 finds 5 saved and stays
  // quiet.
  const bool wasDone = saved.GetUnlockValue(progress.ID) >= progress.Target;
  saved.Set(progress.ID, progress.Current, true);
  _updatedThisFrame = true;
  if (wasDone || progress.Current < progress.Target) return;
  Announce(progress.ID);
  // An achievement has already updated itself when it reports, so the last one to finish makes
  // this true at once. The platform's own award follows in OnLateUpdate.
  if (AreAllDone()) Announce(_platinumAchievementData.x);
}

void AchievementController::Announce(const std::string& id) {
  const std::string name = GameTextManager::GetText("achievement-" + id);
  QueuePopUpExtension::GetPopUpTextEvent()->Raise(FormatPattern(GameTextManager::GetText("achievement"), name));
}

void AchievementController::UpdateAchievementToPlatform(const AchievementProgress& progress) {
  // The cast keeps the fraction: 3 of 4 gives 0.75, where whole numbers would give 0. A target of
  // zero or less counts as reached and avoids the division.
  const float share = progress.Target > 0 ? Clamp01(static_cast<float>(progress.Current) / progress.Target) : 1;
  _platformAchievementController->SetAchievementProgress(progress.StringID, progress.IntID, share);
}

void AchievementController::OnLateUpdate() {
  // Reads and clears the flag in one go, so several steps in a frame lead to one check of the
  // whole list and one event.
  if (!std::exchange(_updatedThisFrame, false)) return;
  AwardIfAllDone();
  RaiseIfSet(_updateEvent);
}

bool AchievementController::AreAllDone() const {
  // No unfinished achievement means all are done, so an empty list counts as done too.
  return !_allAchievements.Any([](const Ref<AchievementData>& achievement) { return !achievement->Done(); });
}

void AchievementController::AwardIfAllDone() {
  if (_platformAchievementController && AreAllDone())
    _platformAchievementController->SetAchievementProgress(_platinumAchievementData.x, _platinumAchievementData.y, 1);
}

}  // namespace gearlock

#pragma once
#include "game/core/util/Pairs.h"
#include "game/rewards/achievements/AchievementData.h"

namespace gearlock {

class GameEvent;
class PlatformAchievement;

/// Offers what happens in the game to the achievements, saves their progress and tells the platform of it.
/// It must start after the saved game has been read.
class AchievementController : public Component {
  ENGINE_CLASS(AchievementController, Component)

 public:
  // Content clears the query, loads facts into it and offers it.
  void ClearQuerry() { _querry.facts.Clear(); }
  void LoadPlayerCount(const std::string& suffix);
  void LoadLevelModifier();
  void LoadNewResearch() { _querry.facts.Set(AchievementQuery::Q_RESEARCH, GetCurrentResearchCount()); }
  void LoadCompletedTutorial(const std::string& id) { _querry.facts.Set(AchievementQuery::Q_COMPLETE_TUTORIAL, id); }
  void LoadCompletedMission(const std::string& id) { _querry.facts.Set(AchievementQuery::Q_MISSION, id); }
  void LoadCompletedCredit();
  void LoadNewTank(const std::string& id) { _querry.facts.Set(AchievementQuery::Q_TANK, id); }
  void QuerryAchievement();
  /// Counts the crew. The saved list tells of a mission's first win only, and another crew may win it again.
  void OnMissionFinished(bool isWon);

  // These bring a group up to date with the saved game, without the update event.
  void ForceResearch();
  void ForceCompleteMission();
  void ForceEndingMission();
  void ForceCheckAllTank();
  void ForceBattleAchievements();

  Chain<void(AchievementProgress)> AchievementProgressEvent;

 private:
  using Achievements = List<Ref<AchievementData>>;

  void OnWake() override;
  void OnStart() override;
  void OnLateUpdate() override;
  Routine LoadProgress();
  void OnTutorialCompleted(const std::string& id);
  void OnMissionCompleted(const std::string& id);
  void Offer(const AchievementQuery& query, const Achievements& group, bool isForced);
  void Force(const AchievementQuery& query, const Achievements& group);
  void SaveProgress(const AchievementProgress& progress);
  /// No platform does it for us.
  static void Announce(const std::string& id);
  void UpdateAchievementToPlatform(const AchievementProgress& progress);
  bool AreAllDone() const;
  void AwardIfAllDone();

  Achievements _allAchievements;
  Achievements _tankColectionAchievements, _researchAchievements, _missionsAchivements, _battleAchievements,
      _endingAchievements;
  Ref<GameEvent> _updateEvent;                              // after a frame with progress
  StringIntPair _platinumAchievementData;                   // the platform's ids of the award for having all
  Ref<PlatformAchievement> _platformAchievementController;  // else the generic one beside it

  AchievementQuery _querry;
  bool _updatedThisFrame = false;
};

}  // namespace gearlock

#pragma once
#include <variant>

#include "game/core/Core.h"

namespace gearlock {

/// Facts about the game, by key, that are offered to the achievements.
struct AchievementQuery {
  using Value = std::variant<int, std::string, List<std::string>>;

  static constexpr const char* Q_PLAYER_COUNT = "PlayerCount";
  static constexpr const char* Q_PLAYERS_OF_MISSION = "PlayerCountMissionComplete";
  static constexpr const char* Q_LEVEL_MOD = "LevelModifiers";
  static constexpr const char* Q_RESEARCH = "ResearchCount";
  static constexpr const char* Q_COMPLETE_TUTORIAL = "CompleteTutorial";
  static constexpr const char* Q_MISSION = "CompleteMission";
  static constexpr const char* Q_CREDIT = "CompletedCredit";
  static constexpr const char* Q_TANK = "NewTank";

  Map<std::string, Value> facts;
};

struct AchievementProgress {
  std::string ID, StringID;
  int IntID = 0;
  int Current = 0, Target = 1;
};

/// One achievement; its kind decides how it progresses. It keeps its count while the game runs.
class AchievementData : public DataAsset {
  ENGINE_CLASS(AchievementData, DataAsset)

 public:
  const std::string& ID() const { return Name(); }
  virtual int Current() const { return _current; }
  virtual int Target() const { return 1; }
  bool Done() const { return Current() >= Target(); }
  AchievementProgress Progress() const { return {ID(), _stringId, _intId, Current(), Target()}; }

  /// `saved` is what Current() was at the last progress.
  virtual void SetFromSavedData(int saved) { _current = saved; }
  /// A forced offer looks at the saved game in place of the query's value, and reaches finished achievements too.
  void OnUpdateTriggered(const AchievementQuery& query, const Callback<void(AchievementProgress)>& onProgress,
                         bool isForced);

 protected:
  /// The key that this kind answers to.
  virtual std::string checkedParam() const { return {}; }
  /// Whether it has progressed.
  virtual bool UpdateAchievement(const AchievementQuery::Value& value, bool isForced) { return false; }
  bool FinishIf(bool isReached);

  int _current = 0;

 private:
  void CheckContent(ContentFaults& faults) const override;

  // Its ids on platforms that use texts, and on those that use numbers.
  std::string _stringId;
  int _intId = 0;
};

/// How many of the research station's offers have been bought.
int GetCurrentResearchCount();

}  // namespace gearlock

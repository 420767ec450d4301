/*
 * Decides for each kind of achievement whether a fact from the game moves it on. OnUpdateTriggered
 * is the common gate: it finds the fact that the kind watches, lets UpdateAchievement judge it and
 * reports progress when that returns true. Kinds with a single goal jump to their target through
 * FinishIf, others keep a count in _current. A forced update is for catching up, and kinds with a
 * single goal then ask the saved game instead of the fact. A fact must be loaded with the type
 * that its readers expect.
 */
#include "game/rewards/achievements/AchievementData.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

using Value = AchievementQuery::Value;

DESCRIBE(AchievementData) { FIELDS(_stringId, _intId); }

// The controller builds its announcement from a text with the same prefix.
void AchievementData::CheckContent(ContentFaults& faults) const { faults.ExpectText("achievement-" + Name()); }

void AchievementData::OnUpdateTriggered(const AchievementQuery& query,
                                        const Callback<void(AchievementProgress)>& onProgress, bool isForced) {
  const Value* value = query.facts.Find(checkedParam());
  // The order matters, because UpdateAchievement changes the count: it may run only when the fact
  // is there and the achievement is unfinished or forced.
  if (value && (isForced || !Done()) && UpdateAchievement(*value, isForced)) onProgress(Progress());
}

// Returns its argument, so that callers can hand the verdict on as their own result. A false
// leaves _current alone, which means that a forced check cannot take a finished achievement back.
bool AchievementData::FinishIf(bool isReached) {
  if (isReached) _current = Target();
  return isReached;
}

// Goes through the shop's offers and not the unlocked lists, so something unlocked that the shop
// does not offer is left out. Each IsUnlocked adds 0 or 1; offers of other types add nothing.
int GetCurrentResearchCount() {
  int count = 0;
  for (const Shared<ShopItem>& offer : SaveGameShopVariable::Get()->Values) {
    const TreasureReward& item = offer->Item;
    if (item.Type() == ETrasureType::Relic) count += SaveGameExtension::GetUnlockedRelics()->IsUnlocked(item.Name());
    if (item.Type() == ETrasureType::Projectile)
      count += SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked(item.Name());
  }
  return count;
}

/// Battles won on stages with a certain modifier.
class AchievementBeatLevelType : public AchievementData {
  ENGINE_CLASS(AchievementBeatLevelType, AchievementData)

  int Target() const override { return _target; }
  std::string checkedParam() const override { return AchievementQuery::Q_LEVEL_MOD; }
  bool UpdateAchievement(const Value& value, bool) override {
    // The fact holds all modifiers of the stage, and one match is enough. std::get throws if
    // something other than a list was loaded under this key.
    if (!std::get<List<std::string>>(value).Contains(_levelType)) return false;
    _current = Clamp(_current + 1, 0, Target());
    return true;
  }

  int _target = 1;
  std::string _levelType;
};
DESCRIBE(AchievementBeatLevelType) { FIELDS(_target, _levelType); }

// Done by one named mission. A live update compares the id just completed, a forced one looks the
// mission up in the saved list.
class AchievementCompleteMission : public AchievementData {
  ENGINE_CLASS(AchievementCompleteMission, AchievementData)

  std::string checkedParam() const override { return AchievementQuery::Q_MISSION; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    // Wrapping the id in a Value compares type and content together, so a fact of another type is
    // simply unequal, where std::get would throw.
    return FinishIf(isForced ? SaveGameExtension::GetCompletedMission()->IsUnlocked(_targetFinishedMission)
                             : value == Value(_targetFinishedMission));
  }

  std::string _targetFinishedMission;
};
DESCRIBE(AchievementCompleteMission) { FIELDS(_targetFinishedMission); }

/// Missions completed by a crew of a certain size.
class AchievementCompleteMissionWithPlayers : public AchievementData {
  ENGINE_CLASS(AchievementCompleteMissionWithPlayers, AchievementData)

  int Target() const override { return _targetMission; }
  std::string checkedParam() const override { return AchievementQuery::Q_PLAYERS_OF_MISSION; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    // A forced query carries text under this key, so the number must not be read from it; the
    // present crew is asked instead.
    const int players = isForced ? CrewSize() : std::get<int>(value);
    // Both ends belong to the range: {2, 4} takes crews of 2, 3 and 4.
    if (players < _targetPlayer.x || players > _targetPlayer.y) return false;
    // Forcing reports the stored count again without adding to it, since no mission has been won
    // at that moment.
    if (!isForced) ++_current;
    return true;
  }

  Vector2Int _targetPlayer{1, 1};  // least and most
  int _targetMission = 1;
};
DESCRIBE(AchievementCompleteMissionWithPlayers) { FIELDS(_targetPlayer, _targetMission); }

// Done by one named tutorial, with the same split between live fact and saved list as
// AchievementCompleteMission.
class AchievementCompleteTutorial : public AchievementData {
  ENGINE_CLASS(AchievementCompleteTutorial, AchievementData)

  std::string checkedParam() const override { return AchievementQuery::Q_COMPLETE_TUTORIAL; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    return FinishIf(isForced ? SaveGameExtension::GetCompletedTutorial()->IsUnlocked(_targetFinishedTutorial)
                             : value == Value(_targetFinishedTutorial));
  }

  std::string _targetFinishedTutorial;
};
DESCRIBE(AchievementCompleteTutorial) { FIELDS(_targetFinishedTutorial); }

/// The credits after a faction's ending.
class AchievementCompleteCredit : public AchievementData {
  ENGINE_CLASS(AchievementCompleteCredit, AchievementData)

  std::string checkedParam() const override { return AchievementQuery::Q_CREDIT; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    // The two ways look at different fields, so _endingFlag and _targetFinishedCredit must stand
    // for the same ending, or a forced check and a live one would disagree.
    return FinishIf(isForced ? SaveGameExtension::GetGameFlags()->GetFlag(_endingFlag)
                             : value == Value(_targetFinishedCredit));
  }

  std::string _targetFinishedCredit;
  std::string _endingFlag;  // left in the saved game by the finale
};
DESCRIBE(AchievementCompleteCredit) { FIELDS(_targetFinishedCredit, _endingFlag); }

// Done by one named tank. A forced check asks the discovery data whether the tank has been
// obtained.
class AchievementGetNewTank : public AchievementData {
  ENGINE_CLASS(AchievementGetNewTank, AchievementData)

  std::string checkedParam() const override { return AchievementQuery::Q_TANK; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    return FinishIf(isForced
                        ? SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(_targetTankID)->IsTankObtained()
                        : value == Value(_targetTankID));
  }

  std::string _targetTankID;
};
DESCRIBE(AchievementGetNewTank) {
  FIELDS(_targetTankID);
  description.Names("tank", "_targetTankID", _targetTankID);
}

// These two save their percentage, from which the count can't be told: they count anew when they are loaded.

class AchievementGetTankPercentage : public AchievementData {
  ENGINE_CLASS(AchievementGetTankPercentage, AchievementData)

  static int OwnedTanks() { return SaveGameTankDiscoveryVariable::Get()->GetTankList(true).Count(); }

  // _current is a number of tanks here, while Current and Target are percentages, so FinishIf must
  // not be used in this class. The division rounds down: 7 of 12 tanks give 58, and 100 is reached
  // only with the full count. With no unlockable tanks the result is 0.
  int Current() const override {
    const int total = TankVariableDatabase::instance()->UnlockableTankCount();
    return total > 0 ? _current * 100 / total : 0;
  }
  int Target() const override { return _targetPercentage; }
  void SetFromSavedData(int) override { _current = OwnedTanks(); }
  std::string checkedParam() const override { return AchievementQuery::Q_TANK; }
  bool UpdateAchievement(const Value&, bool isForced) override {
    // The exchange stores the new count and hands back the old one, so this is true when the
    // number of owned tanks has changed. The fact is only a signal; its value is not read.
    return std::exchange(_current, OwnedTanks()) != OwnedTanks() || isForced;
  }

  int _targetPercentage = 0;
};
DESCRIBE(AchievementGetTankPercentage) { FIELDS(_targetPercentage); }

class AchievementGetResearchPercentage : public AchievementData {
  ENGINE_CLASS(AchievementGetResearchPercentage, AchievementData)

  int Current() const override {
    // The whole is what can be bought, relics and projectiles together: with 40 and 20 of them, 15
    // researched give 15 * 100 / 60 = 25.
    const int total = RelicDatabase::instance()->BuyableRelics().Count() +
                      VariableGetter::GetProjectileDatabase()->BuyableProjectiles().Count();
    return total > 0 ? _current * 100 / total : 0;
  }
  int Target() const override { return _targetPercentage; }
  void SetFromSavedData(int) override { _current = GetCurrentResearchCount(); }
  std::string checkedParam() const override { return AchievementQuery::Q_RESEARCH; }
  bool UpdateAchievement(const Value& value, bool isForced) override {
    // Live, only a higher count is progress, so a repeated offer of the same number reports
    // nothing. A forced one takes the number as it is, even if it is equal or lower.
    if (std::get<int>(value) <= _current && !isForced) return false;
    _current = std::get<int>(value);
    return true;
  }

  int _targetPercentage = 0;
};
DESCRIBE(AchievementGetResearchPercentage) { FIELDS(_targetPercentage); }

}  // namespace gearlock

/*
 * Chooses which missions are on offer and starts the quest of the one taken. NewDraft works out
 * how many are wanted, then GetRandomMission passes each mission asset through Draft::Consider and
 * lets Draft::Draw choose among those that remain. A Draft serves a single draw, because drawing
 * uses up its candidates, factions, lengths and wishes. TakeQuest is separate from this: it fails
 * the main quest under way and hands a fresh copy of the taken quest to the journal.
 */
#include "game/mainmenu/missions/QuestPicker.h"

#include <algorithm>
#include <optional>

#include "engine/object/Describe.h"
#include "engine/quest/QuestJournal.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/missions/QuestExtension.h"

namespace gearlock {

namespace {

using Missions = QuestPicker::Missions;

bool IsCompleted(const std::string& missionID) {
  return SaveGameExtension::GetCompletedMission()->IsUnlocked(missionID);
}

/// At its limit, or waiting for the key mission of its milestone.
bool IsStalled(const FactionData& faction) {
  const Ref<SaveGameFactionPowerVariable> powers = SaveGameFactionPowerVariable::Get();
  const int power = powers->GetFactionPower(faction.GetID());
  const int milestone = FloorToInt(powers->GetMilestoneFromFactionPower(power));
  const List<std::string>& keys = faction.FactionMilestoneKeyMission;
  // A faction at 100 is stalled in any case. Below that, milestone 1 looks at keys[1]: a mission
  // named there must be completed first, while an empty entry, or a milestone beyond the list,
  // holds nothing back.
  return power >= 100 || (milestone < keys.Count() && !keys[milestone].empty() && !IsCompleted(keys[milestone]));
}

/// Whether a reward could change nothing.
bool IsPointless(const FactionReward& reward) {
  // A gain is pointless when the faction is stalled, a loss when its power is already at 0 or
  // below. A reward of 0 never counts as pointless.
  if (reward.powerGained > 0) return IsStalled(*reward.faction);
  return reward.powerGained < 0 && SaveGameFactionPowerVariable::Get()->GetFactionPower(reward.faction->GetID()) <= 0;
}

bool Rewards(const Ref<MissionSingle>& mission, const Ref<FactionData>& faction) {
  return mission->Mission->factionRewards.Any(
      [&](const FactionReward& reward) { return reward.faction == faction && reward.powerGained > 0; });
}

/// One draw of missions, as varied in factions and lengths as the candidates allow.
class Draft {
 public:
  void Consider(const Ref<MissionSingle>& asset) {
    const MissionData& mission = *asset->Mission;
    for (const Shared<MissionBiome>& section : mission.Biomes) section->ClearCache();
    if (!mission.IsRepeatable && IsCompleted(mission.MissionID())) return;
    if (!mission.IsValid() || !QuestPicker::CheckMissionOfferable(mission)) return;

    // Factions are collected before the next filter, so one may be listed although no candidate
    // rewards it. DrawOneForEachFaction then simply skips it.
    for (const FactionReward& reward : mission.factionRewards)
      if (reward.powerGained > 0 && !_factions.Contains(reward.faction)) _factions.Add(reward.faction);
    // One pointless reward is enough to drop an ordinary mission; a priority of 1 or more keeps it
    // in.
    if (mission.Priority < 1 && mission.factionRewards.Any(IsPointless)) return;
    if (!_lengths.Contains(mission.MissionLength())) _lengths.Add(mission.MissionLength());
    _candidates.Add(asset);
  }

  Missions Draw(int count) {
    // Every faction is paired with every length: 2 factions and 3 lengths make 6 wishes.
    for (const Ref<FactionData>& faction : _factions)
      for (const int length : _lengths) _wishes.Add({faction, length});

    // Urgent missions leave the candidates, so they can't be drawn twice, and don't count towards
    // the number asked for. With a count of 3, one urgent mission and enough candidates, the
    // result has at least 4.
    Missions urgent = QuestPicker::GetMissionWithMinimumPriority(1, _candidates);
    urgent.Sort([](const auto& a, const auto& b) { return a->Mission->Priority > b->Mission->Priority; });
    for (const Ref<MissionSingle>& mission : urgent) _candidates.Remove(mission);

    DrawOneForEachFaction(urgent);
    while (_drawn.Count() < count && !_candidates.IsEmpty()) DrawByWish();
    _drawn.AddRange(urgent);
    return _drawn;
  }

 private:
  struct Wish {
    Ref<FactionData> faction;
    std::optional<int> length;
  };

  void DrawOneForEachFaction(const Missions& urgent) {
    for (const Ref<FactionData>& faction : _factions) {
      const auto helps = [&](const Ref<MissionSingle>& mission) { return Rewards(mission, faction); };
      // A mission that rewards two factions serves both, and an urgent one counts here too. This
      // pass ignores the count: five factions that each need their own mission give five, and the
      // loop after it then draws nothing.
      if (urgent.Any(helps) || _drawn.Any(helps)) continue;
      Missions helpful = _candidates;
      helpful.RemoveWhere(std::not_fn(helps));
      if (!helpful.IsEmpty()) Take(RandomItem(helpful));
    }
  }

  /// A wish that nothing fits is dropped; when the last one is, the best fit so far is taken.
  void DrawByWish() {
    Missions fitting = _candidates;
    // Chosen before any narrowing, so there is a mission to take even if nothing fits the wish.
    // Each narrowing that leaves something replaces it with a closer fit.
    Ref<MissionSingle> best = QuestPicker::GetCurrentBestCandidateFromList(fitting);
    const Wish wish = NextWish();
    const auto narrow = [&](auto isUnfit) {
      fitting.RemoveWhere([&](const Ref<MissionSingle>& mission) { return isUnfit(*mission->Mission); });
      if (!fitting.IsEmpty()) best = QuestPicker::GetCurrentBestCandidateFromList(fitting);
      return !fitting.IsEmpty();
    };
    if (wish.faction &&
        narrow([&](const MissionData& mission) { return mission.FactionAffiliation() != wish.faction; }))
      _factions.Remove(wish.faction);
    if (wish.length && narrow([&](const MissionData& mission) { return mission.MissionLength() != wish.length; }))
      _lengths.Remove(*wish.length);

    // The wish has already left the list, so each call uses up a wish or takes a candidate, and
    // the loop in Draw comes to an end.
    if (fitting.IsEmpty() && !_wishes.IsEmpty()) return;
    Take(best);
    // Wishes sharing the faction or the length go as well, which keeps the next draws different.
    // From A1, A2, B1 and B2, a draw for A1 leaves only B2.
    _wishes.RemoveWhere(
        [&](const Wish& other) { return other.faction == wish.faction || other.length == wish.length; });
  }

  Wish NextWish() {
    Wish wish;
    // With no pairs left, faction and length are picked separately from what remains of each list.
    // Either may be missing, and a missing one doesn't narrow the choice.
    if (_wishes.IsEmpty()) {
      if (!_factions.IsEmpty()) wish.faction = RandomItem(_factions);
      if (!_lengths.IsEmpty()) wish.length = RandomItem(_lengths);
      return wish;
    }
    const int index = Random::Current().Range(0, _wishes.Count());
    wish = _wishes[index];
    _wishes.RemoveAt(index);
    return wish;
  }

  void Take(Ref<MissionSingle> mission) {
    _drawn.Add(mission);
    _candidates.Remove(mission);
  }

  Missions _candidates, _drawn;
  // Consider fills this list and the lengths. DrawByWish then removes what it could match, so that
  // draws without wishes lean towards the rest.
  List<Ref<FactionData>> _factions;  // those that some mission rewards
  List<int> _lengths;
  List<Wish> _wishes;
};

}  // namespace

DESCRIBE(QuestPicker) {
  FIELDS(_draftedMissions, _bonusMissionCountRules, _playerJournal);
  REQUIRED(_draftedMissions);
  OPERATIONS(NewDraft, TakeQuest, OnQuestTaken);
}

void QuestPicker::OnStart() {
  // Without a journal of its own, the picker leaves the variable as it is and reads it in
  // TakeQuest.
  if (_playerJournal) QuestJournalVariable::Get()->SetValue(_playerJournal);
}

void QuestPicker::NewDraft() {
  int count = _Default_Mission_Count;
  // Two matching rules raise the usual 3 missions to 5.
  for (const Ref<ScriptableRules>& rule : _bonusMissionCountRules)
    if (GameplayEvent::IsMatch(rule->Requirements())) ++count;

  const Missions draft = GetRandomMission(count);
  if (draft.IsEmpty()) return Logger::Log("[Mission] Drafted Missions created: 0, prevent created new draf");
  _draftedMissions->Missions.Clear();
  for (const Ref<MissionSingle>& mission : draft) _draftedMissions->Missions.Add(mission->Mission);
}

Missions QuestPicker::GetRandomMission(int targetMissionCount) {
  Draft draft;
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>("Missions")) draft.Consider(mission);
  return draft.Draw(targetMissionCount);
}

bool QuestPicker::CheckMissionOfferable(const MissionData& mission) {
  // The count is one more than the unlocked engines: with 1 unlocked, length 2 is offerable and
  // length 3 isn't. This holds even for missions that ignore the biome requirement.
  if (SaveGameExtension::GetUnlockedEngines()->UnlockedData.Count() + 1 < mission.MissionLength()) return false;
  if (mission.IgnoreBiomeRequirement) return true;
  const auto isLocked = [](const std::string& biome) {
    return !SaveGameExtension::GetUnlockedBiomes()->IsUnlocked(biome);
  };
  return mission.MissionLength() > 0 && !mission.BiomeTypes().Any(isLocked);
}

Missions QuestPicker::GetMissionWithMinimumPriority(int priority, Missions missions) {
  missions.RemoveWhere([&](const Ref<MissionSingle>& mission) { return mission->Mission->Priority < priority; });
  return missions;
}

Ref<MissionSingle> QuestPicker::GetCurrentBestCandidateFromList(const Missions& missions) {
  // The list must not be empty. The highest priority is relative to it: among 0, 0 and -1, one of
  // the two zeros is drawn.
  int highest = missions.First()->Mission->Priority;
  for (const Ref<MissionSingle>& mission : missions) highest = std::max(highest, mission->Mission->Priority);
  return RandomItem(GetMissionWithMinimumPriority(highest, missions));
}

void QuestPicker::TakeQuest(Ref<Quest> takenQuest) {
  const Ref<QuestJournal> journal = _playerJournal ? _playerJournal : QuestJournalVariable::Get()->Value();
  if (!journal || !takenQuest) return;
  // This must come before the new quest goes in, since GetMainQuest returns the first active main
  // quest and could otherwise find the new one.
  if (const Ref<Quest> main = QuestExtension::GetMainQuest(*journal)) main->SetState(QuestState::Failed, false);
  // State and count are set on the clone, not on the quest handed in.
  const Ref<Quest> instance = takenQuest->Clone();
  instance->SetState(QuestState::Active);
  instance->timesAccepted = 1;
  QuestExtension::TakeQuest(instance, *journal);
}

}  // namespace gearlock

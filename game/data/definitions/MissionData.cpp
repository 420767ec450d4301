/*
 * Answers what the rest of the game asks of a mission, mostly by combining its quest with its list
 * of sections. The quest supplies the title, description, giver, faction and dialogues, and may be
 * absent, while the sections supply biomes, boss intros, play time and difficulty. The content
 * check compares quest ids with the quest database, and the preloading passes through the sections
 * and the mission item.
 */
#include "game/data/definitions/MissionData.h"

#include "game/core/rules/GameplayEvent.h"
#include "game/data/definitions/DifficultyDistributionSettingVariable.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/mainmenu/missions/QuestActions.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"
#include "game/worldmap/model/WorldMapEndMissionAction.h"

namespace gearlock {

DESCRIBE(MissionData) {
  FIELDS(_quest, _stampID, IsRepeatable, _increaseDifficultyValue, Priority, ListRequirements, _startMoney,
         _moneyReward, factionRewards, Treasure, _forceUnlockReward, _unlockBuyable, _updatedFlagsOnCompleted,
         IgnoreBiomeRequirement, Biomes, _hasMissionItem, _missionItem, _forcedTank, OverridingStartingProjectile,
         _addModifier, _overrideDifficultyDistributionSetting, ExtraInfo);
  description.Names("tank", "_forcedTank", _forcedTank);
}

void MissionData::CheckContent(ContentFaults& faults) const {
  // Both lists hold the same kind of reward, so one loop checks them.
  for (const auto& rewards : {_forceUnlockReward, _unlockBuyable})
    for (const TreasureReward& reward : rewards) reward.CheckContent(faults);

  // Quests are compared by id, and empty entries in the database are skipped.
  const auto expectQuest = [&](const std::string& id) {
    const auto isIt = [&](const Ref<engine::Quest>& quest) { return quest && quest->id == id; };
    if (!GameQuestGiver::AllQuests()->quests.Any(isIt))
      faults.Add(fmt::format("\"Gearlock Quest Database\" has no quest \"{}\"", id));
  };
  if (_quest) {
    expectQuest(_quest->id);
    faults.ExpectText(_quest->title);
    faults.ExpectText(_quest->description);
    if (!Hero()) faults.Add(fmt::format("its giver \"{}\" does not exist", _quest->giverId));
  }
  // Only requirements that ask for a completed mission are checked: for them AdditionalGetterInfo
  // holds a quest id.
  for (const ListRequirement& group : ListRequirements)
    for (const GameplayEventRequirements& needed : group.requirements)
      if (needed.ValueGetter && needed.ValueGetter->Name() == "Getter_MissionCompleted")
        expectQuest(needed.AdditionalGetterInfo);
}

namespace {

// What we assume of a section that has no shape of its own.
constexpr float kUsualMinutes = 10;
constexpr int kUsualEncounters = 3;

// Passes the input as its own fallback, so a quest may hold either a text id or plain wording.
std::string Translated(const std::string& idOrText) { return GameTextManager::GetTextOr(idOrText, idOrText); }

}  // namespace

// Needs a current mission to be set already, since the reference is taken without a null check.
const MissionData& MissionData::Current() { return *VariableGetter::GetCurrentMission()->Mission; }

std::string MissionData::MissionTitle() const { return _quest ? Translated(_quest->title) : ""; }

std::string MissionData::MissionDescription() const { return _quest ? Translated(_quest->description) : ""; }

Ref<NPCData> MissionData::Hero() const { return _quest ? NPCData::Get(_quest->giverId) : nullptr; }

Ref<FactionData> MissionData::FactionAffiliation() const {
  // The quest's group serves as the faction's id.
  return _quest ? FactionExtension::GetFaction(_quest->group) : nullptr;
}

std::string MissionData::StampID() const {
  if (!_stampID.empty()) return _stampID;
  // An authored stamp has gone first. Otherwise only a mission that cannot be repeated and whose
  // giver exists gets one, named after the giver; the rest have an empty id.
  return !IsRepeatable && Hero() ? "ui-mission_stamp-" + Hero()->ID() : "";
}

bool MissionData::IsValid() const { return GameplayEvent::IsMatch(ListRequirements); }

Shared<CutsceneDialogueAction> MissionData::GetStartingDialogue() const {
  return QuestExtension::GetCutsceneDialog(_quest, QuestState::WaitingToStart);
}

Shared<CutsceneDialogueAction> MissionData::GetFailedDialogue() const {
  return QuestExtension::GetCutsceneDialog(_quest, QuestState::Failed);
}

List<std::string> MissionData::BiomeTypes() const {
  List<std::string> types;
  // May draw and cache a random biome in the section, even though this method is const, because
  // the sections are held by pointer.
  for (const Shared<MissionBiome>& section : Biomes) types.Add(section->BiomeType());
  return types;
}

Shared<MissionBiome> MissionData::GetMissionSectionData(int sectionIndex) const {
  // An index outside the list gives none, so callers can ask for a section past the last one.
  return sectionIndex >= 0 && sectionIndex < Biomes.Count() ? Biomes[sectionIndex] : nullptr;
}

bool MissionData::IsHasMissionIntro(int section) const {
  const Shared<MissionBiome> data = GetMissionSectionData(section);
  return data && data->HasBossIntro();
}

std::optional<MissionBossIntro> MissionData::GetIntroData(int section) const {
  // Also guards the indexing below: it is false for an index out of range.
  if (!IsHasMissionIntro(section)) return std::nullopt;
  return Biomes[section]->BossIntroData();
}

float MissionData::ExpectedMinutePlayTime() const {
  float minutes = 0;
  for (const Shared<MissionBiome>& section : Biomes) {
    const Ref<WorldMapPCGSetting> shape = section->CustomSetting().PCGShapeSetting;
    // A section with a shape of 15 minutes and one without a shape add up to 25.
    minutes += shape ? shape->ExpectedMinutePlayTime() : kUsualMinutes;
  }
  return minutes;
}

int MissionData::Difficulty() const {
  // The weight grows by half with each section, so the same number of encounters counts for more
  // later in the mission.
  float sum = 0, weight = 1;
  for (const Shared<MissionBiome>& section : Biomes) {
    const Ref<WorldMapPCGSetting> shape = section->CustomSetting().PCGShapeSetting;
    const int encounters = shape ? shape->minimumEnemyEncountered : kUsualEncounters;
    // The boss addition is not weighted by the section's position, so it counts the same in the
    // first section as in the last.
    sum += weight * static_cast<float>(encounters) + 0.5f * static_cast<float>(section->BonusBossAIDifficulty());
    weight += 0.5f;
  }
  // Two sections without a shape or boss addition give 1 * 3 + 1.5 * 3 = 7.5, which is halved to
  // 3.75 and rounded to 4. A mission without sections gives 0.
  return RoundToInt(sum * 0.5f);
}

float MissionData::IncreaseDifficultyValue() const {
  // Scales the authored whole number by the default scale setting, not by one that the current run
  // may have put in its place. An authored 2 at 0.5 per star gives 1.
  return static_cast<float>(_increaseDifficultyValue) *
         DifficultyScaleSettingVariable::GetDefaultDifficultyScaleSetting()->DifficultyAdditionPerStar();
}

// Replaces both unlock lists with those of the authored mission that has the same quest.
void MissionData::TakeAuthoredUnlocks() {
  // Cleared before the search, so a mission without a quest or without an authored counterpart
  // ends up with no unlocks.
  _forceUnlockReward.Clear();
  _unlockBuyable.Clear();
  for (const Ref<MissionSingle>& authored : AssetStore::LoadFolder<MissionSingle>("Missions")) {
    // The loop does not stop at a match, so if several authored missions share the quest, the last
    // one loaded decides.
    if (!_quest || authored->Mission->_quest != _quest) continue;
    _forceUnlockReward = authored->Mission->_forceUnlockReward;
    _unlockBuyable = authored->Mission->_unlockBuyable;
  }
}

// Covers the enemy and boss encounters of each section and the mission item; the opening and
// ending cutscenes of the sections are not part of it.
void MissionData::PreloadMissionWorldmapAssets() const {
  for (const Shared<MissionBiome>& section : Biomes) {
    section->EnemyEventAction().PreloadMissionActionAssets();
    section->BossEventAction().PreloadMissionActionAssets();
  }
  _missionItem.PreloadMissionItemAssets();
}

}  // namespace gearlock

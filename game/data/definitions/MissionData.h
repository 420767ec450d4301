#pragma once
#include "engine/quest/Quest.h"
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/core/util/Pairs.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

class CutsceneDialogueAction;
class DifficultyDistributionSettingVariable;
class FactionData;
class ItemResourceData;
class ModifierData;
class NPCData;
class UnlockableRewardDatabase;

struct FactionReward {
  Ref<FactionData> faction;
  int powerGained = 0;  // may be negative
  ENGINE_STRUCT(FactionReward, faction, powerGained)
};

/// One run over the world map: its sections, what it asks for and what it pays. Sections count from 0 here.
class MissionData : public Record {
  ENGINE_CLASS(MissionData, Record)

 public:
  void CheckContent(ContentFaults& faults) const override;
  /// Of this run, or the one chosen for the next.
  static const MissionData& Current();

  Ref<engine::Quest> Quest() const { return _quest; }
  /// "NO_ID" without a quest.
  std::string MissionID() const { return _quest ? _quest->id : "NO_ID"; }
  // In the player's language, where the quest gives text ids.
  std::string MissionTitle() const;
  std::string MissionDescription() const;
  /// Who gives it.
  Ref<NPCData> Hero() const;
  Ref<FactionData> FactionAffiliation() const;
  std::string StampID() const;
  /// Whether it may be offered now.
  bool IsValid() const;

  Shared<CutsceneDialogueAction> GetStartingDialogue() const;
  Shared<CutsceneDialogueAction> GetFailedDialogue() const;
  /// No mission has one.
  Shared<CutsceneDialogueAction> GetSuccessDialogue() const { return nullptr; }

  int MissionLength() const { return Biomes.Count(); }
  List<std::string> BiomeTypes() const;
  /// None outside the sections.
  Shared<MissionBiome> GetMissionSectionData(int sectionIndex) const;
  bool IsHasMissionIntro(int section) const;
  std::optional<MissionBossIntro> GetIntroData(int section) const;
  float ExpectedMinutePlayTime() const;
  /// In stars.
  int Difficulty() const;
  float IncreaseDifficultyValue() const;
  void PreloadMissionWorldmapAssets() const;

  int MoneyStart() const { return _startMoney; }
  int MoneyReward() const { return _moneyReward; }
  const List<TreasureReward>& ForceUnlockReward() const { return _forceUnlockReward; }
  const List<TreasureReward>& UnlockBuyable() const { return _unlockBuyable; }
  /// Unlocks what the authored mission with the same quest does, whatever else the record says. Hosts may cheat.
  void TakeAuthoredUnlocks();
  const List<StringBoolPair>& UpdatedFlagsOnCompleted() const { return _updatedFlagsOnCompleted; }
  bool HasMissionItem() const { return _hasMissionItem; }
  const gearlock::MissionItem& MissionItem() const { return _missionItem; }
  /// Empty when the players choose.
  const std::string& ForcedTank() const { return _forcedTank; }
  Ref<ModifierData> AddModifier() const { return _addModifier; }
  Ref<DifficultyDistributionSettingVariable> OverrideDifficultyDistribution() const {
    return _overrideDifficultyDistributionSetting;
  }

  bool IsRepeatable = false;
  int Priority = 0;  // the highest are offered first
  List<ListRequirement> ListRequirements;
  List<FactionReward> factionRewards;
  Ref<UnlockableRewardDatabase> Treasure;
  bool IgnoreBiomeRequirement = false;
  List<Shared<MissionBiome>> Biomes;
  List<Ref<ItemResourceData>> OverridingStartingProjectile;
  std::string ExtraInfo;

 private:
  Ref<engine::Quest> _quest;
  std::string _stampID;
  int _increaseDifficultyValue = 0;  // stars
  int _startMoney = 0, _moneyReward = 0;
  List<TreasureReward> _forceUnlockReward, _unlockBuyable;
  List<StringBoolPair> _updatedFlagsOnCompleted;
  bool _hasMissionItem = false;
  gearlock::MissionItem _missionItem;
  std::string _forcedTank;
  Ref<ModifierData> _addModifier;
  Ref<DifficultyDistributionSettingVariable> _overrideDifficultyDistributionSetting;
};

}  // namespace gearlock

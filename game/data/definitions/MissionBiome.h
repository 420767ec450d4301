/*
 * Holds what authors decide about a mission section: its biome or map, the cutscenes around it,
 * its enemies and its boss. Most accessors only hand out the authored fields, while BiomeType and
 * SelectedMap work out a result and keep it in the section. These two are therefore not const, and
 * their results persist until ClearCache.
 */
#pragma once
#include "game/data/definitions/DropdownString.h"
#include "game/data/definitions/MissionItem.h"

namespace gearlock {

class WorldMapPCGSetting;
class WorldMapPCGVisual;
class WorldmapSectionSingle;

/// What a mission decides about a generated section.
struct WorldMapPCGCustomSetting {
  Ref<WorldMapPCGVisual> PCGTerrainSetting;
  Ref<WorldMapPCGSetting> PCGShapeSetting;
  bool DisableMODDrop = false, DisableProjectileDrop = false, EnableMachineDrop = false;
  ENGINE_STRUCT(WorldMapPCGCustomSetting, PCGTerrainSetting, PCGShapeSetting, DisableMODDrop, DisableProjectileDrop,
                EnableMachineDrop)
};

/// Two characters and a line with which a boss battle opens.
struct MissionBossIntro {
  std::string _character1, _character2, _text;
  ENGINE_STRUCT(MissionBossIntro, _character1, _character2, _text)

  const std::string& Character1() const { return _character1; }
  const std::string& Character2() const { return _character2; }
  const std::string& RawText() const { return _text; }
};

/// One section of a mission.
class MissionBiome : public Record {
  ENGINE_CLASS(MissionBiome, Record)

 public:
  /// A random section keeps its first pick until ClearCache.
  std::string BiomeType();
  // Compares the authored text exactly. Neither this nor IsByMap holds for any other value, and
  // such a section is treated as random.
  bool IsSetBiome() const { return _type == "Set"; }
  /// None unless the section names an authored map.
  Ref<WorldmapSectionSingle> SelectedMap();
  void ClearCache();
  const WorldMapPCGCustomSetting& CustomSetting() const { return _PCGCustomSetting; }

  const MissionItem& SectionOpeningCutscene() const { return _cutsceneOnSectionStart; }
  const MissionItem& SectionEndCutscene() const { return _cutsceneOnSectionEnd; }
  // Either an action or a setup is enough to count as a cutscene.
  bool HasOpeningSectionCutscene() const {
    return _cutsceneOnSectionStart.IsActionExist() || _cutsceneOnSectionStart.IsSetupExist();
  }
  bool HasEndingSectionCutscene() const {
    return _cutsceneOnSectionEnd.IsActionExist() || _cutsceneOnSectionEnd.IsSetupExist();
  }

  const List<TankString>& OverrideUnlockedEnemies() const { return _overrideUnlockedEnemies; }
  /// In place of the unlocked enemies, not besides them.
  bool IsOverrideUnlockedEnemiesExclusive() const { return _isUnlockEnemyOverrideExclusive; }
  const WorldmapEnemyEncounterAction& EnemyEventAction() const { return _enemyCutscene; }
  const List<std::string>& StageModifiersOnNormalEnemy() const { return _stageModifiersOnNormalEnemy; }

  bool IsOverrideBoss() const { return _isOverrideBoss; }
  // The flag governs: a boss that is still filled in while the flag is off is not handed out.
  TankString OverrideBoss() const { return _isOverrideBoss ? _overrideBoss : TankString::Empty(); }
  int BonusBossAIDifficulty() const { return _bossAIDifficultyAddition; }
  // An addition of 1 or more makes this false; 0 and negative values make it true.
  bool IsIgnoreBossAIScaleUp() const { return _bossAIDifficultyAddition < 1; }
  const WorldmapEnemyEncounterAction& BossEventAction() const { return _bossEventAction; }
  const List<std::string>& StageModifiersOnBoss() const { return _stageModifiersOnBoss; }
  bool HasBossIntro() const { return _hasBossIntro; }
  // Only meaningful when HasBossIntro is true; the fields may be blank otherwise.
  const MissionBossIntro& BossIntroData() const { return _bossIntroData; }

 private:
  void CheckContent(ContentFaults& faults) const override;

  // Such a section takes its biome from the map, so _biomeType has no say.
  bool IsByMap() const { return _type == "By Map"; }

  std::string _type = "Random";  // or "By Map" or "Set"
  // Compared with the MapName of the authored sections, and used only by the type "By Map".
  std::string _selectedMap;
  // Used as the biome only by the type "Set".
  BiomeString _biomeType;
  WorldMapPCGCustomSetting _PCGCustomSetting;
  MissionItem _cutsceneOnSectionStart, _cutsceneOnSectionEnd;
  List<TankString> _overrideUnlockedEnemies;
  bool _isUnlockEnemyOverrideExclusive = false;
  WorldmapEnemyEncounterAction _enemyCutscene;
  List<std::string> _stageModifiersOnNormalEnemy;
  bool _isOverrideBoss = false;
  TankString _overrideBoss;
  // Also feeds the mission's difficulty rating, where each point adds a quarter before rounding.
  int _bossAIDifficultyAddition = 0;
  WorldmapEnemyEncounterAction _bossEventAction;
  List<std::string> _stageModifiersOnBoss;
  bool _hasBossIntro = false;
  MissionBossIntro _bossIntroData;

  // Working state, left out of the described fields. None here means either not searched yet or
  // not found.
  Ref<WorldmapSectionSingle> _cachedMap;
  // Empty until BiomeType first chooses a set or random biome.
  std::string _cachedBiomeType;
};

/// Where authors park the enemies of sections.
class MissionSectionEnemyBackup : public DataAsset {
  ENGINE_CLASS(MissionSectionEnemyBackup, DataAsset)

 public:
  // Mirrors the enemy and boss fields of MissionBiome under a title, without the flags that switch
  // them on.
  struct MissionSectionEnemyData {
    std::string Title;
    List<TankString> OverrideUnlockedEnemies;
    TankString _overrideBoss;
    ENGINE_STRUCT(MissionSectionEnemyData, Title, OverrideUnlockedEnemies, _overrideBoss)
  };

  List<MissionSectionEnemyData> Data;
};

}  // namespace gearlock

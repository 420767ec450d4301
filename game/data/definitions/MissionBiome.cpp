/*
 * Decides which landscape and which authored map a mission section uses, and checks what authors
 * wrote for it. The section's type chooses the path: a named map brings its own biome, a set
 * section uses the authored biome, and otherwise an unlocked biome is drawn at random. Both
 * results are cached in the section until ClearCache.
 */
#include "game/data/definitions/MissionBiome.h"

#include "engine/object/ContentFaults.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/WorldMapSectionDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"
#include "game/worldmap/generation/WorldMapPCGVisual.h"
#include "game/worldmap/model/WorldMapEndMissionAction.h"

namespace gearlock {

DESCRIBE(MissionBiome) {
  FIELDS(_type, _selectedMap, _biomeType, _PCGCustomSetting, _cutsceneOnSectionStart, _cutsceneOnSectionEnd,
         _overrideUnlockedEnemies, _isUnlockEnemyOverrideExclusive, _enemyCutscene, _stageModifiersOnNormalEnemy,
         _isOverrideBoss, _overrideBoss, _bossAIDifficultyAddition, _bossEventAction, _stageModifiersOnBoss,
         _hasBossIntro, _bossIntroData);
  description.Names("modifier", "_stageModifiersOnNormalEnemy", _stageModifiersOnNormalEnemy);
  description.Names("modifier", "_stageModifiersOnBoss", _stageModifiersOnBoss);
}

void MissionBiome::CheckContent(ContentFaults& faults) const {
  faults.ExpectName("landscape", _biomeType.Value);
  faults.ExpectName("tank", _overrideBoss.Value);
  for (const TankString& tank : _overrideUnlockedEnemies) faults.ExpectName("tank", tank.Value);
  // A name alone is not enough here: the section must also have an end. SelectedMap later goes by
  // the name only.
  const auto isSelected = [this](const Ref<WorldmapSectionSingle>& section) {
    return section->data->MapName() == _selectedMap && section->data->HasEnd();
  };
  if (IsByMap() && !WorldMapSectionDatabase::Get()->Datas().Any(isSelected))
    faults.Add(fmt::format("there is no section \"{}\" whose road leads to its end", _selectedMap));
  if (_hasBossIntro) faults.ExpectText(_bossIntroData._text);
}

DESCRIBE(MissionSectionEnemyBackup) { FIELDS(Data); }

namespace {

constexpr const char* kFallbackBiome = "forest";

// Draws among the biomes that the save lists as unlocked, and falls back to a fixed one when none
// is left, so there is always an id to return.
std::string RandomUnlockedBiome() {
  List<std::string> biomes = MapPieceDatabase::GetGameBiomes();
  biomes.RemoveWhere([](const std::string& id) { return !SaveGameExtension::GetUnlockedBiomes()->Exist(id); });
  return biomes.IsEmpty() ? kFallbackBiome : RandomItem(biomes);
}

}  // namespace

std::string MissionBiome::BiomeType() {
  // The map's own biome is asked for each time and does not enter the biome cache. A map name that
  // matches nothing gives the fallback.
  if (IsByMap()) return SelectedMap() ? SelectedMap()->data->Biome() : kFallbackBiome;
  // An empty string means not chosen yet. Without the cache, each call could draw another random
  // biome for the same section.
  if (_cachedBiomeType.empty()) _cachedBiomeType = IsSetBiome() ? _biomeType.Value : RandomUnlockedBiome();
  return _cachedBiomeType;
}

Ref<WorldmapSectionSingle> MissionBiome::SelectedMap() {
  // Sections of the other types leave here with none. A failed search is not cached, so it is
  // repeated at the next call.
  if (_cachedMap || !IsByMap()) return _cachedMap;
  for (const Ref<WorldmapSectionSingle>& section : WorldMapSectionDatabase::Get()->Datas())
    if (section->data->MapName() == _selectedMap) return _cachedMap = section;
  return nullptr;
}

// Afterwards a random section draws anew, and a named map is searched again.
void MissionBiome::ClearCache() {
  _cachedMap = nullptr;
  _cachedBiomeType.clear();
}

}  // namespace gearlock

#include "game/mainmenu/treasure/TreasureDrafting.h"

#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {
namespace {

Ref<SaveGameStringsVariable> ListOf(ETrasureType type) {
  // clang-format off
  switch (type) {
    case ETrasureType::Projectile:  return SaveGameExtension::GetUnlockedProjectiles();
    case ETrasureType::Hero:        return SaveGameExtension::GetUnlockedHeroes();
    case ETrasureType::NPC:         return SaveGameExtension::GetUnlockedNPCs();
    case ETrasureType::Enemy:       return SaveGameExtension::GetUnlockedEnemies();
    case ETrasureType::MapPiece:    return SaveGameExtension::GetUnlockedMapPieces();
    case ETrasureType::EnginePiece: return SaveGameExtension::GetUnlockedEngineParts();
    case ETrasureType::Relic:       return SaveGameExtension::GetUnlockedRelics();
    case ETrasureType::Biome:       return SaveGameExtension::GetUnlockedBiomes();
    case ETrasureType::Engine:      return SaveGameExtension::GetUnlockedEngines();
    case ETrasureType::MapPattern:  return SaveGameExtension::GetUnlockedMapPattern();
    default:                        return {};
  }
  // clang-format on
}

}  // namespace

bool TreasureDrafting::CheckIsUnlocked(const TreasureReward& reward) {
  const Ref<SaveGameStringsVariable> list = ListOf(reward.Type());
  return !list || list->IsUnlocked(reward.Name());
}

void TreasureDrafting::UnlockReward(const TreasureReward& reward, bool instantUnlock) {
  if (const Ref<SaveGameStringsVariable> list = ListOf(reward.Type())) list->Unlock(reward.Name(), instantUnlock);
}

void TreasureDrafting::ForceUnlockReward(const TreasureReward& reward) {
  if (!CheckIsUnlocked(reward)) UnlockReward(reward, true);
}

}  // namespace gearlock

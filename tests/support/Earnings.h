#pragma once
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTreasureVariable.h"

namespace gearlock {

/// All that the missions have paid the current game, in one line.
inline std::string Earnings() {
  using Saved = SaveGameExtension;
  const auto power = [](const char* id) { return SaveGameFactionPowerVariable::Get()->GetFactionPower(id); };
  int unlocks = 0;
  for (const Ref<SaveGameStringsVariable>& list :
       {Saved::GetUnlockedProjectiles(), Saved::GetUnlockedRelics(), Saved::GetUnlockedMapPattern(),
        Saved::GetUnlockedMapPieces(), Saved::GetUnlockedEngineParts(), Saved::GetUnlockedEnemies(),
        Saved::GetUnlockedNPCs()})
    unlocks += list->UnlockedData.Count();
  return fmt::format("missions {}, bank {}, power {} {} {}, chests {}, unlocks {}, offers {}",
                     Saved::GetCompletedMission()->UnlockedData.Count(), MoneyRegulator().GetStockedMoney(),
                     power("Faction_Red"), power("Faction_Blue"), power("Faction_Green"),
                     Saved::GetOpenedChests()->GetOpenedTimes(
                         LoadData<UnlockableRewardDatabase>("Variable/Treasure/Treasure_Global")->ID()),
                     unlocks, SaveGameShopVariable::Get()->Values.Count());
}

}  // namespace gearlock

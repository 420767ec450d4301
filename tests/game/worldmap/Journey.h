#pragma once
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"

namespace gearlock {

inline void RaiseChannel(const std::string& path) { VariableGetter::GetEventTrigger(path)->Raise(); }

/// What a new player has, with every ordinary enemy.
inline void UnlockTheRoad() {
  const auto starting = [](const std::string& kind) {
    return LoadData<StringsVariable>("Variable/Startstate/Variable_Starting_" + kind)->Values;
  };
  SaveGameExtension::GetUnlockedEnemies()->SetBothViews({"Rust Bucket", "Hive", "Dune Skipper", "Sleet"});
  SaveGameExtension::GetUnlockedNPCs()->SetBothViews({"Tinker"});
  SaveGameExtension::GetUnlockedProjectiles()->SetBothViews(starting("Projectiles"));
  SaveGameExtension::GetUnlockedMapPattern()->SetBothViews(starting("MapPatterns"));
}

inline Ref<WorldMapInputDirectionView> OfferedArrow(int choice) {
  List<Ref<WorldMapInputDirectionView>> arrows = SceneManager::FindAll<WorldMapInputDirectionView>();
  arrows.RemoveWhere([](const auto& arrow) { return !arrow->IsPathExist; });
  return arrows[choice % arrows.Count()];
}

/// The fields of a section, without the braces.
inline std::string Section(const std::string& biome, const std::string& shape) {
  return R"("_type": "Set", "_biomeType": { "Value": ")" + biome +
         R"(" }, "_PCGCustomSetting": { "PCGShapeSetting": "World/PCGSetting/Shape_)" + shape + R"(" })";
}

inline void SetMission(const std::string& fields) {
  AssetStore::Current().AddData("Test",
                                R"({ "Mission": { "class": "MissionSingle", "Mission": { )" + fields + " } } }");
  VariableGetter::GetCurrentMission()->SetMissionData(AssetStore::Load<MissionSingle>("Test/Mission")->Mission);
}

}  // namespace gearlock

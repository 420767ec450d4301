#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ModifierData;

/// Modifiers by id.
class RelicDatabase : public DataAsset {
  ENGINE_CLASS(RelicDatabase, DataAsset)

 public:
  // Lists of ids.
  static constexpr const char* kAllRelics = "Variable/AllData/Variable_All_Relics";
  static constexpr const char* kMachinePool = "Variable/Modifiers/Pools/Machines";
  static constexpr const char* kStartingRelics = "Variable/Startstate/Variable_Starting_Relics";

  /// For messages: a path, with the file and line where the asset stands.
  static std::string PlaceOf(const std::string& path);

  void CheckContent(ContentFaults& faults) const override;
  ASSET(RelicDatabase, instance, "Variable/Global/Database_Relic");

  /// None for an unknown id.
  static Ref<ModifierData> FindModifier(const std::string& ID);
  /// The fallback modifier for an unknown id.
  static Ref<ModifierData> GetModifier(const std::string& ID);
  const List<std::string>& BuyableRelics() const { return _allBuyableMods; }

 private:
  ASSET(ModifierData, FallbackModifier, "Variable/Modifiers/Type/24");

  List<std::string> _allBuyableMods;
};

}  // namespace gearlock

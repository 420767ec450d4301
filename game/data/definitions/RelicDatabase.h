#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ModifierData;

/// Modifiers by id.
class RelicDatabase : public DataAsset {
  ENGINE_CLASS(RelicDatabase, DataAsset)

 public:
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

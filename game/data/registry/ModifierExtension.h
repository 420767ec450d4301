#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ModifierData;

/// Modifiers by id, and what the active ones add up to.
class ModifierExtension {
 public:
  /// The fallback modifier for an unknown id.
  static Ref<ModifierData> GetModifier(const std::string& ID);
  /// Of all active battle effects with that id.
  static double GetValueSum(const std::string& modifier);
  /// The same without its fraction.
  static int GetWholeSum(const std::string& modifier) { return ToInt(GetValueSum(modifier)); }

  // clang-format off
  ASSET(VariableModifiers, GetActiveFactionModifiers, "Variable/Modifiers/Variable_Modifiers_Active_Faction");
  // clang-format on
};

}  // namespace gearlock

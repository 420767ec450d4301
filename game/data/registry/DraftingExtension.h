#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// What the drafting screens have handed out, and how much they offer.
class DraftingExtension {
 public:
  static int GetDraftingModifierCandidateCount();
  static int GetDraftingMachineCandidateCount();
  /// Of these modifiers, those that the crew has unlocked and doesn't have yet.
  static List<std::string> GetNewModifiers(List<std::string> ids);

  // clang-format off
  ASSET(StringsVariable, GetGlobalDraftedProjectiles, "Variable/Drafting/Variable_Drafted_Projectile");
  ASSET(StringsVariable, GetGlobalDraftedModifiers, "Variable/Drafting/Variable_Drafted_Modifier");
  // clang-format on

 private:
  // clang-format off
  ASSET(IntVariable, ModifierCount, "Variable/Drafting/Variable_Drafting_MOD_Count");
  ASSET(IntVariable, MachineCount, "Variable/Drafting/Variable_Drafting_Machine_Count");
  // clang-format on
};

}  // namespace gearlock

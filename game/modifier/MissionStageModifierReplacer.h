#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Puts the stage modifiers of the mission's section in the place of the factions' for one battle. Sits beside the
/// players' ModifierController.
class MissionStageModifierReplacer : public Component {
  ENGINE_CLASS(MissionStageModifierReplacer, Component)

 public:
  /// For the boss or for other enemies, whichever is fought.
  List<std::string> ForcedMissionModifier() const;
  /// Changes nothing when the section names none.
  void ForceFactionModReplaceWithMissionMod();
  void RevertFactionMod();

 private:
  List<std::string> _replacedModifiers, _overridingModifiers;
};

}  // namespace gearlock

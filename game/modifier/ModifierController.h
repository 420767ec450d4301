#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventModifierData;
class ModifierData;
class VariableModifiers;

/// Keeps the modifiers of one side.
/// Unfinished: it lists and announces modifiers, but runs no effects yet.
class ModifierController : public Component {
  ENGINE_CLASS(ModifierController, Component)

 public:
  bool IsPlayer() const { return _isControllerForAlly; }
  Ref<VariableModifiers> ActiveModifier() const;

  /// Unless the side has it already.
  void AddModifier(const std::string& modifierID);
  void AddModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> addedModifier);

 private:
  bool _isControllerForAlly = true;
  Ref<GameEventModifierData> _eventModifierActivated;
};

}  // namespace gearlock

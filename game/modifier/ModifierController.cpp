#include "game/modifier/ModifierController.h"

#include "game/core/events/TypedEvents.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

DESCRIBE(ModifierController) {
  FIELDS(_isControllerForAlly, _eventModifierActivated);
  OVERLOAD(AddModifier, void(const std::string&));
}

Ref<VariableModifiers> ModifierController::ActiveModifier() const {
  return _isControllerForAlly ? VariableGetter::GetAllyActiveModifier() : VariableGetter::GetEnemyActiveModifier();
}

void ModifierController::AddModifier(const std::string& modifierID) {
  const Ref<VariableModifiers> own = ActiveModifier();
  if (own->Modifiers().Any([&](const Ref<ModifierData>& held) { return held && held->ID() == modifierID; })) return;
  AddModifier(own, ModifierExtension::GetModifier(modifierID));
}

void ModifierController::AddModifier(Ref<VariableModifiers> targetModifiers, Ref<ModifierData> addedModifier) {
  if (!addedModifier) return;
  if (!addedModifier->OneTimeUse) targetModifiers->Add(addedModifier);
  RaiseIfSet(_eventModifierActivated, addedModifier);
}

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"
#include "game/core/observable/IDynamicScriptable.h"

namespace gearlock {

class ModifierData;

/// The modifiers in force on one side, in the order in which they came. One may be there twice.
class VariableModifiers : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(VariableModifiers, DataAsset)

 public:
  List<Ref<ModifierData>>& Modifiers() { return modifiers; }
  void SetModifiers(List<Ref<ModifierData>> value) { modifiers = std::move(value); }

  void Add(Ref<ModifierData> addedMod);
  /// Notifies also when it wasn't held.
  void Remove(Ref<ModifierData> removedMod);
  void Clear() override;
  /// By the asset's name.
  bool IsModifierActive(const std::string& modifierName) const;

  Chain<void(Ref<ModifierData>)> OnValueChange;  // with none after a clear
  Chain<void(Ref<ModifierData>)> OnValueAdded, OnValueRemoved;

 private:
  List<Ref<ModifierData>> modifiers;
};

}  // namespace gearlock

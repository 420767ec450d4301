#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ModifierController;
class ModifierData;

/// Mounts what modifiers bring on the body parts of one tank's picture.
class ModifierOnTankController : public Component {
  ENGINE_CLASS(ModifierOnTankController, Component)

 public:
  /// A new holder asks for the controller of its side.
  static inline GameLocal<Chain<void(Ref<ModifierOnTankController>)>> OnModOnTankInitialized;

  /// Gives a tank's view its holder, once.
  static void SetOnTank(Ref<SceneObject> parent, bool isControlledByPlayer);

  bool IsPlayer() const { return isPlayer; }
  void SetModifierController(Ref<ModifierController> newController) { currentController = newController; }
  /// Has every modifier of its side mount its objects.
  void AttachModifier();
  void OnModifierActivated(Ref<ModifierData>) { AttachModifier(); }
  /// A body part holds each template once.
  void AttachObject(Ref<SceneObject> objectTemplate, const std::string& bodyPartName);
  void DetachObject(Ref<SceneObject> objectTemplate, const std::string& bodyPartName);

 private:
  Ref<SceneObject> tankVisualParent;
  Ref<ModifierController> currentController;
  bool isPlayer = false;
};

/// A note on an object; it does nothing.
class StringConverter : public Component {
  ENGINE_CLASS(StringConverter, Component)

 public:
  std::string KeyString;
  int SymbolValue = 0;
};

}  // namespace gearlock

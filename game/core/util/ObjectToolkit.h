#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// For authors: finds an object at or below its own, gives it a child and switches it.
class ObjectToolkit : public Component {
  ENGINE_CLASS(ObjectToolkit, Component)

 public:
  void ApplyCommand();

 private:
  void AddChildTo(Ref<SceneObject> parent) const;

  std::string objectToFind;
  std::string objectToAdd;  // name of the empty child that is added without a template
  Ref<SceneObject> objectToAddTemplate;
  bool isAddingChild = true, isAvoidDuplicate = true, isSetActivation = true, isActive = true;
};

}  // namespace gearlock

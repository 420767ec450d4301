/*
 * Finds an object by name, then gives it a child and sets its active state, each step only if its
 * flag is on. When the lookup fails, nothing changes.
 */
#include "game/core/util/ObjectToolkit.h"

#include "game/core/util/TransformExtension.h"

namespace gearlock {

DESCRIBE(ObjectToolkit) {
  FIELDS(objectToFind, objectToAdd, objectToAddTemplate, isAddingChild, isAvoidDuplicate, isSetActivation, isActive);
  OPERATIONS(ApplyCommand);
}

void ObjectToolkit::ApplyCommand() {
  const Ref<SceneObject> found = TransformExtension::FindDeepChild(&GetObject(), objectToFind);
  if (!found) return;
  if (isAddingChild) AddChildTo(found);
  if (isSetActivation) found->SetActive(isActive);
}

void ObjectToolkit::AddChildTo(Ref<SceneObject> parent) const {
  const std::string name = objectToAddTemplate ? objectToAddTemplate->Name() : objectToAdd;
  // Only direct children count as duplicates, so a repeated command adds nothing, while a namesake
  // deeper down doesn't stop it.
  if (isAvoidDuplicate && TransformExtension::FindShallowChild(parent, name)) return;
  if (objectToAddTemplate)
    Copy(objectToAddTemplate, {.parent = parent})->SetName(name);
  else
    NewObject(name, parent);
}

}  // namespace gearlock

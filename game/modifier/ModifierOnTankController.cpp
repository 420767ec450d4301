#include "game/modifier/ModifierOnTankController.h"

#include "engine/net/NetworkObject.h"
#include "engine/object/CopyName.h"
#include "engine/object/Describe.h"
#include "game/core/util/TransformExtension.h"
#include "game/modifier/ModifierController.h"
#include "game/replication/SpawnForHost.h"
#include "game/session/Role.h"

namespace gearlock {
namespace {

Ref<SceneObject> FindMounted(const SceneObject& bodyPart, const SceneObject& objectTemplate) {
  for (const Ref<SceneObject>& child : bodyPart.Children())
    if (OriginalName(child->Name()) == objectTemplate.Name()) return child;
  return {};
}

bool IsSpawnedBySession(const SceneObject& objectTemplate) {
  return Role::IsConnected() && objectTemplate.Find<NetworkObject>() &&
         (SceneManager::IsLoaded("GameplayScene") || SceneManager::IsLoaded("WorldMapScene"));
}

}  // namespace

DESCRIBE(ModifierOnTankController) { OPERATIONS(AttachModifier, OnModifierActivated, AttachObject, DetachObject); }

DESCRIBE(StringConverter) { FIELDS(KeyString, SymbolValue); }

void ModifierOnTankController::SetOnTank(Ref<SceneObject> parent, bool isControlledByPlayer) {
  if (parent->FindBelow<ModifierOnTankController>(true)) return;
  ASSET(ModifierOnTankController, Template, "/ModifierTankObject/ModifierOnTankController");
  const Ref<Self> holder = Copy(Template(), {.parent = parent});
  holder->tankVisualParent = parent;
  holder->isPlayer = isControlledByPlayer;
  OnModOnTankInitialized->Invoke(holder);
  holder->AttachModifier();
}

void ModifierOnTankController::AttachModifier() {
  if (currentController) currentController->OnTankModifierActivated(this);
}

void ModifierOnTankController::AttachObject(Ref<SceneObject> objectTemplate, const std::string& bodyPartName) {
  const Ref<SceneObject> bodyPart = TransformExtension::FindDeepChild(tankVisualParent, bodyPartName);
  if (!bodyPart || FindMounted(*bodyPart, *objectTemplate)) return;
  if (!IsSpawnedBySession(*objectTemplate)) {
    Copy(objectTemplate, {.parent = bodyPart, .position = bodyPart->Position(), .rotation = Quaternion()});
  } else if (const Ref<NetworkObject> spawned = SpawnForHost(objectTemplate, {})) {
    spawned->GetObject().SetParent(bodyPart);
    spawned->GetObject().SetLocalPosition({});
    spawned->GetObject().SetLocalScale({1, 1, 1});
  }
}

void ModifierOnTankController::DetachObject(Ref<SceneObject> objectTemplate, const std::string& bodyPartName) {
  if (const Ref<SceneObject> bodyPart = TransformExtension::FindDeepChild(tankVisualParent, bodyPartName))
    Destroy(FindMounted(*bodyPart, *objectTemplate));
}

}  // namespace gearlock

/*
 * Keeps one shared canvas, copied from a template asset when there is none, and hangs the pop-ups
 * under it.
 */
#include "game/battle/hud/InteractionNotificationManager.h"

#include "engine/object/Describe.h"
#include "game/core/AssetPath.h"
#include "game/gameplay/grab/InteractionNotification.h"

namespace gearlock {

DESCRIBE(InteractionNotificationManager) { FIELDS(notificationPrefab); }

Ref<InteractionNotificationManager> InteractionNotificationManager::instance() {
  ASSET(InteractionNotificationManager, Template, "/Template/UI/InteractionCanvas");
  // OnWake sets `_instance` too, so a canvas that is already awake is used instead of a second
  // copy.
  if (!_instance) _instance = Copy(Template());
  return *_instance;
}

void InteractionNotificationManager::ShowNotification(Ref<InteractibleDetector> detector,
                                                      Ref<SceneObject> interactible) {
  const Ref<InteractionNotification> popUp = Copy(notificationPrefab, {.parent = &GetObject()});
  popUp->GetObject().SetLocalScale({1, 1, 1});
  // Takes the detector's `lastInteractible` as it is at this moment.
  popUp->Init(detector, detector->lastInteractible, interactible);
}

}  // namespace gearlock

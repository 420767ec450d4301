#pragma once
#include "game/core/Core.h"

namespace gearlock {

class InteractibleDetector;
class InteractionNotification;

/// The canvas for the pop-ups over interactible things. The first request of a scene makes it.
class InteractionNotificationManager : public Component {
  ENGINE_CLASS(InteractionNotificationManager, Component)

 public:
  static Ref<InteractionNotificationManager> instance();

  /// Each call makes a new pop-up; they remove themselves.
  void ShowNotification(Ref<InteractibleDetector> detector, Ref<SceneObject> interactible);

 private:
  void OnWake() override { _instance = this; }

  static inline GameLocal<Ref<InteractionNotificationManager>> _instance;

  Ref<InteractionNotification> notificationPrefab;
};

}  // namespace gearlock

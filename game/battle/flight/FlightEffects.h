#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Places the effects of projectiles in flight. Without a template nothing happens, and none is given.
class FlightEffects {
 public:
  /// Where `place` is now, under its parent: the effect stays behind.
  static Ref<SceneObject> Beside(const Ref<SceneObject>& effectTemplate, SceneObject& place);
  /// As a child, which goes along.
  static Ref<SceneObject> On(const Ref<SceneObject>& effectTemplate, SceneObject& carrier);
  /// Makes it face left.
  static void Flip(SceneObject& effect);

  // The host of a session shows an effect to its clients: by its template's path, or by a name in the relay's lists.
  static void ShowClients(const Ref<SceneObject>& effect, const Ref<SceneObject>& effectTemplate);
  static void ShowClientsAsAura(const Ref<SceneObject>& effect);
};

}  // namespace gearlock

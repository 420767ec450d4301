#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Places the effects of projectiles in flight. Without a template nothing happens, and none is given.
class FlightEffects {
 public:
  /// Where `place` is now, under its parent: the effect stays behind.
  static Ref<SceneObject> Beside(const Ref<SceneObject>& effectTemplate, SceneObject& place);
  /// The same for one that plays once: the clients see it too.
  static Ref<SceneObject> BesideForAll(const Ref<SceneObject>& effectTemplate, SceneObject& place);
  /// As a child, which goes along.
  static Ref<SceneObject> On(const Ref<SceneObject>& effectTemplate, SceneObject& carrier);
  /// Makes it face left.
  static void Flip(SceneObject& effect);

  // On the host of a session these play on the clients as well.
  static void Clash(Vector3 place);
  static void TankHit(const Ref<SceneObject>& effectTemplate, Vector3 place);
  /// One element beats another.
  static void Outmatched(const Ref<SceneObject>& effectTemplate, Vector3 place, bool facesLeft, Color winner,
                         Color loser);

  // The host of a session shows an effect to its clients: by its template's path, or by a name in the relay's lists.
  static void ShowClients(const Ref<SceneObject>& effect, const Ref<SceneObject>& effectTemplate);
  static void ShowClientsAsAura(const Ref<SceneObject>& effect);
};

}  // namespace gearlock

#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// Things that circle something.
class OrbiterManager {
 public:
  /// The pivot that turns about a hero, made on first need.
  static Ref<SceneObject> GetOrbiter(const Ref<CharacterView>& player);
  /// Moves it to the next of the four places around the hero.
  static void JoinOrbit(const Ref<SceneObject>& satellite, const Ref<CharacterView>& player);
  /// Copies below the pivot, 360 / `count` degrees apart.
  static List<Ref<SceneObject>> BuildRing(const Ref<SceneObject>& pivot, const Ref<SceneObject>& original, float count,
                                          float radius, float height);
  static Tween Spin(const Ref<SceneObject>& pivot, float turnsPerSecond);
};

}  // namespace gearlock

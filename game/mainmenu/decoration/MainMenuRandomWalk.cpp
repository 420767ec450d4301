/*
 * Moves a figure sideways between random points, with a random pause before each walk. Enabling
 * puts it at a random spot and starts the endless routine; disabling ends both the routine and the
 * walk under way.
 */
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/core/Core.h"
#include "game/core/util/ValueExtensions.h"

namespace gearlock {

/// Lets a figure that faces left stroll to and fro.
class MainMenuRandomWalk : public Component {
  ENGINE_CLASS(MainMenuRandomWalk, Component)

  void OnEnabled() override {
    if (!_visualTransform) return;
    _visualTransform->SetLocalPosition(VectorExtensions::SetX(_visualTransform->LocalPosition(), Within(_walkXArea)));
    Face(Random::Current().Range(0, 2) == 0);
    StartRoutine(Stroll());
  }
  void OnDisabled() override {
    StopAllRoutines();
    // The tween is kept in a field so that it can be stopped here too.
    _walk.Kill();
  }

  Routine Stroll() {
    for (;;) {
      co_await Seconds(Within(_waitingTimeRange));
      const float from = _visualTransform->LocalPosition().x, to = Within(_walkXArea);
      Face(to < from);
      // Time is distance over speed, so the pace stays the same: from 100 to -200 at speed 50
      // takes 6 seconds.
      _walk = Tween::LocalPositionX(_visualTransform, to, std::abs(to - from) / _walkSpeed).SetEase(Ease::Linear);
      co_await _walk;
    }
  }

  void Face(bool left) {
    const Vector3 scale = _visualTransform->LocalScale();
    // Taking the absolute value first lets the same direction be set repeatedly without flipping
    // the figure back.
    _visualTransform->SetLocalScale({std::abs(scale.x) * (left ? 1 : -1), scale.y, scale.z});
  }
  static float Within(Vector2 range) { return Random::Current().Range(range.x, range.y); }

  Vector2 _walkXArea, _waitingTimeRange;  // from and to
  Ref<SceneObject> _visualTransform;
  float _walkSpeed = 1;

  Tween _walk;
};
DESCRIBE(MainMenuRandomWalk) { FIELDS(_walkXArea, _waitingTimeRange, _visualTransform, _walkSpeed); }

}  // namespace gearlock

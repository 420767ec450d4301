/*
 * Waits a random time, moves the creature to a random spawn area and triggers its animation, over
 * and over while enabled. PopUp relies on OnEnabled having checked the animator and the areas.
 */
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/core/Core.h"
#include "game/core/util/RandomItem.h"

namespace gearlock {

/// Lets a little creature pop up now here, now there.
class MainMenuTrixy : public Component {
  ENGINE_CLASS(MainMenuTrixy, Component)

  void OnEnabled() override {
    if (_animator && !_spawnArea.IsEmpty()) StartRoutine(PopUp());
  }
  void OnDisabled() override { StopAllRoutines(); }

  Routine PopUp() {
    for (;;) {
      co_await Seconds(Random::Current().Range(_waitingTimeRange.x, _waitingTimeRange.y));
      SceneObject& creature = _animator->GetObject();
      creature.SetParent(RandomItem(_spawnArea), false);
      // Resetting the local values after the change of parent makes the creature take on the
      // area's position, rotation and scale.
      creature.SetLocalPosition({});
      creature.SetLocalEulerAngles({});
      creature.SetLocalScale({1, 1, 1});
      _animator->SetTrigger("Spawn");
    }
  }

  List<Ref<SceneObject>> _spawnArea;
  Vector2 _waitingTimeRange;  // seconds, from and to
  Ref<Animator> _animator;
};
DESCRIBE(MainMenuTrixy) { FIELDS(_spawnArea, _waitingTimeRange, _animator); }

}  // namespace gearlock

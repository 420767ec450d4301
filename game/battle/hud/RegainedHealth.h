#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IntVariable;

/// The health that a mended hole gives back pops up there and flies to the crew's heart.
class RegainedHealth : public Component {
  ENGINE_CLASS(RegainedHealth, Component)

 public:
  /// Health comes with it, shortly before or after: on a guest in another message.
  static void ShowFrom(Vector3 place);

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnHealthChanged();
  Routine Fly(Vector3 place, int health);

  Ref<IntVariable> _health;
  Ref<SceneObject> _number;  // copied for each flight
  Ref<SceneObject> _heart;

  static inline GameLocal<Ref<RegainedHealth>> _instance;
  List<Vector3> _places;
  int _knownHealth = 0, _regained = 0;
  float _waitsUntil = 0;
};

}  // namespace gearlock

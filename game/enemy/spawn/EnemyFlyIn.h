#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// One boarder on its way: a countdown on its cell, a trail through the air, the landing. It removes its own object.
class EnemyFlyIn : public Component {
  ENGINE_CLASS(EnemyFlyIn, Component)

 public:
  struct Plan {
    Ref<EnemyBehaviour> enemy;
    Vector3 from, tile;
    float delay = 0;  // seconds before it takes off
    bool isBoss = false;
    Callback<void()> onTakeOff;
  };

  void Launch(Plan plan);

 private:
  void OnDisabled() override;
  Routine Fly();
  Vector3 OnArc(float share) const;
  void Land();
  void ReleaseCell();
  bool IsWelcome() const;

  Plan _plan;
  Ref<SceneObject> _indicator, _trail;
  bool _holdsCell = false;
};

}  // namespace gearlock

#pragma once
#include "engine/render/Light.h"
#include "game/core/Core.h"

namespace gearlock {

/// The disc of shadow under a hero: small in the air, grey while down.
class CharacterGroundView : public Component {
  ENGINE_CLASS(CharacterGroundView, Component)

 public:
  void SetAirborne(bool isAirborne) { _isAirborne = isAirborne; }
  void SetDead(bool isDead) { _isDead = isDead; }

 private:
  void OnStart() override;
  void OnUpdate() override;

  Ref<Projector> radiusProjector;

  Color radiusColor;
  float radiusProjectorInitialSize = 1, airBorneRadiusSize = 0.3f;
  bool _isAirborne = false, _isDead = false;
};

}  // namespace gearlock

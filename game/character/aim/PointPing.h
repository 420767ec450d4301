#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// A mark on the floor in a player's colour.
class PointPing : public Component {
  ENGINE_CLASS(PointPing, Component)

 public:
  void SetColor(Color pingColor);

 private:
  List<Ref<ParticleSystem>> coloredParticles;
  bool isUsingGradient = false;  // later particles start fainter
};

}  // namespace gearlock

#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// A mark on the floor in a player's colour, with the player's number.
class PointPing : public Component {
  ENGINE_CLASS(PointPing, Component)

 public:
  void SetColor(Color pingColor);
  void SetPlayer(int number);

 private:
  List<Ref<ParticleSystem>> coloredParticles;
  bool isUsingGradient = false;  // later particles start fainter
  Ref<ParticleSystem> _number;
  List<Ref<Sprite>> _playerNumbers;
};

}  // namespace gearlock

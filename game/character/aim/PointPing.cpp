#include "game/character/aim/PointPing.h"

namespace gearlock {

DESCRIBE(PointPing) {
  FIELDS(coloredParticles, isUsingGradient, _number, _playerNumbers);
  OPERATIONS(SetColor);
}

void PointPing::SetColor(Color pingColor) {
  for (const Ref<ParticleSystem>& particles : coloredParticles) {
    if (isUsingGradient)
      particles->SetStartGradient({{{0, pingColor}, {1, pingColor}}, {{0, 1}, {1, 0}}});
    else
      particles->SetColor(pingColor);
  }
}

void PointPing::SetPlayer(int id) {
  if (_number && id >= 1 && id <= _playerNumbers.Count()) _number->sprite = _playerNumbers[id - 1];
}

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

class TankBuff;

/// Splashes ink over the tank's interior, on every peer, when the tank gets the ink buff.
class HazardInkManager : public Component {
  ENGINE_CLASS(HazardInkManager, Component)

 public:
  void TryApplyBuff(Ref<TankBuff> checkedBuff);
  void EmitEffect();

 private:
  Ref<TankBuff> inkBuff;
  Ref<ParticleSystem> ps;
  int particleCount = 30;
};

}  // namespace gearlock

#pragma once
#include "engine/ui/Graphic.h"

namespace engine {

/// Shows the particle system beside it on a screen, in its turn among the images. Make the system local: its sizes and
/// speeds are then in the canvas's units.
class ParticleGraphic : public Graphic {
  ENGINE_CLASS(ParticleGraphic, Graphic)

 public:
  ParticleGraphic() { receivesPointer = false; }
  void Paint(Painter& painter) override;
};

}  // namespace engine

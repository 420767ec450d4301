#pragma once
#include "engine/ui/Graphic.h"
#include "game/core/Core.h"

namespace engine {
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class TankVariable;

/// Shows on a screen a whole tank, as it stands in the world. It stands on the own object's place.
class TankPicture : public engine::Graphic {
  ENGINE_CLASS(TankPicture, engine::Graphic)

 public:
  void Show(const TankVariable& tank);

 private:
  void Paint(engine::Painter& painter) override;

  Ref<SceneObject> _tank;
  List<Ref<engine::SpriteRenderer>> _parts;  // disabled, so that no camera shows them
};

}  // namespace gearlock

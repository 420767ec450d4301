#pragma once
#include "engine/render/Material.h"
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;

/// Moves a material's texture along with the conveyor belts.
class TextureScroller : public Component {
  ENGINE_CLASS(TextureScroller, Component)

 private:
  void OnUpdate() override;

  Vector2 offset;
  Vector2 scrollSpeed;  // textures a second, at belt speed 1
  Ref<Material> scrolledMaterial;
  Ref<FloatVariable> varConveyorBeltSpeed;
};

}  // namespace gearlock

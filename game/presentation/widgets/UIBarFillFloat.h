#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
}  // namespace engine

namespace gearlock {

class FloatVariable;

/// Fills an image by one variable's share of another.
class UIBarFillFloat : public Component {
  ENGINE_CLASS(UIBarFillFloat, Component)

 public:
  void UpdateHealthBar();

 private:
  void OnEnabled() override;
  void OnStart() override { UpdateHealthBar(); }

  Ref<Image> radialFill;
  Ref<FloatVariable> healthVar, maxHealthVar;
};

}  // namespace gearlock

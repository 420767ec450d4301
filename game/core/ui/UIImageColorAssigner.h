#pragma once
#include "engine/math/Color.h"
#include "game/core/Core.h"

namespace gearlock {

class ColorVariable;

/// Gives the image, label or sprite beside it a colour of the palette.
class UIImageColorAssigner : public Component {
  ENGINE_CLASS(UIImageColorAssigner, Component)

 public:
  void ApplyColor(Color newColor);

  Ref<ColorVariable> usedColor;
  bool inheritAlpha = true;  // the alpha stays what it is
  bool isColorInitialized = false;

 private:
  void OnWake() override;
};

}  // namespace gearlock

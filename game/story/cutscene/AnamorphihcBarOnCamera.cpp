#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/render/ScreenEffects.h"
#include "game/core/Core.h"

namespace gearlock {

/// Beside a camera: bars above and below its picture. The material gives their "_Color", and in "_Height" the share of
/// the picture that each covers.
class AnamorphihcBarOnCamera : public ScreenEffect {
  ENGINE_CLASS(AnamorphihcBarOnCamera, ScreenEffect)

  void Paint(Painter& painter, const Rect& pixels) override {
    if (!_anamorphicMaterial) return;
    const float height = pixels.height * _anamorphicMaterial->GetFloat("_Height");
    painter.Look(engine::View::Screen(painter.ScreenSize()));
    painter.Transform({});
    for (const float bottom : {pixels.y, pixels.y + pixels.height - height})
      painter.DrawBox({pixels.x, bottom, pixels.width, height}, _anamorphicMaterial->GetColor("_Color"));
  }

  Ref<Material> _anamorphicMaterial;
};
DESCRIBE(AnamorphihcBarOnCamera) { FIELDS(_anamorphicMaterial); }

}  // namespace gearlock

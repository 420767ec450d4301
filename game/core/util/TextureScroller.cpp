/*
 * Adds up a texture offset from scroll speed, elapsed time and belt speed, so the texture stands
 * still at belt speed 0.
 */
#include "game/core/util/TextureScroller.h"

#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(TextureScroller) { FIELDS(offset, scrollSpeed, scrolledMaterial, varConveyorBeltSpeed); }

void TextureScroller::OnUpdate() {
  if (!scrolledMaterial || !varConveyorBeltSpeed) return;
  offset += scrollSpeed * Time::Delta() * varConveyorBeltSpeed->Value();
  scrolledMaterial->SetTextureOffset("_MainTex", offset);
}

}  // namespace gearlock

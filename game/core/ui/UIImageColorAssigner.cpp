/*
 * Gives the graphic and the sprite renderer beside it the value of a colour variable on waking;
 * later changes of the variable aren't followed.
 */
#include "game/core/ui/UIImageColorAssigner.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Graphic.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(UIImageColorAssigner) {
  FIELDS(usedColor, inheritAlpha, isColorInitialized);
  OPERATIONS(ApplyColor);
}

void UIImageColorAssigner::OnWake() {
  // The flag is also a described field, so content that sets it beforehand keeps its own colour.
  if (isColorInitialized || !usedColor) return;
  ApplyColor(usedColor->Value());
  isColorInitialized = true;
}

void UIImageColorAssigner::ApplyColor(Color newColor) {
  for (const Ref<IColored>& target : {Ref<IColored>(Find<Graphic>()), Ref<IColored>(Find<SpriteRenderer>())})
    if (target) target->SetColor(inheritAlpha ? newColor.WithAlpha(target->GetAlpha()) : newColor);
}

}  // namespace gearlock

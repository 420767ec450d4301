/*
 * Sets an image's fill to healthVar's share of maxHealthVar, at the start and whenever healthVar
 * changes while enabled.
 */
#include "game/presentation/widgets/UIBarFillFloat.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(UIBarFillFloat) {
  FIELDS(radialFill, healthVar, maxHealthVar);
  REQUIRED(radialFill, healthVar, maxHealthVar);
  OPERATIONS(UpdateHealthBar);
}

void UIBarFillFloat::OnEnabled() { WhileEnabled(healthVar->OnValueChange(), {this, &Self::UpdateHealthBar}); }

void UIBarFillFloat::UpdateHealthBar() {
  // 30 of 120 fills a quarter. A new maximum alone triggers no update.
  radialFill->SetFillAmount(InverseLerp(0, maxHealthVar->Value(), healthVar->Value()));
}

}  // namespace gearlock

/*
 * Turns the needle about its z axis on each update, so that its angle lies as far between the two
 * rotations as the speed lies between its two bounds.
 */
#include "game/tank/belts/ConveyorSpeedUI.h"

#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(ConveyorSpeedUI) {
  FIELDS(needle, minRotation, maxRotation, minSpeed, maxSpeed, currentValue);
  REQUIRED(needle, currentValue);
}

void ConveyorSpeedUI::OnUpdate() {
  const float share = InverseLerp(minSpeed, maxSpeed, currentValue->Value());
  needle->SetLocalEulerAngles({0, 0, Lerp(minRotation, maxRotation, share)});
}

}  // namespace gearlock

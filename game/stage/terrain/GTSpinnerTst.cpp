#include "game/stage/terrain/GTSpinnerTst.h"

#include "game/stage/terrain/GameTerrain.h"

namespace gearlock {

DESCRIBE(GTSpinnerTst) {
  FIELDS(terrain, rotation, generateTimer, generateSpeed, rotationSpeed);
  REQUIRED(terrain);
}

void GTSpinnerTst::OnUpdate() {
  generateTimer += Time::Delta() * generateSpeed;
  rotation += Time::Delta() * rotationSpeed;
  GetObject().SetLocalEulerAngles({0, rotation, 0});
  if (generateTimer <= 1) return;
  --generateTimer;
  terrain->Generate();
}

}  // namespace gearlock

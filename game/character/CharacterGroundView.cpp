#include "game/character/CharacterGroundView.h"

#include "engine/render/Material.h"

namespace gearlock {

DESCRIBE(CharacterGroundView) {
  FIELDS(radiusProjector);
  REQUIRED(radiusProjector);
  OPERATIONS(SetAirborne, SetDead);
}

void CharacterGroundView::OnStart() {
  radiusProjectorInitialSize = radiusProjector->orthographicSize;
  airBorneRadiusSize = 0.3f * radiusProjectorInitialSize;
  radiusColor = radiusProjector->OwnMaterial()->GetMainColor();
}

void CharacterGroundView::OnUpdate() {
  float& size = radiusProjector->orthographicSize;
  const float target = _isAirborne ? airBorneRadiusSize : radiusProjectorInitialSize;
  size = MoveTowards(size, target, std::max(10 * Time::Delta(), std::abs(target - size) / 2));
  radiusProjector->OwnMaterial()->SetMainColor(_isDead ? Color::Gray() : radiusColor);
}

}  // namespace gearlock

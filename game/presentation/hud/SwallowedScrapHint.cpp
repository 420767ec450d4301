/*
 * Shows the hint once scrap exists but has been neither on the ground nor held for more than three
 * seconds. Scrap in the air looks the same for a moment, hence the wait; a single frame with scrap
 * in sight starts the count again.
 */
#include "game/presentation/hud/SwallowedScrapHint.h"

#include "game/data/registry/ProjectileScrapSet.h"

namespace gearlock {

DESCRIBE(SwallowedScrapHint) {
  FIELDS(_whileGone, _onGround, _held);
  REQUIRED(_whileGone, _onGround, _held);
}

void SwallowedScrapHint::OnUpdate() {
  constexpr float kLongerThanAThrow = 3;  // seconds
  const bool isGone =
      ProjectileScrapSet::Variable()->ScrapCount() > 0 && _onGround->ScrapCount() == 0 && _held->ScrapCount() == 0;
  _goneFor = isGone ? _goneFor + Time::Delta() : 0;
  _whileGone->SetActive(_goneFor > kLongerThanAThrow);
}

}  // namespace gearlock

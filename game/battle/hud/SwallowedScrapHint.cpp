#include "game/battle/hud/SwallowedScrapHint.h"

#include "game/data/registry/ProjectileScrapSet.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(SwallowedScrapHint) {
  FIELDS(_whileGone);
  REQUIRED(_whileGone);
}

void SwallowedScrapHint::OnUpdate() {
  constexpr float kMoment = 3;  // seconds, for somebody to notice it without help
  const List<Ref<ProjectileScrapController>>& scraps = ProjectileScrapSet::Variable()->scraps();
  // Guests know which pieces are hidden, and not which lie on the ground.
  const bool isGone =
      !scraps.IsEmpty() && !scraps.Any([](const auto& piece) { return piece && piece->compGrabable()->IsEnabled(); });
  _goneFor = isGone ? _goneFor + Time::Delta() : 0;
  _whileGone->SetActive(_goneFor > kMoment);
}

}  // namespace gearlock

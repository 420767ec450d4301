#include "game/battle/hud/TankUIProjectileWarningView.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(TankUIProjectileWarningView) { FIELDS(warningSigns, tpEnemySet, _warningTrigger); }

void TankUIProjectileWarningView::UpdateWarningSignVisibility() {
  bool isNear = false;
  if (tpEnemySet)
    for (const auto& shot : tpEnemySet->projectiles) isNear = isNear || (shot && shot->Position().x < Position().x);
  if (isNear == isWarningOn) return;
  isWarningOn = isNear;
  RaiseIfSet(_warningTrigger ? _warningTrigger : VariableGetter::GetMidAirWarningEvent(), isNear);
  for (const Ref<SceneObject>& sign : warningSigns) sign->SetActive(isNear);
}

}  // namespace gearlock

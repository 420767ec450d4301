/*
 * Checks a rule asset once at start and fires the matching event; without a rule neither fires,
 * while an empty rule counts as passed.
 */
#include "game/core/rules/ScriptableRules.h"

#include "game/core/rules/GameplayEvent.h"

namespace gearlock {

DESCRIBE(ScriptableRules) { FIELDS(_requirements); }

DESCRIBE(ActionByRules) { FIELDS(_onStartRule, _onStartSuccess, _onStartFailed); }

void ActionByRules::OnStart() {
  if (_onStartRule) (GameplayEvent::IsMatch(_onStartRule->Requirements()) ? _onStartSuccess : _onStartFailed)();
}

DESCRIBE(GameplayEventRequirementsDrawer) {}

}  // namespace gearlock

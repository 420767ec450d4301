/*
 * Watches the set of belt pieces and shows the hint while some power source has no connected
 * consumer. Changes only mark the result as stale; the search runs in the late update, once for
 * however many changes came before it. Without any power source the hint stays off.
 */
#include "game/presentation/hud/BeltLineHint.h"

#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"

namespace gearlock {

DESCRIBE(BeltLineHint) {
  FIELDS(_whileBroken);
  REQUIRED(_whileBroken);
}

static bool IsSourceThatLeadsNowhere(const Ref<ConnectibleObject>& piece) {
  ConnectibleObject::Line line;
  ConnectibleConnectionStatus status;
  return piece && piece->isPowerSource && !piece->CheckSourceAndConsumerConnected(line, status);
}

void BeltLineHint::OnEnabled() {
  ConnectibleSet::ActiveSet()->SetOnValueChange({this, &Self::OnBeltsChanged});
  // The pieces may have been there before this was enabled, so the first look cannot wait for a
  // change.
  OnBeltsChanged();
}

void BeltLineHint::OnLateUpdate() {
  if (!std::exchange(_isStale, false)) return;
  const bool isBroken = ConnectibleSet::ActiveSet()->Items().Any(IsSourceThatLeadsNowhere);
  _whileBroken->SetActive(isBroken);
}

void BeltLineHint::OnDisabled() { ConnectibleSet::ActiveSet()->UnsetOnValueChange({this, &Self::OnBeltsChanged}); }

}  // namespace gearlock

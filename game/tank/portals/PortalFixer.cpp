/*
 * Counts down the repair of a broken portal and, on the host or offline, calls what Init was given
 * when it is done. Each frame takes off a little by itself and each call of OnChanelling takes off
 * the frame's full time. Both go through Spend, and enabling starts the count afresh.
 */
#include "game/tank/portals/PortalFixer.h"

#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(PortalFixer) {
  REQUIRES(ChannelableComponent);
  FIELDS(fixTimeRequired);
  OPERATIONS(SetRepairComplete, OnPlayerEnterFixArea, OnPlayerLeaveFixArea);
}

void PortalFixer::OnWake() {
  channelable = Find<ChannelableComponent>();
  channelable->onChanelling = {this, &Self::OnChanelling};
}

void PortalFixer::OnEnabled() {
  remainingFixDuration = fixTimeRequired;
  isChanneled = false;
}

void PortalFixer::OnPlayerEnterFixArea(Ref<SceneObject> player) { channelable->ShowHint(player, "portal"); }

void PortalFixer::OnPlayerLeaveFixArea(Ref<SceneObject> player) { channelable->HideHint(player); }

void PortalFixer::OnUpdate() {
  // Unaided, the whole repair takes portalBrokenDuration seconds: were that 30 and fixTimeRequired
  // 1.5, a second would take off 0.05.
  Spend(Time::Delta() * fixTimeRequired / GlobalConstant::instance()->portalBrokenDuration);
  if (remainingFixDuration <= 0) SetRepairComplete();
}

void PortalFixer::OnChanelling(Callback<void()> onComplete) {
  isChanneled = true;
  Spend(Time::Delta());
  if (remainingFixDuration > 0) return;
  onComplete();
  SetRepairComplete();
}

void PortalFixer::Spend(float seconds) {
  // Channel progress of 0.4 leaves 0.9 of 1.5 seconds. The smaller remainder counts, so the repair
  // can't slip back.
  const float leftByAll = fixTimeRequired * (1 - channelable->ChannelProgress());
  remainingFixDuration = std::min(remainingFixDuration, leftByAll) - seconds;
  if (isChanneled) channelable->SetChanellingProgress(1 - remainingFixDuration / fixTimeRequired);
}

void PortalFixer::SetRepairComplete() {
  if (Role::IsHostOrOffline()) _onRepairCompleted();
}

}  // namespace gearlock

/*
 * Runs the phases of a switch. The host picks the times and sends them to the peers, where the
 * view counts them down and calls back to advance the phase. Subclasses hear of each step through
 * their virtual methods.
 */
#include "game/battle/switches/SwitchController.h"

#include "engine/net/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(SwitchController) {
  FIELDS(_view);
  REQUIRED(_view);
  REMOTE(Rpc_Trigger, Host, Everyone);
}

SwitchModel SwitchController::TimesOf(const std::string& machineName) {
  // A missing variable counts as 0 seconds.
  const auto seconds = [](const Ref<FloatVariable>& variable) { return variable ? variable->Value() : 0; };
  return {seconds(VariableGetter::GetModifierDuration(machineName)),
          seconds(VariableGetter::GetModifierCooldown(machineName))};
}

SwitchModel SwitchController::ScaledTimesOf(const std::string& machineName) {
  const SwitchModel times = TimesOf(machineName);
  return {ScaledDuration(times.duration, 0), ScaledCooldown(times.cooldown, 0)};
}

bool SwitchController::TryTrigger() {
  if (Role::IsClient() || IsOnCooldown()) return false;
  // Read on the host and sent along, so that peers don't work out lengths of their own.
  const SwitchModel times = Times();
  Rpc_Trigger(times.duration, times.cooldown);
  return true;
}

void SwitchController::Rpc_Trigger(float duration, float cooldown) {
  REMOTE_CALL(Rpc_Trigger, duration, cooldown);
  FinishCooldown();  // a client's last round may lag behind the host's
  // Set before the view starts, since FinishDuration ignores a callback in another phase.
  _phase = Phase::working;
  OnTriggered();
  _view->Init({duration, cooldown}, {this, &Self::FinishDuration}, {this, &Self::FinishCooldown});
}

void SwitchController::FinishDuration() {
  // Drops a late callback from the view after a round was cut short.
  if (_phase != Phase::working) return;
  _phase = Phase::resting;
  OnDurationFinished();
}

void SwitchController::FinishCooldown() {
  // A round cut short at work still gets both callbacks, in order. When ready, neither is called.
  FinishDuration();
  if (std::exchange(_phase, Phase::ready) == Phase::resting) OnCooldownFinished();
}

}  // namespace gearlock

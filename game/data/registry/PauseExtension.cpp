/*
 * Decides from three shared flags whether the game stands still, and lists those flags for
 * followers.
 */
#include "game/data/registry/PauseExtension.h"

#include "game/core/observable/Variables.h"
#include "game/session/Role.h"

namespace gearlock {

List<Ref<BoolVariable>> PauseExtension::Reasons() {
  return {GetPauseVariable(), GetIsFocusVariable(), GetIsControllerDisconnectedVariable()};
}

bool PauseExtension::IsGameHalted() {
  // A flag that can't be had counts as no reason to halt.
  const auto reads = [](const Ref<BoolVariable>& flag, bool value) { return flag && flag->Value() == value; };
  // Focus is the inverted one: it halts when false.
  return !Role::IsConnected() && (reads(GetPauseVariable(), true) || reads(GetIsFocusVariable(), false) ||
                                  reads(GetIsControllerDisconnectedVariable(), true));
}

}  // namespace gearlock

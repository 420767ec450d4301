/*
 * Raises lists of channels as a component goes on and off, skipping entries left unset.
 */
#include "game/core/events/GameEventRaiser.h"

namespace gearlock {

DESCRIBE(GameEventRaiser) { FIELDS(_eventOnEnable, _eventOnDisable); }
DESCRIBE(GameEventRaiserWithCooldown) { FIELDS(_eventOnEnable, minutesBetweenAttempt); }

namespace {

void RaiseAll(const List<Ref<GameEvent>>& channels) {
  for (const Ref<GameEvent>& channel : channels) RaiseIfSet(channel);
}

}  // namespace

void GameEventRaiser::OnEnabled() { isJustEnabled = true; }

void GameEventRaiser::OnLateUpdate() {
  // The flag is cleared before the raise, so a response that disables this component still gets
  // the off channels raised.
  if (std::exchange(isJustEnabled, false)) RaiseAll(_eventOnEnable);
}

void GameEventRaiser::OnDisabled() {
  // A flag still set means the on channels were not raised yet.
  if (!isJustEnabled) RaiseAll(_eventOnDisable);
}

void GameEventRaiserWithCooldown::OnEnabled() {
  // With 10 minutes, a raise at 100 s blocks further ones until 700 s.
  if (isInitialized && Time::RealNow() < lastTrigerredTime + minutesBetweenAttempt * 60) return;
  isInitialized = true;
  RaiseAll(_eventOnEnable);
  lastTrigerredTime = Time::RealNow();
}

}  // namespace gearlock

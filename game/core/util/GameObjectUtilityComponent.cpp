/*
 * Runs wired events when its object is enabled, disabled or despawned, places copies of other
 * objects on enabling, and can destroy its object after a time. _enableAdvanceFeature gates all of
 * these, while Despawn() destroys in any case.
 */
#include "game/core/util/GameObjectUtilityComponent.h"

namespace gearlock {

DESCRIBE(GameObjectUtilityComponent) {
  FIELDS(_enableAdvanceFeature, _executableEvents, _onEnabledEvents, _onDisabledEvents, _onDespawningSelf, _autoDestroy,
         _autoDestroyTimer, _spawnedObjectOnEnable);
  OPERATIONS(Despawn, DespawnTarget, SetAutoDestroy, ResetOrientation, GameObjectActivate, GameObjectDeactivate,
             ExecuteEvents, DebugMessage);
}

void GameObjectUtilityComponent::OnEnabled() {
  // Each enabling starts the countdown anew.
  _timer = 0;
  if (!_enableAdvanceFeature) return;
  _onEnabledEvents();
  for (const Ref<SceneObject>& spawned : _spawnedObjectOnEnable)
    if (spawned) Copy(spawned, {.position = Position(), .rotation = Quaternion()});
}

void GameObjectUtilityComponent::OnUpdate() {
  if (!_enableAdvanceFeature || !_autoDestroy) return;
  _timer += Time::Delta();
  if (_timer > _autoDestroyTimer) Despawn();
}

void GameObjectUtilityComponent::OnDisabled() {
  if (_enableAdvanceFeature) _onDisabledEvents();
}

void GameObjectUtilityComponent::Despawn() {
  // Comes before the destruction, so listeners still find the object.
  if (_enableAdvanceFeature) _onDespawningSelf();
  Destroy(&GetObject());
}

// The time already counted stays: after 3 seconds, a new limit of 2 is passed at the next counted
// update.
void GameObjectUtilityComponent::SetAutoDestroy(bool isAuto, float newAutoDestroy) {
  _autoDestroy = isAuto;
  _autoDestroyTimer = newAutoDestroy;
}

void GameObjectUtilityComponent::ExecuteEvents() {
  if (_enableAdvanceFeature) _executableEvents();
}

void GameObjectUtilityComponent::AddListenerOnDisable(Callback<void()> act) {
  // Without this the listener would never be called. It also brings the other gated fields to
  // life, such as a wired auto-destroy.
  _enableAdvanceFeature = true;
  _onDisabledEvents.Add(std::move(act));
}

}  // namespace gearlock

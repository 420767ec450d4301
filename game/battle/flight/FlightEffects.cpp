/*
 * Copies effect templates next to or onto a projectile and, on the host, passes them to the relay
 * for the clients. Beside and On give null without a template, and the ShowClients methods accept
 * that null and do nothing.
 */
#include "game/battle/flight/FlightEffects.h"

#include "engine/object/CopyName.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

Ref<SceneObject> FlightEffects::Beside(const Ref<SceneObject>& effectTemplate, SceneObject& place) {
  return effectTemplate ? Copy(effectTemplate, {.parent = place.Parent(), .position = place.Position()}) : nullptr;
}

Ref<SceneObject> FlightEffects::On(const Ref<SceneObject>& effectTemplate, SceneObject& carrier) {
  return effectTemplate ? Copy(effectTemplate, {.parent = &carrier, .position = carrier.Position()}) : nullptr;
}

void FlightEffects::Flip(SceneObject& effect) {
  const Vector3 scale = effect.LocalScale();
  // Taking the absolute value first makes a second call harmless: an x scale of 2 or -2 becomes
  // -2.
  effect.SetLocalScale({-std::abs(scale.x), scale.y, scale.z});
}

void FlightEffects::ShowClients(const Ref<SceneObject>& effect, const Ref<SceneObject>& effectTemplate) {
  const auto relay = ProjectileMgrRPC::OnHost();
  // The effect is tested before the template is dereferenced, so an effect from Beside or On
  // implies a template.
  if (relay && effect) relay->SpawnVFXNetwork(effect, AssetStore::PathOf(*effectTemplate), false);
}

void FlightEffects::ShowClientsAsAura(const Ref<SceneObject>& effect) {
  const auto relay = ProjectileMgrRPC::OnHost();
  if (relay && effect) relay->SpawnVFXNetwork(effect, OriginalName(effect->Name()), true);
}

}  // namespace gearlock

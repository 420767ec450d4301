#include "game/battle/flight/FlightEffects.h"

#include "engine/object/CopyName.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/strip/TankUIBattleView.h"
#include "game/presentation/effects/ProjectileWeaknessEffect.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

constexpr Vector3 kInFront{0, 0, -0.01f};

Ref<SceneObject> FlightEffects::Beside(const Ref<SceneObject>& effectTemplate, SceneObject& place) {
  return effectTemplate ? Copy(effectTemplate, {.parent = place.Parent(), .position = place.Position()}) : nullptr;
}

Ref<SceneObject> FlightEffects::BesideForAll(const Ref<SceneObject>& effectTemplate, SceneObject& place) {
  const Ref<SceneObject> effect = Beside(effectTemplate, place);
  ShowClients(effect, effectTemplate);
  return effect;
}

Ref<SceneObject> FlightEffects::On(const Ref<SceneObject>& effectTemplate, SceneObject& carrier) {
  return effectTemplate ? Copy(effectTemplate, {.parent = &carrier, .position = carrier.Position()}) : nullptr;
}

void FlightEffects::Flip(SceneObject& effect) {
  const Vector3 scale = effect.LocalScale();
  effect.SetLocalScale({-std::abs(scale.x), scale.y, scale.z});
}

void FlightEffects::Clash(Vector3 place) {
  SpecialEffects::Impact(place + kInFront, 0.3f);
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCShotsClash(place);
}

void FlightEffects::TankHit(const Ref<SceneObject>& effectTemplate, Vector3 place) {
  if (!effectTemplate) return;
  SpecialEffects::SpawnGenericVFX(effectTemplate, place + kInFront, 0.2f, 2);
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCShotHitsTank(AssetStore::PathOf(*effectTemplate), place);
}

void FlightEffects::Outmatched(const Ref<SceneObject>& effectTemplate, Vector3 place, bool facesLeft, Color winner,
                               Color loser) {
  if (!effectTemplate || !effectTemplate->Find<ProjectileWeaknessEffect>() || !TankUIBattleView::instance) return;
  const auto effect = Copy(effectTemplate, {.parent = &TankUIBattleView::instance->GetObject(), .position = place});
  effect->SetLocalScale({facesLeft ? -1.0f : 1.0f, 1, 1});
  effect->Find<ProjectileWeaknessEffect>()->InitEffect(winner, loser);
  if (const auto relay = ProjectileMgrRPC::OnHost())
    relay->RPCShotIsOutmatched(AssetStore::PathOf(*effectTemplate), place, facesLeft, winner, loser);
}

void FlightEffects::ShowClients(const Ref<SceneObject>& effect, const Ref<SceneObject>& effectTemplate) {
  const auto relay = ProjectileMgrRPC::OnHost();
  if (relay && effect) relay->SpawnVFXNetwork(effect, AssetStore::PathOf(*effectTemplate), false);
}

void FlightEffects::ShowClientsAsAura(const Ref<SceneObject>& effect) {
  const auto relay = ProjectileMgrRPC::OnHost();
  if (relay && effect) relay->SpawnVFXNetwork(effect, OriginalName(effect->Name()), true);
}

}  // namespace gearlock

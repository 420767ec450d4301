/*
 * Turns requests for mirrors into spawned network objects that each listen to one object of the
 * host's scene. The spawn methods only queue a request; the late update works the queue off and
 * keeps the list of mirrors, by which it spots repeats. Things that happen once go another way, as
 * remote calls whose bodies act on the receiving peers. The cannon's aim is also sent on demand: a
 * newcomer's request sets a flag, and the next network tick answers it.
 */
#include "game/replication/ProjectileMgrRPC.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/battle/camera/CameraManager.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/input/Rumble.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/replication/SpawnForHost.h"
#include "game/replication/mirrors/MirroredLook.h"
#include "game/replication/mirrors/VFXSpawnerNetwork.h"
#include "game/stage/hazards/HazardInkManager.h"
#include "game/tank/cannon/ItemResourceConsumer.h"

namespace gearlock {

DESCRIBE(ProjectileMgrRPC) {
  FIELDS(NetworkProjectilePrefab, NetworkModPrefab, NetworkDamageNumberPrefab, NetworVfxPrefab, AmmoViewNetworkPrefab,
         VFX_Aura_List, VFX_MidAir_Line_List);
  OPERATIONS(SendDirectionCannon, SpawnNetworkMod);
  // The first role calls, the second is where the body runs. Only the newcomer's request goes from
  // a client to the host.
  REMOTE(RPCSendCanonShoot, Host, Clients);
  REMOTE(RPCSendCanonDirection, Host, Clients);
  REMOTE(RPCRequestCanonDirection, Clients, Host);
  REMOTE(RPCEffect, Host, Clients);
  REMOTE(RPCHazardInk, Host, Clients);
  REMOTE(RPCCameraShake, Host, Clients);
  REMOTE(RPCRumble, Host, Clients);
}

namespace {

// The comparison is exact, so an intake is found only if it stands at the very same coordinates on
// both peers. An intake that is elsewhere, or not there yet, simply misses the call.
List<Ref<ItemResourceConsumer>> IntakesAt(const Vector3& position) {
  auto intakes = SceneManager::FindAll<ItemResourceConsumer>();
  intakes.RemoveWhere([&](const auto& intake) { return intake->Position() != position; });
  return intakes;
}

}  // namespace

Ref<ProjectileMgrRPC> ProjectileMgrRPC::OnHost() {
  return Instance && Instance->HasStateAuthority() ? *Instance : nullptr;
}

void ProjectileMgrRPC::OnSpawned() {
  Instance = this;
  if (!HasStateAuthority()) RPCRequestCanonDirection();  // a newcomer has missed the calls so far
}

// Mirrors.

void ProjectileMgrRPC::SpawnAmmoViewNetwork(Ref<SceneObject> ObjToListen) {
  MirrorObject(ObjToListen, AmmoViewNetworkPrefab);
}

void ProjectileMgrRPC::SpawnProjectileNetwork(Ref<SceneObject> projectileToListen) {
  MirrorObject(projectileToListen, NetworkProjectilePrefab);
}

void ProjectileMgrRPC::SpawnTankDamageNetwork(Ref<SceneObject> ObjToListen) {
  MirrorObject(ObjToListen, NetworkDamageNumberPrefab);
}

void ProjectileMgrRPC::SpawnModNetwork(Ref<SceneObject> projectileToListen) {
  MirrorObject(projectileToListen, NetworkModPrefab);
}

void ProjectileMgrRPC::SpawnNetworkMod() {
  for (const auto& icon : SceneManager::FindAll<UIModIconOnBattleView>(true)) SpawnModNetwork(&icon->GetObject());
}

void ProjectileMgrRPC::SpawnVFXNetwork(Ref<SceneObject> ObjToListen, const std::string& path, bool Aura) {
  // An unknown aura name is dropped here, before anything is queued. Other paths are queued as
  // they are.
  if (Aura && !GetAuraVfx(path)) return LogInfo("VFXSpawner : VFX not found");
  _requests.Add({ObjToListen, NetworVfxPrefab, path, Aura});
}

void ProjectileMgrRPC::OnLateUpdate() {
  if (!HasStateAuthority() || _requests.IsEmpty()) return;
  // Mirrors that are gone leave the list first, so it doesn't grow through a long battle and they
  // can't count as listeners.
  _mirrors.RemoveWhere([](const Ref<ViewMirror>& mirror) { return !mirror; });
  // The queue is emptied before the loop starts. A request made while a mirror is being spawned
  // lands in the new queue and waits for the next frame, without disturbing this loop.
  for (const Request& wanted : std::exchange(_requests, {})) {
    // A pooled object can be handed out again before its mirror has seen it go back; that mirror then carries on.
    const auto listens = [&](const Ref<ViewMirror>& mirror) { return mirror && mirror->ListensTo(wanted.listened); };
    // The object may have been destroyed since it asked. A mirror joins the list before the next
    // request is looked at, so two requests for one object in the same frame are also caught here.
    if (!wanted.listened || _mirrors.Any(listens)) continue;
    // A failed spawn leaves an empty entry in the list. That is why the search above tests for
    // one, and the next round of cleaning takes it out.
    const Ref<ViewMirror> mirror =
        _mirrors.Add(SpawnForHost<ViewMirror>(wanted.mirrorTemplate, Runner()->LocalPlayer()));
    // The mirror of an effect must also know which effect to show and where to look it up, so it
    // is asked for first.
    if (const auto effect = mirror.As<VFXSpawnerNetwork>())
      effect->InitForHost(wanted.listened, wanted.effectPath, wanted.isAura);
    else if (mirror)
      mirror->InitForHost(wanted.listened);
  }
}

// Auras are searched before mid-air lines, so the former win if a name is in both. Empty slots in
// the lists are passed over.
Ref<SceneObject> ProjectileMgrRPC::GetAuraVfx(const std::string& name) const {
  for (const auto* effects : {&VFX_Aura_List, &VFX_MidAir_Line_List})
    for (const Ref<SceneObject>& effect : *effects)
      if (effect && effect->Name() == name) return effect;
  return {};
}

/// The path comes from another peer, who could name a lesson or the save of a guest.
Ref<SceneObject> ProjectileMgrRPC::FindVfx(const std::string& path) {
  const auto found = AssetStore::Load<SceneObject>(path);
  return found && (path.starts_with("VFX/") || found->Find<MirroredLook>()) ? found : nullptr;
}

// What happens once.

void ProjectileMgrRPC::RPCRequestCanonDirection() {
  REMOTE_CALL(RPCRequestCanonDirection);
  _owesDirections = true;
}

/// However often it was asked for: the answer goes to everybody.
void ProjectileMgrRPC::OnNetworkTick() {
  if (std::exchange(_owesDirections, false)) SendDirectionCannon();
}

void ProjectileMgrRPC::SendDirectionCannon() {
  // One call for each intake, with its position, by which the receiver picks out its own.
  for (const auto& intake : SceneManager::FindAll<ItemResourceConsumer>())
    RPCSendCanonDirection(intake->GetAimDirectionInt(), intake->Position());
}

void ProjectileMgrRPC::RPCSendCanonShoot(Vector3 cannonPos) {
  REMOTE_CALL(RPCSendCanonShoot, cannonPos);
  for (const auto& intake : IntakesAt(cannonPos)) intake->AnimShoot();
}

void ProjectileMgrRPC::RPCSendCanonDirection(int direction, Vector3 cannonPos) {
  REMOTE_CALL(RPCSendCanonDirection, direction, cannonPos);
  for (const auto& intake : IntakesAt(cannonPos)) intake->FollowHostAim(direction);
}

void ProjectileMgrRPC::RPCEffect(int index, Vector3 place, float scale) {
  REMOTE_CALL(RPCEffect, index, place, scale);
  SpecialEffects::ShowFromHost(index, place, scale);
}

void ProjectileMgrRPC::RPCHazardInk() {
  REMOTE_CALL(RPCHazardInk);
  if (const auto ink = SceneManager::FindFirst<HazardInkManager>()) ink->EmitEffect();
}

void ProjectileMgrRPC::RPCCameraShake(float trauma) {
  REMOTE_CALL(RPCCameraShake, trauma);
  if (const auto cameras = SceneManager::FindFirst<CameraManager>()) cameras->AddTraumaFromRPC(trauma);
}

void ProjectileMgrRPC::RPCRumble(float level, float duration) {
  REMOTE_CALL(RPCRumble, level, duration);
  Rumble::Vibrate(level, duration);
}

}  // namespace gearlock

#include "game/replication/ProjectileMgrRPC.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/presentation/camera/CameraManager.h"
#include "game/tank/cannon/ItemResourceConsumer.h"

namespace gearlock {

DESCRIBE(ProjectileMgrRPC) {
  FIELDS(NetworVfxPrefab, AmmoViewNetworkPrefab, VFX_Aura_List, VFX_MidAir_Line_List);
  OPERATIONS(SendDirectionCannon);
  REMOTE(RPCSendCanonShoot, Host, Clients);
  REMOTE(RPCSendCanonDirection, Host, Clients);
  REMOTE(RPCCameraShake, Host, Clients);
}

Ref<ProjectileMgrRPC> ProjectileMgrRPC::OnHost() {
  return Instance && Instance->HasStateAuthority() ? *Instance : nullptr;
}

Ref<IViewMirror> ProjectileMgrRPC::SpawnMirror(const Ref<SceneObject>& mirrorTemplate) {
  if (!mirrorTemplate) return {};
  const Ref<NetworkObject> mirror = Runner()->Spawn(mirrorTemplate, {}, {}, Runner()->LocalPlayer());
  return mirror ? mirror->Find<IViewMirror>() : nullptr;
}

void ProjectileMgrRPC::SpawnAmmoViewNetwork(Ref<SceneObject> ObjToListen) {
  if (const Ref<IViewMirror> mirror = SpawnMirror(AmmoViewNetworkPrefab)) mirror->InitForHost(ObjToListen);
}

void ProjectileMgrRPC::SpawnVFXNetwork(Ref<SceneObject> ObjToListen, const std::string& path, bool Aura) {
  if (Aura && !GetAuraVfx(path)) return LogInfo("VFXSpawner : VFX not found");
  if (const Ref<IViewMirror> mirror = SpawnMirror(NetworVfxPrefab)) {
    mirror->SetEffect(path, Aura);
    mirror->InitForHost(ObjToListen);
  }
}

Ref<SceneObject> ProjectileMgrRPC::GetAuraVfx(const std::string& name) const {
  for (const auto* effects : {&VFX_Aura_List, &VFX_MidAir_Line_List})
    for (const Ref<SceneObject>& effect : *effects)
      if (effect && effect->Name() == name) return effect;
  return {};
}

void ProjectileMgrRPC::SendDirectionCannon() {
  for (const auto& intake : SceneManager::FindAll<ItemResourceConsumer>())
    RPCSendCanonDirection(intake->GetAimDirectionInt(), intake->Position());
}

void ProjectileMgrRPC::RPCSendCanonShoot(Vector3 cannonPos) {
  REMOTE_CALL(RPCSendCanonShoot, cannonPos);
  for (const auto& intake : IntakesAt(cannonPos)) intake->AnimShoot();
}

void ProjectileMgrRPC::RPCSendCanonDirection(int direction, Vector3 cannonPos) {
  REMOTE_CALL(RPCSendCanonDirection, direction, cannonPos);
  for (const auto& intake : IntakesAt(cannonPos)) intake->SetAimDirection(direction);
}

void ProjectileMgrRPC::RPCCameraShake(float trauma) {
  REMOTE_CALL(RPCCameraShake, trauma);
  if (const auto cameras = SceneManager::FindFirst<CameraManager>()) cameras->AddTraumaFromRPC(trauma);
}

List<Ref<ItemResourceConsumer>> ProjectileMgrRPC::IntakesAt(Vector3 position) {
  auto intakes = SceneManager::FindAll<ItemResourceConsumer>();
  intakes.RemoveWhere([&](const Ref<ItemResourceConsumer>& intake) { return intake->Position() != position; });
  return intakes;
}

}  // namespace gearlock

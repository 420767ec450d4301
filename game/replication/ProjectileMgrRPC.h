#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class ViewMirror;

/// Through this the host shows its short-lived objects and the cannon's doings to the clients.
class ProjectileMgrRPC : public NetworkBehaviour {
  ENGINE_CLASS(ProjectileMgrRPC, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<ProjectileMgrRPC>> Instance;
  /// The relay on the host of a session; none on every other peer and without one.
  static Ref<ProjectileMgrRPC> OnHost();

  // An object gets one mirror, however often it asks: late in the frame, when it has been put in its place.
  void SpawnAmmoViewNetwork(Ref<SceneObject> ObjToListen);
  void SpawnProjectileNetwork(Ref<SceneObject> projectileToListen);
  void SpawnTankDamageNetwork(Ref<SceneObject> ObjToListen);
  void SpawnModNetwork(Ref<SceneObject> projectileToListen);
  /// For all modifier icons of the scene.
  void SpawnNetworkMod();
  /// `path` is that of a template, or for an aura a name in the two lists.
  void SpawnVFXNetwork(Ref<SceneObject> ObjToListen, const std::string& path, bool Aura);
  Ref<SceneObject> GetAuraVfx(const std::string& name) const;
  /// Only what lies in `VFX` or has a `MirroredLook`: guests copy nothing else at a host's word.
  static Ref<SceneObject> FindVfx(const std::string& path);

  // Intakes are known by their position.
  void SendDirectionCannon();
  void RPCSendCanonShoot(Vector3 cannonPos);
  void RPCSendCanonDirection(int direction, Vector3 cannonPos);

  void RPCEffect(int index, Vector3 place, float scale);
  void RPCHazardInk();
  void RPCCameraShake(float trauma);
  void RPCRumble(float level, float duration);

 private:
  using Mirrors = List<Ref<ViewMirror>>;

  void OnSpawned() override;
  void OnLateUpdate() override;
  void OnNetworkTick() override;
  void RPCRequestCanonDirection();
  void MirrorObject(const Ref<SceneObject>& listened, const Ref<SceneObject>& mirrorTemplate) {
    _requests.Add({listened, mirrorTemplate});
  }

  Ref<SceneObject> NetworkProjectilePrefab, NetworkModPrefab, NetworkDamageNumberPrefab, NetworVfxPrefab,
      AmmoViewNetworkPrefab;
  List<Ref<SceneObject>> VFX_Aura_List, VFX_MidAir_Line_List;

  struct Request {
    Ref<SceneObject> listened, mirrorTemplate;
    std::string effectPath;  // of an effect
    bool isAura = false;
  };
  List<Request> _requests;
  Mirrors _mirrors;
  bool _owesDirections = false;
};

}  // namespace gearlock

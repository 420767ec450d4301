#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceConsumer;

/// The component of a spawned mirror that the host binds to the object which clients are to see.
class IViewMirror {
 public:
  virtual ~IViewMirror() = default;
  virtual void InitForHost(Ref<SceneObject> listened) = 0;
  /// Before that, for effects: clients make theirs from an asset path, or from the name of one of the relay's auras.
  virtual void SetEffect(const std::string& path, bool isAura) {}
};

/// Through this the host shows its short-lived objects and the cannon's doings to the clients.
class ProjectileMgrRPC : public NetworkBehaviour {
  ENGINE_CLASS(ProjectileMgrRPC, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<ProjectileMgrRPC>> Instance;
  /// The relay on the host of a session; none on every other peer and without one.
  static Ref<ProjectileMgrRPC> OnHost();

  void SpawnAmmoViewNetwork(Ref<SceneObject> ObjToListen);
  void SpawnVFXNetwork(Ref<SceneObject> ObjToListen, const std::string& path, bool Aura);
  Ref<SceneObject> GetAuraVfx(const std::string& name) const;

  // Intakes are known by their position.
  void SendDirectionCannon();
  void RPCSendCanonShoot(Vector3 cannonPos);
  void RPCSendCanonDirection(int direction, Vector3 cannonPos);

  void RPCCameraShake(float trauma);

 private:
  void OnSpawned() override { Instance = this; }
  Ref<IViewMirror> SpawnMirror(const Ref<SceneObject>& mirrorTemplate);
  static List<Ref<ItemResourceConsumer>> IntakesAt(Vector3 position);

  Ref<SceneObject> NetworVfxPrefab, AmmoViewNetworkPrefab;
  List<Ref<SceneObject>> VFX_Aura_List, VFX_MidAir_Line_List;
};

}  // namespace gearlock

#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class ParticleSystem;
class Sprite;
class SpriteRenderer;
class TrailRenderer;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GrabableComponent;
class ItemResourceInstanceData;
class ProjectileScrapSet;
class TileEffector;

/// A piece of scrap in one of four colours. Its template wires the reactions to its own grab and flight events.
class ProjectileScrapController : public NetworkBehaviour, public IDamageSource {
  ENGINE_CLASS(ProjectileScrapController, NetworkBehaviour)

 public:
  static constexpr int kTypeCount = 4;
  static constexpr int MAX_SCRAP_COUNT_LIMIT = 25;  // a further piece removes itself

  ProjectileScrapController();
  ~ProjectileScrapController() override;

  static Ref<ProjectileScrapController> GetScrapPrefab();
  /// A new piece of a template on every peer, ready to be tossed; `parent` counts only without a session. A negative
  /// type picks one that the recipes need. None on a client, and when the limit is reached.
  static Ref<ProjectileScrapController> Spawn(const Ref<ProjectileScrapController>& scrapTemplate,
                                              const Vector3& position, int scrapType = -1,
                                              const Ref<SceneObject>& parent = {});
  /// A copy on this peer alone, standing for an enemy's item.
  static Ref<ProjectileScrapController> InstantiateScrap(Shared<ItemResourceInstanceData> instanceLocked);
  void Init(Shared<ItemResourceInstanceData> instanceLocked);

  /// Without a session it runs when the piece is enabled; in one when the host has sent the type.
  void InitScrap();
  void RPC_SetNetworkedScrapType(int scrapType);
  /// In a session, chooses a type that the recipes need.
  int GetScrapTypeWhenMinus();

  /// -1 while none is chosen.
  int ScrapType() const { return _scrapType; }
  Ref<SpriteRenderer> Picture() const { return scrapSprite; }
  /// A number that names no colour changes nothing.
  void SetScrapType(int scrapType);
  void ApplyScrapVisuals();
  Color GetCurrentVariationColor() const;
  const List<Ref<Sprite>>& ScrapImages() const { return variationSprites; }
  Ref<GrabableComponent> compGrabable() const;

  void OnScrapCarried();
  void OnScrapDropped();
  void OnScrapAirborne();
  void OnScrapLanded();
  void ConveyorDamageOnLanding();
  void CheckAndAddTileEffector();
  void ClearEffectors();
  /// Bounces off to a cell without scrap.
  void GetTossed();
  void SpawnToRandomPos(float optimalDistance);

  // For enemies that steal scrap.
  void Hide(bool isHidden);
  bool IsValidAsTarget();

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnSpawned() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  /// Not a remote call: takes on the type that the host has sent.
  void RPC_BroadcastNetworkedScrapType();
  void FollowHostHiding();
  int ChooseUsefulType() const;
  void Join(const Ref<ProjectileScrapSet>& set);
  void LeaveSets();
  void Absorbed();

  Ref<ProjectileScrapSet> activeScrapSet, heldScrapSet, onGroundScrapSet;
  Ref<ParticleSystem> onCarryParticle;
  Ref<SpriteRenderer> scrapSprite, midairSprite;
  Ref<TrailRenderer> midairTrail;
  List<Ref<Sprite>> variationSprites;  // by type
  List<Color> variationColors;
  Ref<GameEvent> _scrapSpawnedEvent;
  int _scrapType = -1;

  Replicated<int> NetworkedScrapType{-1};
  Replicated<bool> _isHidden;
  Shared<ItemResourceInstanceData> _enemyItemProjectile;
  List<Ref<TileEffector>> currentEffectors;
};

}  // namespace gearlock

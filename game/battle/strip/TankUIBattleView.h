#pragma once
#include "game/battle/strip/UITankProjectileModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
class Camera;
class Collider2D;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class ItemResourceData;
class ItemResourceInstanceData;

/// The strip between the two tanks. It turns shots into flying projectiles, which are its children, and clears them
/// away. Firing gives none on a client, before EnterUI and after CloseUI.
class TankUIBattleView : public View<UITankProjectileModel> {
  ENGINE_CLASS(TankUIBattleView, BaseView)

 public:
  using Projectile = Ref<TankProjectileMidAirView>;
  using Shot = Shared<ItemResourceInstanceData>;

  static inline GameLocal<Ref<TankUIBattleView>> instance;

  /// With the model that content has given it.
  void Init() { Init(_model); }
  void Init(Shared<UITankProjectileModel> model) { Bind(model); }
  void Invalidate() override;

  void EnterUI();
  void AnnouncerReady();
  void AnnouncerFight();
  void CloseUI();
  void SetCollider(bool active);
  void OpenProjectileManager();
  void CloseProjectileManager();

  void AllyTankFire(Shot data) { GenericTankFire(data, false); }
  void EnemyTankFire(Shot data) { GenericTankFire(data, true); }
  Projectile GenericTankFire(Shot data, bool isFromEnemy);
  /// Level with the source, for its side. A `spawnPosition` of 0 or 1 names the bottom or the top lane outright.
  Projectile SpawnItem(Projectile spawnSource, Ref<ItemResourceData> spawnedItem, bool isSpawnOnTheSameLane,
                       int spawnPosition);
  Projectile DuplicateItem(Projectile duplicatedItem, bool isSpawnOnTheSameLane);

  /// Breaks everything in the air.
  void OnEnemyTankStomp();
  void DestroyMidAirItems(Projectile tp);
  /// Pays for the players' projectiles, and removes all.
  void CleanUp();
  void ConvertAllFriendlyProjectileIntoGold();
  void ShowAllProjectileInfo(bool show);

  // For a place from (0, 0), the bottom lane at the players' tank, to (1, 1).
  static Vector3 GetProjectileLocalPosition(Vector2 dataPosition, const Ref<RectVariable>& projectileArea);
  Vector3 GetProjectileWorldPosition(Vector2 dataPosition, const Ref<RectVariable>& projectileArea) const;

 private:
  void PostAwake() override { instance = this; }
  void OnEnabled() override;
  Projectile CreateMidAirGameObject(bool isFromEnemy, Shot data, Vector2 position, int splitCount);
  void CheckIfWeaknessShouldBeShown();

  Shared<UITankProjectileModel> _model;
  Ref<engine::Camera> Camera;
  // The rest is optional.
  Ref<Animator> _allyAnimator, _enemyAnimator, _middleAnimator;
  Ref<Collider2D> _allyCollider, _enemyCollider;
  Ref<AtlasPicker> _allyBackground, _enemyBackground;

  bool _uiShown = false, _battleStarted = false;
};

}  // namespace gearlock

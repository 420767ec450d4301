#pragma once
#include "game/tank/belts/IItemResourceHandler.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class BoolVariable;
class GameEventTankShoot;
class ItemResourceInstanceData;
class SkidMark;

/// The cannon's intake: swallows each projectile that enters its trigger and fires it. Peers know an intake by its
/// position, so it must not move.
class ItemResourceConsumer : public IItemResourceHandler {
  ENGINE_CLASS(ItemResourceConsumer, IItemResourceHandler)

 public:
  void AddItemResources(Ref<ItemResourceView> item) override;
  /// What a shot looks like, on every peer.
  void AnimShoot();
  void SpawnScrapAfterShooting(Shared<ItemResourceInstanceData> instance);

  // Directions: 0 up, 1 down.
  static Ref<BoolVariable> TankAimUpVariable();
  static int GetDirectionInt(bool isAimUp) { return isAimUp ? 0 : 1; }
  bool IsCurrentlyAimingUp() const;
  int Direction() const { return GetDirectionInt(IsCurrentlyAimingUp()); }
  /// The direction that it shows.
  int GetAimDirectionInt() const;
  void SetAimDirection(int direction);
  void SetNewDirection() { SetAimDirection(Direction()); }
  void OnAimChange();
  /// On a client: takes the direction of the host's intake, and with it the cannon's aim, which the lever shows.
  void FollowHostAim(int direction);

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;

  Routine Swallow(Ref<ItemResourceView> item);
  void Shoot(Ref<ItemResourceView> item);

  Ref<Animator> animator;
  List<Ref<SceneObject>> tankNozzle;
  bool _isDirectionInveresed = false;  // shoots against the cannon's aim
  Ref<SkidMark> skidMark;
  Ref<ParticleSystem> _muzzleEffectPrefab;
  Ref<GameEventTankShoot> eventAllyTankShoot;

  List<Ref<ParticleSystem>> muzzleEffectInstance;
};

}  // namespace gearlock

#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/RuntimeSet.h"

namespace engine {
class Image;
}

namespace gearlock {

class AnimationHelper;
class AtlasPicker;
class EnemyBehaviour;
class GameEvent;
class TankData;

/// A boarder that counts down to the enemy tank's special attack. Destroying the last one cancels the attack.
class SpecialAttackDroneController : public Component {
  ENGINE_CLASS(SpecialAttackDroneController, Component)

 public:
  static inline GameLocal<bool> IsSpecialAttackOn;

  /// Counts once in each life of the drone.
  void Initialize(Ref<AtlasPicker> tankBodySprite, const std::string& projectileName, float duration, int droneHealth,
                  float movementSpeed);
  /// The picture of the tank in that slot, which a drone wears as its badge.
  static Ref<AtlasPicker> BodyOf(const TankData& slot);
  void Wear(Ref<AtlasPicker> tankBodySprite);
  /// It stomps, and then dies.
  void Suicide();
  /// At the "angryStomp" event of its animation.
  void TankDestroyed();
  Ref<Image> SpecialCounterUIBar() const { return specialCounterUIBar; }
  /// The picture of the shot that it brings. Empty when it announces a stomp.
  std::string Shot() const;
  void ShowShot(const std::string& projectileName);

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override { Leave(); }
  void OnUpdate() override;
  /// When it is beaten: until its body is gone the attack could still come.
  void Leave();

  Ref<EnemyBehaviour> enemyBehaviour;
  Ref<AnimationHelper> animationHelper;
  Ref<Image> specialCounterUIBar;
  Ref<AtlasPicker> bodySpriteRenderer, projectileSpritePicker;
  Ref<GameEvent> eventDroneSpawn, eventDroneSpawnFinish, eventDroneStartAttack, eventDroneDestroyed;
  Ref<GameEvent> eventAllDroneDestroyed, eventSpecialAttackCanceled;

  bool _initialized = false, _stomping = false;
  float _specialAttackDuration = 0, _specialAttackCounter = 0;
};

class SpecialAttackDroneSet : public RuntimeSet<Ref<SpecialAttackDroneController>> {
  ENGINE_CLASS(SpecialAttackDroneSet, RuntimeSet)

 public:
  ASSET(SpecialAttackDroneSet, GetActiveDroneSet, "Variable/Tank Battle/SpADrone_Active");
};

}  // namespace gearlock

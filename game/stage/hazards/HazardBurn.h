#pragma once
#include "game/gameplay/grab/IRepairable.h"
#include "game/tank/tiles/TileEffector.h"

namespace gearlock {

class ChannelableComponent;
class ColliderHelper;
class GameEvent;

/// A burning floor tile. It hurts whoever steps on it, and goes out by repair or under a belt.
class HazardBurn : public TileEffector, public IRepairable {
  ENGINE_CLASS(HazardBurn, TileEffector)

 public:
  void SetPosition(Vector2Int cell);
  Vector2Int Cell() const { return gridPosition; }
  bool IsBurning() const { return isBurnActive; }
  /// Only to be seen.
  void Explode();

  void OnFixed(Callback<void()> onFixFinished);
  void Extenguish();
  void OnBattleFinished() { Extenguish(); }
  void FinishRepair() override { Extenguish(); }
  void OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) override;
  void OnPlayerEnterFixArea(Ref<SceneObject> player);
  void OnPlayerLeaveFixArea(Ref<SceneObject> player);

  void SetOnExtinguished(Callback<void()> listener) { onExtinguished += listener; }
  void SetOnOverrideByConveyor(Callback<void()> listener) { onOverrideByConveyor = std::move(listener); }

 private:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void Scorch(Collider& other);

  std::string _debuffID = "Burn";
  Ref<SceneObject> effectOnExtinguished, effectOnExplode;
  int burnHazardDamage = 4;
  float repairTime = 1;  // seconds
  Ref<SceneObject> _burnSoundFixingGO;
  Ref<GameEvent> _onFixingFinished;
  Ref<ColliderHelper> _colliderHelper;  // the flames

  Ref<ChannelableComponent> channelable;
  bool isBurnActive = true;
  Vector2Int gridPosition;
  Callback<void()> onOverrideByConveyor;
  Chain<void()> onExtinguished;
};

}  // namespace gearlock

#pragma once
#include "game/worldmap/events/WorldMapEventView.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace engine {
class Collider;
class QuestIndicator;
class WorldLabel;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class TankController;
class WorldMapTankInfoListener;

/// An enemy tank, below the signs of what it drops.
class WorldMapEnemyEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapEnemyEventView, WorldMapEventView)

 public:
  void Invalidate() override;
  void Execute(Callback<void()> onComplete) override;
  void DoneAnimation(Callback<void()> onComplete) override;

  Shared<WorldMapEnemyEventModel> Enemy() const { return Model().As<WorldMapEnemyEventModel>(); }
  /// The signs of what it drops.
  const List<Ref<AtlasPicker>>& Drops() const { return _activeDrops; }

 private:
  void OnEnabled() override;
  void OnTriggerEntered(Collider& other) override;
  void ShowWaiting(const WorldMapEnemyEventModel& enemy);
  void ShowDrops(const WorldMapEnemyEventModel& enemy);
  void ShowBeaten();
  Routine Fidget();

  Ref<TankController> _tankController;
  Ref<WorldMapTankInfoListener> _tankInfoListener;
  Ref<Collider> _bossArea;  // on this object
  Ref<QuestIndicator> _indicatorManager;
  Ref<AtlasPicker> _dropAtlas;  // copied for each drop
  float _dropXDistance = 4;
  Ref<WorldLabel> _levelModifierText;  // optional, for developers
  float _minFidgetingCooldown = 4, _maxFidgetingCooldown = 9;

  List<Ref<AtlasPicker>> _activeDrops;
};

}  // namespace gearlock

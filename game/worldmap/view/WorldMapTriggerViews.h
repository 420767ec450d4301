#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Collider;
}  // namespace engine

namespace gearlock {

class GameEvent;

// What answers when the players' tank drives through it.

/// Marks the collider of the players' tank.
class WorldMapTankTriggerView : public BaseView {
  ENGINE_CLASS(WorldMapTankTriggerView, BaseView)
};

class WorldMapTriggeredAreaView : public BaseView {
  ENGINE_CLASS(WorldMapTriggeredAreaView, BaseView)

 public:
  void Setup(Ref<GameEvent> triggeredEvent, float radius);

 private:
  void OnTriggerEntered(Collider& other) override;

  Ref<GameEvent> _triggeredEvent;
};

/// Plays one of its actions, each time.
class WorldMapDecorationAnimatorView : public BaseView {
  ENGINE_CLASS(WorldMapDecorationAnimatorView, BaseView)

  void OnTriggerEntered(Collider& other) override;

  Vector2Int ActionRange;  // of the animator's "Action", both ends included
};

/// May let something out, the first time.
class WorldMapDecorationPrefabView : public BaseView {
  ENGINE_CLASS(WorldMapDecorationPrefabView, BaseView)

  void OnTriggerEntered(Collider& other) override;

  float _chance = 0;  // percent
  std::string _prefabPath;
  bool _passed = false;
};

}  // namespace gearlock

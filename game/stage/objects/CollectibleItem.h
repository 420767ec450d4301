#pragma once
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;
class GameEvent;

/// Spins and bobs until a hero or a collector picks it up.
class CollectibleItem : public Component {
  ENGINE_CLASS(CollectibleItem, Component)

 public:
  void Collected();

  float pointValue = 0;

 private:
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;

  Ref<SceneObject> visual;
};

/// Counts the collectibles that it touches into a score.
class CollectibleCollector : public Component {
  ENGINE_CLASS(CollectibleCollector, Component)

  void OnTriggerEntered(Collider& other) override;

  Ref<FloatVariable> playerScore;
  Ref<GameEvent> collectibleCollected;
};

}  // namespace gearlock

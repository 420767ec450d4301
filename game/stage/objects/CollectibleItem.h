#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;
class GameEvent;

/// Spins and bobs until a hero or a collector picks it up. In a session it goes when the host has seen that.
class CollectibleItem : public NetworkBehaviour {
  ENGINE_CLASS(CollectibleItem, NetworkBehaviour)

 public:
  void Collected();
  /// Collected, and counted by every peer.
  void RPCCount();

  float pointValue = 0;

 private:
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;

  Ref<SceneObject> visual;
};

/// Counts the collectibles that it touches into a score.
class CollectibleCollector : public Component {
  ENGINE_CLASS(CollectibleCollector, Component)

 public:
  void Count(float points);

 private:
  void OnTriggerEntered(Collider& other) override;

  Ref<FloatVariable> playerScore;
  Ref<GameEvent> collectibleCollected;
};

}  // namespace gearlock

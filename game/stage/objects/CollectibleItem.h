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
  /// Collected, and counted by every peer, also by those who come to its room later.
  void Take();

  float pointValue = 0;

 private:
  void OnStart() override;
  void OnSpawned() override { FollowHost(); }
  void OnTriggerEntered(Collider& other) override;
  void FollowHost();

  Ref<SceneObject> visual;
  Replicated<bool> IsTaken;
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

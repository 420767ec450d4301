#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace engine {
class Animator;
}

namespace gearlock {

class GrabableAbsorber;

/// One of several recyclers, of which one at a time works. The host decides which.
class RecycletronMover : public NetworkBehaviour {
  ENGINE_CLASS(RecycletronMover, NetworkBehaviour)

 public:
  /// Empty on a client.
  static inline GameLocal<List<Ref<RecycletronMover>>> activeRecycletronMover;

  /// Every few calls another one takes over. Only the manager among them answers.
  void ActivateRandomRecyclertron();
  void SetRecyclertronActive(bool isOn);
  bool IsWorking() const { return isCurrentlyActive; }

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnSpawned() override { OnHostChose(); }
  void OnDisabled() override;
  bool IsManager() const;
  void OnHostChose();
  void Show();

  Ref<GrabableAbsorber> recyclertron;
  Ref<Animator> _animator;
  int maxCraftBeforeMove = 3;

  bool isCurrentlyActive = false;
  Replicated<bool> _isActiveOnHost;
  int moveCounter = 0;  // calls until the next move
};

}  // namespace gearlock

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
  void OnUpdate() override;
  void OnDisabled() override;
  bool IsManager() const;
  void MoveOnceFed();
  void MoveOn();
  static Ref<RecycletronMover> DrawNext();
  void WarnBeforeLast();
  /// A lid that trembles warns of it, and its arrow shows where the next one opens. No way: this one stays open.
  void SetWayToNext(const Vector3& way);
  void OnHostChose();
  void Show();

  Ref<GrabableAbsorber> recyclertron;
  Ref<Animator> _animator;
  Ref<SceneObject> _lid;  // its arrow points to the open one, or from there to the next
  int maxCraftBeforeMove = 3;

  bool isCurrentlyActive = false;
  Replicated<bool> _isActiveOnHost;
  Replicated<Vector3> _wayToNextOnHost;
  Ref<RecycletronMover> _next;  // known to the manager
  int moveCounter = 0;          // calls until the next move
  std::optional<double> _dueSince;
  double _movedAt = 0;
};

}  // namespace gearlock

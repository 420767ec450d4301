#pragma once
#include "game/gameplay/grab/GrabInteractible.h"
#include "game/gameplay/grab/GrabableType.h"

namespace engine {
class NavMeshAgent;
class Rigidbody;
}  // namespace engine

namespace gearlock {

class HelpingHandComponent;
class IDamageSource;
class ItemGrabber;

/// An item that lies on the floor, is held, or flies. Only the host, or a game without a session, moves it.
class GrabableComponent : public GrabInteractible {
  ENGINE_CLASS(GrabableComponent, GrabInteractible)

 public:
  void Grab(Ref<ItemGrabber> grabber);
  /// Lets go; the caller follows it up with a flight or a placement.
  void Drop();
  void Rotate(int direction) { _onRotate(direction); }
  /// A machine has taken it: it leaves the game on every peer.
  void Absorbed();
  virtual bool IsHelpinghandableNow(Ref<HelpingHandComponent> actor) { return true; }
  virtual void GetCarried(Ref<SceneObject> targetPosition);

  bool IsAllowToToss() const;
  void TossToPosition(Vector3 target);
  void ForceTossToPosition(Vector3 target);
  void TossForward(Vector2 direction);
  /// Onto a free cell nearby; without one it stays.
  void TossToRandomPositon(float optimumMaxDistance) { TossToRandomPositon2({}, optimumMaxDistance); }
  void TossToRandomPositon(const List<Vector2Int>& exception, float optimumMaxDistance) {
    TossToRandomPositon2(exception, optimumMaxDistance);
  }
  /// The same, giving the chosen position; zero when there is none.
  Vector3 TossToRandomPositon2(float optimumMaxDistance) { return TossToRandomPositon2({}, optimumMaxDistance); }
  Vector3 TossToRandomPositon2(const List<Vector2Int>& exception, float optimumMaxDistance);

  /// The items that lie on the cell around a position.
  static List<Ref<GrabableComponent>> GetGrabablesOnPosition(const Vector3& position,
                                                             const Ref<GrabableComponent>& exception);
  bool IsDamagingOnLanding(const Vector3& position, const Ref<IDamageSource>& source);
  /// Hurts what stands on that cell, except the item itself and who threw it.
  void ObjectDamageOnLanding(const Vector3& position, int damageDealt, const Ref<IDamageSource>& source);

  Ref<GrabableType> GetGrabableType() const { return _grabableType; }
  /// The last grabber is remembered after a drop.
  Ref<ItemGrabber> GetCurrentGrabber() const { return _lastGrabber; }
  Ref<ItemGrabber> GetLastGrabber() const { return _lastGrabber; }
  Ref<SceneObject> GetTransform() const { return &GetObject(); }
  Vector3 GetVelocity() const;
  /// A harmful item is never caught.
  bool IsHarmful() const { return isHarmful; }
  void SetHarmful(bool harmful) { isHarmful = harmful; }
  bool airborne() const;
  /// Joins or leaves the set of items that lie on the floor. A disabled item is never in it.
  void SetOnFloor(bool isOnFloor);

  // Each listener is kept once.
  void SetOnAbsorbed(Callback<void()> listener) { onAbsorbed.AddOnce(listener); }
  void RemoveOnAbsorbed(Callback<void()> listener) { onAbsorbed.Remove(listener); }
  void SetOnGrab(Callback<void()> listener) { onGrabbed.AddOnce(listener); }
  void RemoveOnGrab(Callback<void()> listener) { onGrabbed.Remove(listener); }
  void SetOnDrop(Callback<void()> listener) { onDropped.AddOnce(listener); }
  void SetOnCarry(Callback<void()> listener) { onCarried.AddOnce(listener); }
  void SetOnDestroy(Callback<void()> listener) { onDestroy.AddOnce(listener); }

  void RPC_RequestAbsorb();
  void RPC_BroadcastAbsorb(bool isAbsorbed_);

  int weight = 0;  // a landing item pushes away those that are no heavier
  WiredEvent<> onGrabbed, onCarried, onDropped, onDestroy, onAbsorbed;
  Ref<Rigidbody> rb;
  Ref<SceneObject> knockbackVFX;
  bool isAbsorbed = false;  // while its absorption is being announced

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnCollisionBegan(const Collision& collision) override;

 private:
  void SetColliders(bool enabled);
  void StopAgent();
  template <class Target>
  List<Ref<Target>> TargetsOfLanding(const Vector3& position) const;

  Ref<GrabableType> _grabableType;
  bool isHarmful = false;
  WiredEvent<int> _onRotate;

  Ref<NavMeshAgent> _agent;
  Ref<ItemGrabber> _lastGrabber;
};

}  // namespace gearlock

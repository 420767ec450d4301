#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ChannelableComponent;
class CharacterView;
class GrabableComponent;
class GrabInteractible;

/// How a hero picks up, turns, puts down, slams and repairs.
///
/// The host decides about what all can take. A client asks and waits for the answer, which every peer applies.
class CharacterHands : public Record {
 public:
  explicit CharacterHands(Ref<CharacterView> hero) : _hero(hero) {}

  bool IsHoldingItem() const;
  List<Ref<Collider>> GetColliderInFront() const;
  List<Ref<Collider>> GetColliderNearby() const;
  List<Ref<GrabInteractible>> GetGrabableInFront() const;
  /// What a grab would take: of those in front with the highest priority, the nearest.
  Ref<GrabInteractible> GetNearestGrabable() const;
  /// Hands also fill and empty behind the state machine's back: by a hit that doesn't stagger, or by a late answer.
  void MatchState();

  // On the host, or without a session.
  void GrabNearestItem(Ref<GrabableComponent> item);
  void DropItemAtPositionNetwork(Vector3 dropPosition);
  // The host's answers.
  void OnGrabResultReceived(bool isGrabSuccess);
  void DropItemFailNetwork();
  void DropItemSuccessetwork();
  /// On a client: holds what the host has put below the networked carry parent, and nothing else.
  void MatchHandsToHost();

  void RotateCarry(int turn);
  /// It flies to a cell nearby.
  void LoseHeldItem();
  void ThrowHeldItemTo(Vector3 position);
  void TryDealSlamDamageAt(Vector3 position);
  void SlamDunkTo(Vector3 targetPosition);

  // What the hero's states run.
  Routine Grab();
  Routine Drop();
  Routine FailDrop();
  Routine Channeling();
  Routine CarriedCorout();

 private:
  Ref<GrabInteractible> ItemUnderNetworkedSlot() const;
  Routine HandleGrabInteraction(Ref<GrabInteractible> nearestGrabable);
  Routine AwaitHost(bool CharacterHands::*isWaiting);
  Routine WaitingDropAnimation(Vector3 stance);
  bool TryDropAt(const Vector3& position);
  void SlamDunk();
  bool TryFeedAbsorberAt(const Vector3& position);
  Routine SlamDunkRecovery();
  void SlamDunkRecoveryLanded();
  Routine Repair();

  Ref<CharacterView> _hero;
  // A client waits for the host's answer.
  bool isWaitingForGrabResult = false, isWaitinDrop = false;
  Ref<GrabableComponent> grabableCompToGrab;
  Ref<ChannelableComponent> currentChanneledComp;
  bool _isRepairDone = false;
  Vector3 currentSlamDunkTarget;
};

}  // namespace gearlock

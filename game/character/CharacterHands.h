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
  List<Ref<GrabInteractible>> GetGrabableInFront() const;
  /// What a grab would take. Whoever has come to a stop also means what they are half a step short of.
  Ref<GrabInteractible> GetNearestGrabable() const;
  /// Before a blow, which may turn the hero away from what is marked: while they stand there it stays marked.
  void KeepMark();
  bool IsInReach(const Ref<GrabInteractible>& thing) const { return Reachable().Contains(thing); }
  /// Also with half a step.
  bool CouldTake(const Ref<GrabInteractible>& thing) const {
    return IsInReach(thing) || NearlyReachable().Contains(thing);
  }
  /// Of what was in reach a frame ago: a step may have led past it.
  bool CanStillTake(const Ref<GrabInteractible>& thing) const;
  /// Such a piece is lifted on purpose only: by a button that is held. A worn belt is to be mended, and comes at once;
  /// while it is being mended, a press too many must not interrupt that.
  static bool IsInRunningLine(const GrabInteractible& thing);
  /// How far a belt of a running line has come out, from 0 to 1.
  float Looseness() const { return _looseness; }
  /// The piece is in the hands, has left them, or is mended: the rest of the action is only for the eye.
  bool HaveFinished() const;
  /// A repair has been broken off, and the button is still held where it can go on.
  bool CanGoOnWithWork() const;
  void GiveUpWork() { _isWorkLeft = false; }
  /// Hands also fill and empty behind the state machine's back: by a hit that doesn't stagger, or by a late answer.
  void MatchState();

  // On the host, or without a session.
  void GrabNearestItem(Ref<GrabableComponent> item);
  /// False while they are full or busy.
  bool Catch(Ref<GrabableComponent> item);
  /// A press that comes now was meant to catch it.
  bool HaveJustCaught() const;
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
  static constexpr float kStretchedArm = 3.6f;
  static constexpr float kLongestArm = 6;  // after what was knocked out from under them

  Ref<GrabInteractible> ItemUnderNetworkedSlot() const;
  List<Ref<GrabInteractible>> Reachable() const;
  List<Ref<GrabInteractible>> NearlyReachable() const;
  bool IsWayFreeTo(const Vector3& place) const;
  bool MeansSeenItemStill() const;
  Ref<GrabInteractible> MostMeant() const;
  Ref<GrabInteractible> MarkedBeforeBlow() const;
  static bool CanTake(const Ref<GrabInteractible>& thing);
  static List<Ref<GrabInteractible>> Takeable(const List<Ref<Collider>>& colliders);
  Ref<GrabInteractible> MeantUnmarked() const;
  Routine StepUpTo(Vector3 place);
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
  Ref<GrabInteractible> _work;  // the latest repair
  Vector3 _workplace;           // where the hero stood
  Ref<GrabInteractible> _markedBeforeBlow;
  Vector3 _placeOfMark;  // it may be kicked away
  double _struckAt = 0, _caughtAt = -1;
  float _looseness = 0;
  bool _isRepairDone = false, _isWorkLeft = false;
  Vector3 currentSlamDunkTarget;
};

}  // namespace gearlock

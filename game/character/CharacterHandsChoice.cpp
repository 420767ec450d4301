// What a grab would take.
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/battle/hud/BeltGap.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterView.h"
#include "game/character/GrabChoice.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

/// Whoever presses beside a recycler doesn't mean what a friend has just thrown in.
bool CharacterHands::CanTake(const Ref<GrabInteractible>& thing) {
  // The null test comes first because the other tests follow the reference. Callers can therefore
  // pass a mark or a search result that may be empty, and rely on a true answer to mean that it
  // isn't.
  return thing && thing->IsActiveAndEnabled() && !thing->IsCurrentlyInteracted() && !ScrapAbsorber::IsComingIn(*thing);
}

bool CharacterHands::CanStillTake(const Ref<GrabInteractible>& thing) const {
  constexpr float kReachAndAStep = 4;
  // CanTake goes first, as it turns away null before the position is read.
  return CanTake(thing) && Distance(thing->Position(), _hero->Position()) < kReachAndAStep;
}

List<Ref<GrabInteractible>> CharacterHands::Takeable(const List<Ref<Collider>>& colliders) {
  List<Ref<GrabInteractible>> found;
  // A thing with two colliders in the list is added twice, since nothing here looks for
  // duplicates. Colliders without a grabbable thing drop out through the null test in CanTake.
  for (const Ref<Collider>& collider : colliders)
    if (const auto thing = collider->Find<GrabInteractible>(); CanTake(thing)) found.Add(thing);
  return found;
}

List<Ref<GrabInteractible>> CharacterHands::GetGrabableInFront() const { return Takeable(_hero->GetColliderInFront()); }

List<Ref<GrabInteractible>> CharacterHands::Reachable() const {
  List<Ref<GrabInteractible>> things = GetGrabableInFront();
  things.AddRange(Takeable(_hero->GetColliderNearby()));
  // Whoever has let go of a repair can go on with it from there, however they have turned.
  constexpr float kSamePlace = 1;
  // The hero must still be within 1 of where they worked and have the work itself within arm's
  // length. Facing plays no part, and CanTake keeps an empty _work from being followed.
  if (CanTake(_work) && Distance(_hero->Position(), _workplace) < kSamePlace &&
      Distance(_hero->Position(), _work->Position()) < kLongestArm)
    things.Add(_work);
  return things;
}

// Tells whether taking this thing would break up a line that is in use. The order of the tests
// matters: a trampoline is judged by its gap alone, and a worn belt counts while it charges,
// before its connection is looked at.
bool CharacterHands::IsInRunningLine(const GrabInteractible& thing) {
  using enum ConnectibleConnectionStatus;
  if (thing.Find<Trampoline>()) return BeltGap::IsFor(true, thing.Position());
  const Ref<PipeAssembler> belt = thing.Find<PipeAssembler>();
  if (belt && belt->IsWorn() && belt->IsCharging()) return true;
  const Ref<ConnectibleObject> piece = thing.Find<ConnectibleObject>();
  if (!piece || piece->ConnectionStatus() == conflicted) return false;
  // Between two trampolines a belt has neither end of the line in reach.
  if (piece->ConnectionStatus() == open && !BeltGap::IsFor(false, thing.Position())) return false;
  // A worn belt that isn't charging ends up here and doesn't count. A connected piece counts if it
  // has no PipeAssembler or its belt isn't worn.
  return !belt || !belt->IsWorn();
}

// Height is left out of the way, and the ray ends an arm's length short of the place, so what
// blocks the mesh right at the thing doesn't count as an obstacle. Anything nearer than that is
// free without a ray.
bool CharacterHands::IsWayFreeTo(const Vector3& place) const {
  const Vector3 from = _hero->Position(), way(place.x - from.x, 0, place.z - from.z);
  const float steps = way.Length() - kStretchedArm;
  return steps <= 0 || !NavMesh::RayCast(from, from + way.Normalized() * steps);
}

/// Pieces half a step further, also slantwise ahead and at the side, which would be missed by a hair. So would holes
/// and fires straight ahead, unless something is in the way.
List<Ref<GrabInteractible>> CharacterHands::NearlyReachable() const {
  constexpr float kAtTheSide = 3.8f, kStraightAhead = 5.4f, kBehind = -0.6f;  // to the middle of the piece
  constexpr float kNearlyExact = 0.94f;                                       // a cosine
  // The box is a coarse catch around the hero. The test below then cuts it to shape, by direction
  // and distance.
  List<Ref<GrabInteractible>> things =
      Takeable(Physics::OverlapBox(_hero->Position(), Vector3::One() * kStraightAhead));
  const Vector2 facing = _hero->direction.Normalized();
  things.RemoveWhere([&](const Ref<GrabInteractible>& thing) {
    const Vector2 way = (thing->Position() - _hero->Position()).XZ();
    // Things behind the hero get a cosine of 0 rather than a negative one, which the square root
    // below couldn't take. The floor of 0.1 prevents a division by zero for a thing right at the
    // hero's position.
    const float ahead = Dot(way, facing), cosine = std::max(ahead, 0.0f) / std::max(way.Length(), 0.1f);
    // A cosine of 0.94 leaves about 20 degrees to either side of where the hero faces.
    if (thing->interactionType == GrabInteractibleType::channeling)
      return cosine < kNearlyExact || way.Length() > kStraightAhead || !IsWayFreeTo(thing->Position());
    // The reach shrinks with the angle: straight ahead it is 3.8 + 1.6 * 1 = 5.4, at 60 degrees
    // 3.8 + 1.6 * 0.71 = about 4.9, and at the side 3.8. Up to 0.6 behind the hero still counts.
    return thing->interactionType != GrabInteractibleType::grabable || ahead < kBehind ||
           way.Length() > kAtTheSide + (kStraightAhead - kAtTheSide) * std::sqrt(cosine) || IsInRunningLine(*thing) ||
           Flies(*thing, *_hero);
  });
  return things;
}

/// Whoever has let go of the stick only comes to a stop, and may end up facing a little aside.
bool CharacterHands::MeansSeenItemStill() const {
  const Ref<CharacterController> controller = _hero->controller_;
  if (_hero->IsPlayerInputMovement() || !controller->Coasts()) return false;
  const Ref<GrabInteractible> seen = controller->SeenItem();
  // CanStillTake has to stay in front, because SeenItem may be empty and the other tests follow
  // the reference.
  if (!CanStillTake(seen) || IsInRunningLine(*seen) || Flies(*seen, *_hero) || ScrapAbsorber::IsUseless(*seen))
    return false;
  const Vector2 way = (seen->Position() - _hero->Position()).XZ();
  // The item has to lie somewhere in the half plane ahead, and further off than kUnderfoot.
  return way.Length() > kUnderfoot && Dot(way, _hero->direction) > 0 && !controller->HasLeft(*seen);
}

// Stores what MarkedBeforeBlow later compares with: the item, its place and the time of the blow.
// A hero who is being steered at that moment gets no mark, and an earlier one is wiped.
void CharacterHands::KeepMark() {
  _markedBeforeBlow = _hero->IsPlayerInputMovement() ? nullptr : _hero->controller_->SeenItem();
  if (_markedBeforeBlow) _placeOfMark = _markedBeforeBlow->Position();
  _struckAt = Time::NowExact();
}

Ref<GrabInteractible> CharacterHands::MarkedBeforeBlow() const {
  // Setting off at or after the blow cancels the mark, even if the stick is at rest again by now.
  const bool hasSteered = _hero->IsPlayerInputMovement() || _hero->controller_->SetOffAt() >= _struckAt;
  // The mark also lapses when the item has moved kUnderfoot or more from where it lay, or when the
  // blow has carried the hero out of arm's length of that place.
  const bool isThere = !hasSteered && CanTake(_markedBeforeBlow) && !IsInRunningLine(*_markedBeforeBlow) &&
                       Distance(_markedBeforeBlow->Position(), _placeOfMark) < kUnderfoot &&
                       Distance(_placeOfMark, _hero->Position()) < kLongestArm;
  return isThere ? _markedBeforeBlow : nullptr;
}

// Answers in order of certainty: what is already in the slot, then an item promised earlier by
// sight or before a blow, weighed against the best choice of this moment.
Ref<GrabInteractible> CharacterHands::GetNearestGrabable() const {
  if (const Ref<GrabInteractible> carried = ItemUnderNetworkedSlot()) return carried;
  const Ref<GrabInteractible> promised = MeansSeenItemStill() ? _hero->controller_->SeenItem() : MarkedBeforeBlow();
  const Ref<GrabInteractible> best = MostMeant();
  // With just one candidate there is nothing to weigh, and with neither the result is null. Below
  // this line both can be followed.
  if (!promised || !best) return promised ? promised : best;
  const auto straightness = [&](const Ref<GrabInteractible>& thing) {
    return Dot((thing->Position() - _hero->Position()).XZ().Normalized(), _hero->direction.Normalized());
  };
  // Both figures are cosines to the facing. The promise is outdone if the other thing lies nearly
  // straight ahead while the promised one is well off to the side, and not if taking the other
  // would open a running line or it is in flight.
  const bool isStraightAhead = straightness(best) > kStraight && straightness(promised) < kSlantwise &&
                               !IsInRunningLine(*best) && !Flies(*best, *_hero);
  // A useless best doesn't replace the promise. A useful one does so if it is straight ahead, or
  // if the promised thing is itself useless.
  const bool isBetter = !ScrapAbsorber::IsUseless(*best) && (isStraightAhead || ScrapAbsorber::IsUseless(*promised));
  return isBetter ? best : promised;
}

Ref<GrabInteractible> CharacterHands::MostMeant() const {
  const Ref<GrabInteractible> marked = _hero->controller_->SeenItem() ? _hero->controller_->SeenItem() : _work;
  List<Ref<GrabInteractible>> things = Reachable();
  if (!_hero->controller_->StandsStill()) {
    const bool runsOn = _hero->IsPlayerInputMovement();  // and gets to the rest by themselves, but not over a belt
    const Ref<GrabInteractible> best = MostMeantOf(things, *_hero, marked);
    // While steered, a hero with nothing in reach gets null here rather than a wider search. A
    // best piece that belongs to a running line leads on to the wider search, and so does an empty
    // result while the hero merely coasts.
    if (best ? !IsInRunningLine(*best) : runsOn) return best;
  }
  things.AddRange(NearlyReachable());
  // The list now holds near and further things together, so a thing in reach can still win against
  // the added ones.
  return MostMeantOf(things, *_hero, marked);
}

}  // namespace gearlock

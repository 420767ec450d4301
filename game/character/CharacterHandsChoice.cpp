// What a grab would take.
#include <tuple>

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/battle/hud/BeltGap.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

namespace {

constexpr int kLowestGrabPriority = -999;
constexpr float kUnderfoot = 0.8f;  // from the middle of the body

}  // namespace

bool CharacterHands::CanTake(const Ref<GrabInteractible>& thing) {
  return thing && thing->IsActiveAndEnabled() && !thing->IsCurrentlyInteracted();
}

bool CharacterHands::CanStillTake(const Ref<GrabInteractible>& thing) const {
  constexpr float kReachAndAStep = 4;
  return CanTake(thing) && Distance(thing->Position(), _hero->Position()) < kReachAndAStep;
}

List<Ref<GrabInteractible>> CharacterHands::Takeable(const List<Ref<Collider>>& colliders) {
  List<Ref<GrabInteractible>> found;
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
  if (CanTake(_work) && Distance(_hero->Position(), _workplace) < kSamePlace &&
      Distance(_hero->Position(), _work->Position()) < kLongestArm)
    things.Add(_work);
  return things;
}

bool CharacterHands::IsInRunningLine(const GrabInteractible& thing) {
  using enum ConnectibleConnectionStatus;
  if (thing.Find<Trampoline>()) return BeltGap::IsFor(true, thing.Position());
  const Ref<ConnectibleObject> piece = thing.Find<ConnectibleObject>();
  if (!piece || piece->ConnectionStatus() == conflicted) return false;
  // Between two trampolines a belt has neither end of the line in reach.
  if (piece->ConnectionStatus() == open && !BeltGap::IsFor(false, thing.Position())) return false;
  const Ref<PipeAssembler> belt = thing.Find<PipeAssembler>();
  return !belt || !belt->IsWorn();
}

/// Guests know a flight only by its height.
static bool Flies(const GrabInteractible& thing, const CharacterView& hero) {
  constexpr float kFlightHeight = 0.5f;
  return thing.Position().y - hero.Position().y > kFlightHeight;
}

/// Hardly anybody means a piece that drops in front of them while they run to another.
static bool ComesAsASurprise(const Ref<GrabInteractible>& thing, double setOffAt) {
  constexpr float kReaction = 0.15f, kSurprise = 0.4f;  // seconds
  const Ref<GrabableComponent> piece = thing.As<GrabableComponent>();
  return piece && piece->LandedAt() > std::max(setOffAt - kReaction, Time::NowExact() - kSurprise);
}

/// Scrap that lies on a hole hides it, so it comes first.
static bool IsCovered(const GrabInteractible& thing, const List<Ref<GrabInteractible>>& others,
                      const CharacterView& hero) {
  using Grid = ItemGridPositionManager;
  return thing.interactionType == GrabInteractibleType::channeling &&
         others.Any([&](const Ref<GrabInteractible>& other) {
           return other->interactionType == GrabInteractibleType::grabable && other->Priority() >= thing.Priority() &&
                  !Flies(*other, hero) &&
                  Grid::GetIntGridPositionAt(other->Position()) == Grid::GetIntGridPositionAt(thing.Position());
         });
}

/// Where the hero looks, or which way they go along the wall that they run into.
static Vector2 Heading(const Vector2& look, const Vector2& step) {
  constexpr float kBlocked = 0.05f, kSlanted = 0.3f;  // a stick is never quite straight
  const bool isSlanted = std::min(std::abs(look.x), std::abs(look.y)) > kSlanted * look.Length();
  if (isSlanted && std::abs(step.x) < kBlocked * std::abs(step.y)) return {0, Sign(look.y)};
  if (isSlanted && std::abs(step.y) < kBlocked * std::abs(step.x)) return {Sign(look.x), 0};
  return look.Normalized();
}

constexpr float kElbow = 2.5f;  // what is further aside lies a whole cell away

/// How much somebody who faces that way would have to mean something else: ahead and aside are its distances. Whoever
/// stands looks at the next cell rather than at their own feet, and whoever runs may press when they are there. A hole
/// or a fire in reach counts as lying there, too.
static float Strangeness(const GrabInteractible& thing, float ahead, float aside, bool stands) {
  constexpr float kNextCell = 3.6f, kBeyond = 1.5f, kAside = 1.5f, kArm = 5;
  if (thing.interactionType == GrabInteractibleType::channeling && ahead < kArm) ahead = std::min(ahead, kNextCell);
  const float way = std::hypot(ahead - (stands ? 2 : 1.5f), aside * kAside);
  return ahead > kNextCell || aside > kElbow ? way + kBeyond : way;
}

bool CharacterHands::IsWayFreeTo(const Vector3& place) const {
  const Vector3 from = _hero->Position(), way(place.x - from.x, 0, place.z - from.z);
  const float steps = way.Length() - kStretchedArm;
  return steps <= 0 || !NavMesh::RayCast(from, from + way.Normalized() * steps);
}

/// Pieces half a step further, also slantwise ahead and at the side, which would be missed by a hair. So would holes
/// and fires straight ahead, unless something is in the way.
List<Ref<GrabInteractible>> CharacterHands::NearlyReachable() const {
  constexpr float kAtTheSide = 3.8f, kStraightAhead = 5.4f, kBehind = -0.6f;  // to the middle of the piece
  constexpr float kStraight = 0.94f;                                          // a cosine
  List<Ref<GrabInteractible>> things =
      Takeable(Physics::OverlapBox(_hero->Position(), Vector3::One() * kStraightAhead));
  const Vector2 facing = _hero->direction.Normalized();
  things.RemoveWhere([&](const Ref<GrabInteractible>& thing) {
    const Vector2 way = (thing->Position() - _hero->Position()).XZ();
    const float ahead = Dot(way, facing), cosine = std::max(ahead, 0.0f) / std::max(way.Length(), 0.1f);
    if (thing->interactionType == GrabInteractibleType::channeling)
      return cosine < kStraight || way.Length() > kStraightAhead || !IsWayFreeTo(thing->Position());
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
  if (!CanStillTake(seen) || IsInRunningLine(*seen) || Flies(*seen, *_hero) || ScrapAbsorber::IsUseless(*seen))
    return false;
  const Vector2 way = (seen->Position() - _hero->Position()).XZ();
  return way.Length() > kUnderfoot && Dot(way, _hero->direction) > 0;
}

Ref<GrabInteractible> CharacterHands::GetNearestGrabable() const {
  if (const Ref<GrabInteractible> carried = ItemUnderNetworkedSlot()) return carried;
  if (MeansSeenItemStill()) return _hero->controller_->SeenItem();
  List<Ref<GrabInteractible>> things = Reachable();
  if (_hero->IsPlayerInputMovement()) return MostMeantOf(things);  // whoever runs on gets there by themselves
  // Whoever only comes to a stop means what is in reach, if anything is.
  const bool stands = _hero->controller_->StandsStill();
  if (const Ref<GrabInteractible> best = stands ? nullptr : MostMeantOf(things)) return best;
  things.AddRange(NearlyReachable());
  return MostMeantOf(things);
}

/// The cosine between where the hero looks and the way there.
float CharacterHands::Straightness(const GrabInteractible& thing) const {
  const Vector2 way = (thing.Position() - _hero->Position()).XZ();
  return way.Length() < kUnderfoot ? 1 : Dot(way.Normalized(), _hero->direction.Normalized());
}

/// Whether it lies straight ahead, in reach or nearly so.
bool CharacterHands::Leads(const GrabInteractible& thing) const {
  constexpr float kStraight = 0.9f, kArm = 5;
  return Straightness(thing) > kStraight && Distance(thing.Position(), _hero->Position()) < kArm &&
         !IsInRunningLine(thing) && !Flies(thing, *_hero);
}

/// Whoever turns still glides the old way for a moment, and means what they will then stand before.
Vector2 CharacterHands::Glide(const Vector2& facing) const {
  constexpr float kSeconds = 0.05f;
  const Vector2 step = _hero->controller_->Step();
  const float speed = step.Length() > 0 ? _hero->GetVelocity().XZ().Length() / step.Length() : 0;  // none after a warp
  return (step - facing * Dot(step, facing)) * speed * kSeconds;
}

/// Scrap comes before all else, unless no recipe needs it.
Ref<GrabInteractible> CharacterHands::MostMeantOf(const List<Ref<GrabInteractible>>& candidates) const {
  const Ref<GrabInteractible> best = MostMeantOf(candidates, true);
  return best && ScrapAbsorber::IsUseless(*best) ? MostMeantOf(candidates, false) : best;
}

/// What lies slantwise is taken for want of something straight ahead, what only touches the hero's side or back for
/// want of something in front, what still falls for want of something that lies there, and a piece of a running line
/// for want of anything else, when the hero stands before it. What lies a whole cell aside is taken by those who stand,
/// not by those who run past it. Of two that lie about as near, the one that can become a shot now is meant. Else the
/// choice is steady: while the hero stands only what lands straight ahead changes it, and in walking only what is
/// clearly nearer.
Ref<GrabInteractible> CharacterHands::MostMeantOf(const List<Ref<GrabInteractible>>& candidates,
                                                  bool priorityCounts) const {
  constexpr float kEighthOfATurn = 0.707f, kSlantwise = 0.8f;  // cosines, to either side
  constexpr float kBeltReach = 2.7f;                           // to the middle of a belt, also from a corner
  constexpr float kClearlyNearer = 0.5f, kSurprise = 1.5f, kUseless = 1.5f;
  constexpr float kAstray = 10;  // more than any way in reach
  const CharacterController& player = *_hero->controller_;
  const Ref<GrabInteractible> seen = player.SeenItem() ? player.SeenItem() : _work;
  const bool stands = player.StandsStill();
  const auto isSurprise = [&](const auto& thing) { return ComesAsASurprise(thing, player.SetOffAt()); };
  // Not from a piece that they have just turned away from to the one that has dropped in front of them.
  const bool runsToAnother =
      !stands && candidates.Any([&](const auto& thing) { return thing != player.LeftItem() && !isSurprise(thing); });
  const Vector2 facing = Heading(_hero->direction, player.Step()), glide = Glide(facing);
  // Something useless straight ahead hides only what is useless, too.
  bool isOneAhead = false, isUselessOneAhead = false, isNewOneAhead = false;
  for (const Ref<GrabInteractible>& candidate : candidates) {
    if (!Leads(*candidate)) continue;
    const Ref<GrabableComponent> piece = candidate.As<GrabableComponent>();
    const bool isUseless = ScrapAbsorber::IsUseless(*candidate);
    (isUseless ? isUselessOneAhead : isOneAhead) = true;
    isNewOneAhead |= !isUseless && piece && piece->LandedAt() > player.SeenSince();
  }
  Ref<GrabInteractible> best;
  std::tuple<int, int, float> most;
  for (const Ref<GrabInteractible>& candidate : candidates) {
    const Vector2 way = (candidate->Position() - _hero->Position()).XZ();
    const float ahead = Dot(way, facing), aside = (way - facing * ahead - glide).Length();
    const bool isPassed = aside > std::max(kElbow, 2 * ahead);
    if (isPassed && !stands) continue;
    const bool isSeen = candidate == seen, isUseless = ScrapAbsorber::IsUseless(*candidate);
    const bool isUnderfoot = way.Length() < kUnderfoot;
    const bool isAstray =
        isUnderfoot ? stands && isUseless && isOneAhead
                    : Straightness(*candidate) < kSlantwise && (isOneAhead || (isUseless && isUselessOneAhead));
    const bool isRunning = IsInRunningLine(*candidate), isFalling = Flies(*candidate, *_hero);
    const bool isSteady = player.HasSettled() ? !isFalling : stands && !isUnderfoot && ahead > 0;
    const bool isOutdone = isNewOneAhead && (isAstray || isUnderfoot);
    if (isSeen && isSteady && !isRunning && !isUseless && !isOutdone && !IsCovered(*seen, candidates, *_hero))
      return seen;
    const bool isInFront = !isPassed && (ahead > 0 || isUnderfoot);
    if (isRunning && (ahead < kEighthOfATurn * way.Length() || way.Length() > kBeltReach)) continue;
    const float loyalty = candidate == player.LeftItem() ? -kClearlyNearer : isSeen ? kClearlyNearer : 0;
    const int rank = isRunning ? 0 : (isFalling ? 1 : 2) + isInFront;
    const std::tuple worth{rank, priorityCounts ? candidate->Priority() : 0,
                           loyalty - (runsToAnother && isSurprise(candidate) ? kSurprise : 0) -
                               (isUseless ? kUseless : 0) - (isAstray ? kAstray : 0) -
                               Strangeness(*candidate, ahead, aside, stands)};
    if (candidate->Priority() < kLowestGrabPriority || (best && worth <= most)) continue;
    if (IsCovered(*candidate, candidates, *_hero)) continue;
    best = candidate;
    most = worth;
  }
  return best;
}

}  // namespace gearlock

#include "game/character/GrabChoice.h"

#include "game/battle/hud/BeltGap.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

/// Guests know a flight only by its height.
bool Flies(const GrabInteractible& thing, const CharacterView& hero) {
  constexpr float kFlightHeight = 0.5f;
  return thing.Position().y - hero.Position().y > kFlightHeight;
}

namespace {

constexpr float kElbow = 2.5f;     // what is further aside lies a whole cell away
constexpr float kNextCell = 3.6f;  // what is further off lies beyond it

/// One of the things, as it lies to the hero.
struct GrabOption {
  Ref<GrabInteractible> thing;
  float away, ahead, aside;  // along the floor
  float straightness;        // the cosine between where the hero looks and the way there
  bool isUnderfoot, isFalling;
  bool isLeft;     // the hero has steered away from there
  bool isInLine;   // of belts, which is to stay as it is
  bool isUseless;  // scrap that no recipe needs
  bool isTool;     // an anvil, a pot or the like
};

/// Why a thing is meant rather than another: the first of these that tells them apart decides.
struct GrabReasons {
  bool isLoose;     // rather than a piece of a running line
  int presence;     // 1 for what lies there rather than falls, and 1 for what is in front rather than at the heels
  int priority;     // scrap and what waits for repair come before the rest
  bool isLookedAt;  // rather than beside something as useful straight ahead
  float nearness;   // to the place that the hero is about to reach

  auto operator<=>(const GrabReasons&) const = default;
};

class GrabChoice {
 public:
  GrabChoice(const List<Ref<GrabInteractible>>& things, const CharacterView& hero, const Ref<GrabInteractible>& marked);
  Ref<GrabInteractible> MostMeant() const;

 private:
  GrabOption See(const Ref<GrabInteractible>& thing, const Vector2& heading, const Vector2& glide) const;
  void LookAhead();
  bool HasJustDropped(const GrabOption& option) const;

  bool KeepsTheMark(const GrabOption& option) const;
  bool HidesABetterOne(const GrabOption& option) const;
  const GrabOption* Best(bool priorityCounts) const;
  GrabReasons ReasonsFor(const GrabOption& option, bool priorityCounts) const;
  bool IsOutOfQuestion(const GrabOption& option) const;
  bool IsPassed(const GrabOption& option) const;
  bool IsCovered(const GrabOption& hole) const;
  bool IsLookedAt(const GrabOption& option) const;
  float Nearness(const GrabOption& option) const;

  const CharacterView& _hero;
  const CharacterController& _player;
  const Ref<GrabInteractible> _marked;
  const bool _stands;
  std::vector<GrabOption> _options;
  // What lies straight ahead, in reach or nearly so.
  bool _isOneAhead = false, _isUsefulOneAhead = false;
  bool _isNeededOneAhead = false;  // not for want of anything better, as a tool may be
  bool _isUsefulOneInFront = false;
  bool _isNewsAhead = false;    // a useful one has landed since the mark was set
  bool _runsToAnother = false;  // than to what has just dropped in front of them
};

/// Where the hero looks, or which way they go along the wall that they run into.
Vector2 Heading(const Vector2& look, const Vector2& step) {
  constexpr float kBlocked = 0.05f, kSlanted = 0.3f;  // a stick is never quite straight
  constexpr float kShove = 5.4f;                      // units a second; whoever runs gets on faster
  if (step.Length() < kShove * Time::Delta()) return look.Normalized();
  const bool isSlanted = std::min(std::abs(look.x), std::abs(look.y)) > kSlanted * look.Length();
  if (isSlanted && std::abs(step.x) < kBlocked * std::abs(step.y)) return {0, Sign(look.y)};
  if (isSlanted && std::abs(step.y) < kBlocked * std::abs(step.x)) return {Sign(look.x), 0};
  return look.Normalized();
}

/// Whoever turns still glides the old way for a moment, and means what they will then stand before.
Vector2 Glide(const CharacterView& hero, const Vector2& heading) {
  constexpr float kSeconds = 0.05f;
  const Vector2 step = hero.controller_->Step();
  const float speed = step.Length() > 0 ? hero.GetVelocity().XZ().Length() / step.Length() : 0;  // none after a warp
  return (step - heading * Dot(step, heading)) * speed * kSeconds;
}

bool IsTool(const Ref<GrabInteractible>& thing) {
  const Ref<GrabableComponent> piece = thing.As<GrabableComponent>();
  const Ref<GrabableType> type = piece ? piece->GetGrabableType() : nullptr;
  return type && type == GlobalConstant::instance()->grabableTypeTool;
}

// What there is.

GrabChoice::GrabChoice(const List<Ref<GrabInteractible>>& things, const CharacterView& hero,
                       const Ref<GrabInteractible>& marked)
    : _hero(hero), _player(*hero.controller_), _marked(marked), _stands(_player.StandsStill()) {
  const Vector2 heading = Heading(hero.direction, _player.Step()), glide = Glide(hero, heading);
  for (const Ref<GrabInteractible>& thing : things) _options.push_back(See(thing, heading, glide));
  LookAhead();
}

GrabOption GrabChoice::See(const Ref<GrabInteractible>& thing, const Vector2& heading, const Vector2& glide) const {
  const Vector2 way = (thing->Position() - _hero.Position()).XZ();
  const float ahead = Dot(way, heading);
  const bool isUnderfoot = way.Length() < kUnderfoot;
  const float straightness = isUnderfoot ? 1 : Dot(way.Normalized(), _hero.direction.Normalized());
  // Whoever lays a line anew stands before the piece that is to go, and looks at it.
  const bool isToGo = BeltGap::IsLineBroken() && !isUnderfoot && straightness > kStraight && way.Length() < kNextCell;
  return {.thing = thing,
          .away = way.Length(),
          .ahead = ahead,
          .aside = (way - heading * ahead - glide).Length(),
          .straightness = straightness,
          .isUnderfoot = isUnderfoot,
          .isFalling = Flies(*thing, _hero),
          .isLeft = _player.HasLeft(*thing),
          .isInLine = !isToGo && CharacterHands::IsInRunningLine(*thing),
          .isUseless = ScrapAbsorber::IsUseless(*thing),
          .isTool = IsTool(thing)};
}

void GrabChoice::LookAhead() {
  constexpr float kArm = 6.5f;
  for (const GrabOption& option : _options) {
    _runsToAnother |= !_stands && !option.isLeft && !HasJustDropped(option);
    _isUsefulOneInFront |= !option.isUseless && !option.isInLine && !option.isFalling && !option.isLeft &&
                           option.ahead > 0 && !IsOutOfQuestion(option);
    const bool isAhead = option.straightness > kStraight && option.away < kArm && !option.isLeft;
    if (!isAhead || option.isInLine || option.isFalling) continue;
    _isOneAhead = true;
    if (option.isUseless) continue;
    _isUsefulOneAhead = true;
    _isNeededOneAhead |= !option.isTool;
    const Ref<GrabableComponent> piece = option.thing.As<GrabableComponent>();
    _isNewsAhead |= piece && piece->LandedAt() > _player.SeenSince();
  }
}

/// Hardly anybody means a piece that drops in front of them while they run to another.
bool GrabChoice::HasJustDropped(const GrabOption& option) const {
  constexpr float kReaction = 0.15f, kSurprise = 0.4f;  // seconds
  const Ref<GrabableComponent> piece = option.thing.As<GrabableComponent>();
  return piece && piece->LandedAt() > std::max(_player.SetOffAt() - kReaction, Time::NowExact() - kSurprise);
}

// Which of it is meant.

Ref<GrabInteractible> GrabChoice::MostMeant() const {
  for (const GrabOption& option : _options)
    if (KeepsTheMark(option)) return option.thing;
  const GrabOption* best = Best(true);
  if (best && best->isUseless) best = Best(false);  // such scrap comes before nothing
  return best ? best->thing : nullptr;
}

/// The choice is steady: while the hero stands only something useful that turns up straight ahead changes it.
bool GrabChoice::KeepsTheMark(const GrabOption& option) const {
  if (option.thing != _marked || option.isUseless || option.isInLine || IsOutOfQuestion(option)) return false;
  if (HidesABetterOne(option) || !IsLookedAt(option) || (_isNewsAhead && option.isUnderfoot)) return false;
  if (_player.HasSettled()) return !option.isFalling;
  return _stands && !option.isUnderfoot && option.ahead > 0 && !option.isLeft;
}

/// A pot or an anvil gets the mark while the hero runs, and scrap that is as near comes in reach as they stop.
bool GrabChoice::HidesABetterOne(const GrabOption& option) const {
  return std::ranges::any_of(_options, [&](const GrabOption& other) {
    return other.thing->Priority() > option.thing->Priority() && other.ahead > 0 && other.away <= option.away &&
           !other.isFalling && !other.isLeft && !other.isUseless && !IsOutOfQuestion(other);
  });
}

const GrabOption* GrabChoice::Best(bool priorityCounts) const {
  const GrabOption* best = nullptr;
  GrabReasons most;
  for (const GrabOption& option : _options) {
    if (IsOutOfQuestion(option)) continue;
    const GrabReasons reasons = ReasonsFor(option, priorityCounts);
    if (best && reasons <= most) continue;
    best = &option;
    most = reasons;
  }
  return best;
}

GrabReasons GrabChoice::ReasonsFor(const GrabOption& option, bool priorityCounts) const {
  const bool isInFront = !IsPassed(option) && (option.ahead > 0 || option.isUnderfoot);
  return {.isLoose = !option.isInLine,
          .presence = !option.isFalling + isInFront,
          .priority = priorityCounts ? option.thing->Priority() : 0,
          .isLookedAt = IsLookedAt(option),
          .nearness = Nearness(option)};
}

/// Nobody means what they run past, a belt of a running line unless they stand before it, useless scrap that flies by
/// or lies behind them, a tool that they don't look at, or a hole that they can't see.
bool GrabChoice::IsOutOfQuestion(const GrabOption& option) const {
  constexpr int kLowestPriority = -999;
  constexpr float kBeltReach = 2.7f, kEighthOfATurn = 0.707f;  // to the middle of a belt, also from a corner; a cosine
  constexpr float kToolReach = 4.2f, kHeels = 1.2f;
  const bool isBeforeHero = option.away <= kBeltReach && option.straightness >= kEighthOfATurn &&
                            option.ahead >= kEighthOfATurn * option.away;
  const bool isOutOfSight = option.isFalling || (option.ahead < -kHeels && !option.isUnderfoot);
  const bool isFaced = option.straightness >= kSlantwise && option.away < kToolReach;
  return option.thing->Priority() < kLowestPriority || (option.isUseless && isOutOfSight) ||
         (option.isTool && !option.isUnderfoot && !isFaced) || (IsPassed(option) && !_stands) ||
         (option.isInLine && !isBeforeHero) || IsCovered(option);
}

bool GrabChoice::IsPassed(const GrabOption& option) const { return option.aside > std::max(kElbow, 2 * option.ahead); }

/// Scrap that lies on a hole hides it, so it comes first.
bool GrabChoice::IsCovered(const GrabOption& hole) const {
  using Grid = ItemGridPositionManager;
  if (hole.thing->interactionType != GrabInteractibleType::channeling) return false;
  const Vector2Int cell = Grid::GetIntGridPositionAt(hole.thing->Position());
  return std::ranges::any_of(_options, [&](const GrabOption& other) {
    return other.thing->interactionType == GrabInteractibleType::grabable && !other.isFalling &&
           other.thing->Priority() >= hole.thing->Priority() &&
           Grid::GetIntGridPositionAt(other.thing->Position()) == cell;
  });
}

bool GrabChoice::IsLookedAt(const GrabOption& option) const {
  // Whoever has steered away from it, or stands on something useless, looks further.
  if (option.isLeft) return !_isUsefulOneAhead;
  if (option.isUnderfoot) return !(option.isUseless && _isNeededOneAhead);
  if (option.straightness >= kSlantwise) return true;
  return option.isUseless ? !_isOneAhead && !_isUsefulOneInFront : !_isUsefulOneAhead;
}

/// Whoever stands looks at the next cell rather than at their own feet, and whoever runs may press when they are there.
/// A hole or a fire in reach counts as lying there, too. Of two things about as near, the one that can become a shot
/// now is meant, and in walking the mark changes only to what is clearly nearer.
float GrabChoice::Nearness(const GrabOption& option) const {
  constexpr float kArm = 5, kAside = 1.5f;
  constexpr float kBeyond = 1.5f, kUseless = 1.5f, kSurprise = 1.5f, kClearlyNearer = 0.5f;
  const bool isRepair = option.thing->interactionType == GrabInteractibleType::channeling;
  const float ahead = isRepair && option.ahead < kArm ? std::min(option.ahead, kNextCell) : option.ahead;
  float way = std::hypot(ahead - (_stands ? 2 : 1.5f), option.aside * kAside);
  if (ahead > kNextCell || option.aside > kElbow) way += kBeyond;
  if (option.isUseless) way += kUseless;
  if (_runsToAnother && HasJustDropped(option)) way += kSurprise;
  // Whoever shifts about on a hole doesn't leave it for trash.
  if (option.isLeft && !(isRepair && !_isUsefulOneAhead)) return -way - kClearlyNearer;
  return option.thing == _marked ? -way + kClearlyNearer : -way;
}

}  // namespace

Ref<GrabInteractible> MostMeantOf(const List<Ref<GrabInteractible>>& things, const CharacterView& hero,
                                  const Ref<GrabInteractible>& marked) {
  return GrabChoice(things, hero, marked).MostMeant();
}

}  // namespace gearlock

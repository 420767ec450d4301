#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class GrabInteractible;

/// Which of these things a hero means, if any. `marked`: what they have been shown so far.
Ref<GrabInteractible> MostMeantOf(const List<Ref<GrabInteractible>>& things, const CharacterView& hero,
                                  const Ref<GrabInteractible>& marked);

/// From the middle of the body: what lies nearer has no direction.
constexpr float kUnderfoot = 0.8f;
/// The cosine between where a hero looks and the way to what lies straight ahead, or to what they look at for want of
/// anything there.
constexpr float kStraight = 0.9f, kSlantwise = 0.8f;
bool Flies(const GrabInteractible& thing, const CharacterView& hero);

}  // namespace gearlock

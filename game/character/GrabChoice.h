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
/// The cosine between where a hero looks and the way to what they look at.
constexpr float kStraight = 0.9f;
bool Flies(const GrabInteractible& thing, const CharacterView& hero);

}  // namespace gearlock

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
bool Flies(const GrabInteractible& thing, const CharacterView& hero);

}  // namespace gearlock

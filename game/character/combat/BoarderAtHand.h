#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class EnemyBehaviour;

/// Whom the hero's next blow turns to: the boarder beside or behind, when nothing ahead can be struck.
Ref<EnemyBehaviour> BoarderAtHand(const CharacterView& hero);

}  // namespace gearlock

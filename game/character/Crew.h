#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// The heroes in play, in an order on which all peers agree.
List<Ref<CharacterView>> Crew();

/// How many play, on this device or in the session. Difficulty goes by it.
int CrewSize();

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// What a hero's punch would hit if it came now. The blow turns to it, and BlowMark lights it.
/// Boarders and what they leave come before machines, and what is in front before what is at the hero's side or back.
/// For a moment after a blow at a boarder, who may have died of it, no machine is meant, unless the player has turned.
struct BlowTarget {
  Ref<SceneObject> thing;  // none: the blow would meet nothing that it could harm or work
  bool isFoe = false;
  bool isInFront = false;
  bool isFight = false;  // with a boarder, maybe one out of reach: no machine is to be hit
  float lunge = 0;       // the step that it takes to reach a boarder who has just been thrown back

  static BlowTarget Of(CharacterView& hero);
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// What players look at on the tank's floor, so that the signs over it can keep off. An `area` is in shares of the main
/// camera's picture.
namespace FloorSights {

/// The counter of hits in a row stands at the left edge.
constexpr float kCounterOfHits = 0.08f;

/// A hero, with what they hold and their number.
bool HasHero(const Rect& area);
/// Whether the `owner`'s number would lie on another hero there.
bool HidesMate(const Vector3& number, const CharacterView& owner);
bool HasDanger(const Rect& area);

enum class Thing { None, Belt, Other };
/// What hands or scrap might go to. Asks the physics: too dear for each frame.
Thing FindThing(const Rect& area);

/// Heroes on one spot are drawn side by side. What moves their hands may put these back until the end of the frame.
float FeetDrawnAt(const CharacterView& hero);

}  // namespace FloorSights

}  // namespace gearlock

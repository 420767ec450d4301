/*
 * Decides which way a hero faces once the stick is released, by remembering the latest turn and
 * its age from call to call. Walking and striking keep separate state, so neither disturbs the
 * other.
 */
#include "game/character/StickTurns.h"

#include "game/core/Core.h"

namespace gearlock {

Vector2 StickTurns::Follow(const Vector2& stick, const Vector2& facing) {
  constexpr float kBetweenKeys = 0.08f, kEighthOfATurn = 0.7f;  // seconds, and a cosine
  const bool isSteered = stick != Vector2(), wasSteered = std::exchange(_wasSteered, isSteered);
  _sinceTurn += Time::Delta();
  // Going from (0.71, 0.71) to (1, 0) gives a cosine of 0.71, just over the limit, so a release
  // within 0.08 s brings the diagonal back.
  if (!isSteered) {
    const bool wasDiagonal = wasSteered && _sinceTurn < kBetweenKeys && Dot(_facingBefore, facing) > kEighthOfATurn;
    return wasDiagonal ? _facingBefore : facing;
  }
  // Setting off counts as an old turn, or a short tap could restore a facing from an earlier walk.
  if (!wasSteered) {
    _sinceTurn = kBetweenKeys;
  } else if (stick != facing) {
    _facingBefore = facing;
    _sinceTurn = 0;
  }
  return stick;
}

std::optional<Vector2> StickTurns::AfterBlow(const Vector2& stick, bool isStriking) {
  constexpr float kEarliest = 0.3f, kNewWay = 0.5f;  // seconds, and a cosine
  const Vector2 before = std::exchange(_stick, stick);
  if (!isStriking) return std::exchange(_tapCountsFor, 0.0f) > 0 ? std::optional(_tapped) : std::nullopt;
  _tapCountsFor -= Time::Delta();
  // A stick coming from rest has cosine 0 with the last frame, so it counts as a new way.
  if (stick == Vector2() || Dot(stick, before) > kNewWay) return {};
  _tapped = stick;
  _tapCountsFor = kEarliest;
  return {};
}

}  // namespace gearlock

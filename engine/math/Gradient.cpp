/*
 * Evaluates the colour keys and the alpha keys separately with one template and joins the two
 * results.
 */
#include "engine/math/Gradient.h"

namespace engine {

namespace {

template <typename Key, typename Value>
Value Between(const std::vector<Key>& keys, Value Key::* value, float time, Value without) {
  if (keys.empty()) return without;
  // Becomes the index of the first key later than `time`. Of two keys at one time the second wins,
  // which allows a hard change, and the division below always has a span above zero.
  size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) ++next;
  if (next == 0) return keys.front().*value;
  if (next == keys.size()) return keys.back().*value;
  const Key &from = keys[next - 1], &to = keys[next];
  return Lerp(from.*value, to.*value, (time - from.time) / (to.time - from.time));
}

}  // namespace

Color Gradient::Evaluate(float time) const {
  return Between(colorKeys, &ColorKey::color, time, Color::White())
      .WithAlpha(Between(alphaKeys, &AlphaKey::alpha, time, 1.0f));
}

}  // namespace engine

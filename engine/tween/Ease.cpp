#include "engine/tween/Ease.h"

#include <cmath>

namespace engine {

namespace {

constexpr double kPi = 3.14159265358979323846;
constexpr double kOvershoot = 1.70158;  // a tenth of the way

double Bounce(double t) {
  constexpr double d = 2.75;
  const auto arc = [t](double middle, double height) { return 7.5625 * (t - middle) * (t - middle) + height; };
  if (t < 1 / d) return arc(0, 0);
  if (t < 2 / d) return arc(1.5 / d, 0.75);
  if (t < 2.5 / d) return arc(2.25 / d, 0.9375);
  return arc(2.625 / d, 0.984375);
}

/// The "in" form of each kind; the others are made of it. Kinds stand in the order of Ease.
double In(int kind, double t, double overshoot, double period) {
  switch (kind) {
    case 0:
      return 1 - std::cos(t * kPi / 2);
    case 1:
      return t * t;
    case 2:
      return t * t * t;
    case 3:
      return std::exp2(10 * (t - 1));
    case 4:
      return 1 - std::sqrt(1 - t * t);
    case 5:
      return t * t * ((overshoot + 1) * t - overshoot);
    case 6:
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * kPi / period);
    default:
      return 1 - Bounce(1 - t);
  }
}

}  // namespace

float Evaluate(Ease ease, float share) {
  if (ease == Ease::Linear || share <= 0 || share >= 1) return share <= 0 ? 0 : share >= 1 ? 1 : share;
  const int index = static_cast<int>(ease) - 1, kind = index / 3, form = index % 3;
  const double t = share;
  if (form == 0) return static_cast<float>(In(kind, t, kOvershoot, 0.3));
  if (form == 1) return static_cast<float>(1 - In(kind, 1 - t, kOvershoot, 0.3));
  // Both halves together overshoot as much as a single one.
  const double half = In(kind, t < 0.5 ? 2 * t : 2 - 2 * t, kOvershoot * 1.525, 0.45) / 2;
  return static_cast<float>(t < 0.5 ? half : 1 - half);
}

}  // namespace engine

#pragma once
#include <algorithm>

namespace engine {

/// What somebody may still use of something that grows back with time.
class Allowance {
 public:
  /// It starts full. `rate` grows back each second, up to `most`.
  constexpr Allowance(double rate, double most) : _rate(rate), _most(most), _left(most) {}

  double Left(double now) {
    _left = std::min(_most, _left + (now - _countedAt) * _rate);
    _countedAt = now;
    return _left;
  }
  /// False when it is used up.
  bool Take(double amount, double now) {
    _left = Left(now) - amount;
    return _left >= 0;
  }

 private:
  double _rate, _most, _left;
  double _countedAt = 0;
};

}  // namespace engine

#pragma once
#include <algorithm>

namespace engine {

/// What somebody may still use of something that grows back with time.
class Allowance {
 public:
  /// It starts full. `rate` grows back each second, up to `most`.
  constexpr Allowance(double rate, double most) : _rate(rate), _most(most), _left(most) {}

  double Left(double now) const { return std::min(_most, _left + (now - _countedAt) * _rate); }
  bool IsFull(double now) const { return Left(now) >= _most; }
  /// False when it is used up.
  bool Take(double amount, double now) {
    _left = Left(now) - amount;
    _countedAt = now;
    return _left >= 0;
  }

 private:
  double _rate, _most, _left;
  double _countedAt = 0;
};

}  // namespace engine

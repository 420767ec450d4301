#pragma once
#include <algorithm>

namespace engine {

/// How much grows back each second, and how much there can be.
struct Limit {
  double rate, most;
};

/// What somebody has used of something that grows back with time. Where many have the same limit, this is all that is
/// kept of each.
class Usage {
 public:
  constexpr double Left(const Limit& limit, double now) const {
    return limit.most - std::max(0.0, _wholeAt - now) * limit.rate;
  }
  constexpr bool IsNone(double now) const { return _wholeAt <= now; }
  /// False when there was not so much left. A negative amount is given back.
  constexpr bool Take(double amount, const Limit& limit, double now) {
    _wholeAt = std::max(_wholeAt, now) + amount / limit.rate;
    return Left(limit, now) >= 0;
  }
  /// Takes it only when there is so much left.
  constexpr bool Spend(double amount, const Limit& limit, double now) {
    return Left(limit, now) >= amount && Take(amount, limit, now);
  }

 private:
  double _wholeAt = 0;
};

/// What somebody may still use of something that grows back with time.
class Allowance {
 public:
  /// It starts full. `rate` grows back each second, up to `most`.
  constexpr Allowance(double rate, double most) : _limit{rate, most} {}

  double Left(double now) const { return _usage.Left(_limit, now); }
  bool IsFull(double now) const { return _usage.IsNone(now); }
  /// False when it is used up.
  bool Take(double amount, double now) { return _usage.Take(amount, _limit, now); }
  /// The same, but what is refused costs nothing: whoever has asked too much has to wait no longer for it.
  bool Spend(double amount, double now) { return _usage.Spend(amount, _limit, now); }

 private:
  Limit _limit;
  Usage _usage;
};

}  // namespace engine

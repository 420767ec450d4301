#pragma once
#include <cstdint>
#include <map>

#include "engine/net/Allowance.h"

namespace engine {

/// Whoever has guessed a session's name wrong many times gets an answer now and then only. Nobody else does. Those who
/// look for other sessions guess wrong too, and several may do so behind one address.
class Guesses {
 public:
  /// Whether a question from there is answered now. Repeating a guess makes nothing worse.
  bool Hears(uint64_t origin, uint64_t guess, bool isRight, double now);

 private:
  struct Guesser {
    Allowance wrong{2, 60};
    uint64_t lastGuess = 0;
  };
  std::map<uint64_t, Guesser> _guessers;
  double _nextCleaning = 0;
};

}  // namespace engine

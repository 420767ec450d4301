#include "engine/net/Guesses.h"

#include <utility>

namespace engine {

bool Guesses::Hears(uint64_t origin, uint64_t guess, bool isRight, double now) {
  constexpr size_t kMost = 4096;  // addresses can be made up
  if (_guessers.size() >= kMost) _guessers.clear();
  Guesser& guesser = _guessers[origin];
  const bool isHeard = guesser.wrong.Left(now) >= 1;
  if (isRight) return isHeard;
  if (isHeard && std::exchange(guesser.lastGuess, guess) != guess) guesser.wrong.Take(1, now);
  return false;
}

}  // namespace engine

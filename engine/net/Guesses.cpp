#include "engine/net/Guesses.h"

#include <utility>

namespace engine {

bool Guesses::Hears(uint64_t origin, uint64_t guess, bool isRight, double now) {
  // Addresses can be made up, but not so many in the half second after which one wrong guess is forgotten.
  constexpr size_t kMost = 16'384;
  if (_guessers.size() >= kMost && now >= _nextCleaning) {
    std::erase_if(_guessers, [&](const auto& each) { return each.second.wrong.IsFull(now); });
    _nextCleaning = now + 0.5;  // each question would look through all of them otherwise
  }
  if (_guessers.size() >= kMost && !_guessers.contains(origin)) return false;
  Guesser& guesser = _guessers[origin];
  const bool isHeard = guesser.wrong.Left(now) >= 1;
  if (isRight) return isHeard;
  if (isHeard && std::exchange(guesser.lastGuess, guess) != guess) guesser.wrong.Take(1, now);
  return false;
}

}  // namespace engine

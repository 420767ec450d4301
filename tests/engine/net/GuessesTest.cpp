/*
 * Checks, with made-up times and no sockets, that the wrong guesses of one origin still count
 * after 40,000 other origins have guessed, while a newcomer is heard.
 */
#include <gtest/gtest.h>

#include "engine/net/Guesses.h"

namespace engine {
namespace {

TEST(Guesses, QuestionsFromMadeUpAddressesMakeNobodysGuessesForgotten) {
  Guesses guesses;
  uint64_t guess = 0;
  const auto guessWrong = [&](uint64_t origin, double now) { guesses.Hears(origin, ++guess, false, now); };
  for (int i = 0; i < 60; i++) guessWrong(1, 0);
  for (int i = 0; i < 40'000; i++) guessWrong(100 + i, i / 20e3);
  for (int i = 0; i < 30; i++) guessWrong(1, 2);
  EXPECT_FALSE(guesses.Hears(1, 0, true, 2));
  EXPECT_TRUE(guesses.Hears(2, 0, true, 3));
}

}  // namespace
}  // namespace engine

/*
 * Checks that key hints in texts name the letters printed on the player's keyboard. A French
 * layout is simulated by defining SDL's key lookup here, with a flag that swaps four letters and
 * otherwise passes the call on.
 */
#include <SDL.h>
#include <dlfcn.h>

#include "game/core/input/InputMappingDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "tests/support/TestGame.h"

static bool isKeyboardFrench = false;

/// In place of SDL's own, which asks the system what the keys print.
extern "C" SDL_Keycode SDL_GetKeyFromScancode(SDL_Scancode place) {
  // RTLD_NEXT finds the next definition of the same name, SDL's own; a plain call would end up
  // here again.
  static const auto original = reinterpret_cast<decltype(&SDL_GetKeyFromScancode)>(dlsym(RTLD_NEXT, __func__));
  if (isKeyboardFrench)
    for (const auto& [key, letter] : {std::pair(SDL_SCANCODE_Q, 'a'), std::pair(SDL_SCANCODE_A, 'q'),
                                      std::pair(SDL_SCANCODE_W, 'z'), std::pair(SDL_SCANCODE_Z, 'w')})
      if (key == place) return letter;
  return original(place);
}

namespace gearlock {

TEST(KeyGlyphs, ShowWhatThePlayersKeyboardPrints) {
  TestGame game(WithContent());
  const auto shown = [](const std::string& action) {
    const std::string glyph = "<sprite name=" + action + ">";
    const std::string text = VariableGetter::GetInputMappingDatabase()->WithChosenKeys(glyph);
    std::string keys;
    // Collects the letter right after each "<b>", three characters on.
    for (size_t at = text.find("<b>"); at != text.npos; at = text.find("<b>", at + 1)) keys += text[at + 3];
    return text == glyph ? "as drawn" : keys;
  };
  for (const char* action : {"Horizontal", "UIHorizontal", "ZoomInOut", "UISubmit"})
    EXPECT_EQ(shown(action), "as drawn");
  isKeyboardFrench = true;
  EXPECT_EQ(shown("Horizontal"), "QD");
  EXPECT_EQ(shown("Vertical"), "ZS");
  EXPECT_EQ(shown("UIHorizontal"), "QD");
  EXPECT_EQ(shown("UIVertical"), "ZS");
  EXPECT_EQ(shown("ZoomInOut"), "W");
  EXPECT_EQ(shown("Grab"), "as drawn");
  // The flag is global, so tests that run later would otherwise get the French keys.
  isKeyboardFrench = false;
}

}  // namespace gearlock

/*
 * Translates between keys and their names through SDL, whose scancodes carry the same numbers as
 * KeyCode, so a plain cast converts either way.
 */
#include "engine/input/KeyCode.h"

#include <SDL.h>

namespace engine {

std::string KeyName(KeyCode key) {
  const auto place = static_cast<SDL_Scancode>(key);
  if (key == KeyCode::None || key >= KeyCode::Limit) return {};
  const char* printed = SDL_GetKeyName(SDL_GetKeyFromScancode(place));
  // Keys for which the layout yields no text fall back to SDL's fixed scancode name.
  return *printed ? printed : SDL_GetScancodeName(place);
}

KeyCode KeyByName(std::string_view name) {
  return static_cast<KeyCode>(SDL_GetScancodeFromName(std::string(name).c_str()));
}

}  // namespace engine

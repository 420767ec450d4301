/*
 * Picks a sprite named after the current biome each time it is enabled. In a session the host's
 * "BG Enemy" object broadcasts its name, and a client's objects replace their own pick once a name
 * has arrived.
 */
#include "game/scenes/VersusBackground.h"

#include "engine/data/Text.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(VersusBackground) {
  FIELDS(_atlasPicker, _namingFormat, _currentBiomeVariable);
  REQUIRED(_atlasPicker);
}

void VersusBackground::OnEnabled() {
  if (!_currentBiomeVariable) _currentBiomeVariable = VariableGetter::GetCurrentBiomeID();
  ui_name = FormatPattern(_namingFormat, _currentBiomeVariable->Value());
  _atlasPicker->ChangeSprite(ui_name);
  if (!Role::IsConnected()) return;

  if (Role::IsHostOrOffline()) {
    if (Name() == "BG Enemy") Matchmaker::Instance->BroadcastVersusBackground(ui_name);
  } else if (const std::string sent = Matchmaker::Instance->versus_bg_name(); !sent.empty()) {
    _atlasPicker->ChangeSprite(Name() == "BG Ally" ? ForOwnSide(sent) : sent);
  }
}

// Cuts the biome out of the sent name by position, which needs both formats to have equally long
// text around the placeholder. With "A_{0}" and "E_Desert", start is 2 and the length 8 - 2 = 6,
// giving "A_Desert".
std::string VersusBackground::ForOwnSide(const std::string& enemySideName) const {
  constexpr std::string_view kPlaceholder = "{0}";
  const size_t start = _namingFormat.find(kPlaceholder);
  if (start == std::string::npos) return _namingFormat;
  const size_t fixedLetters = _namingFormat.size() - kPlaceholder.size();
  if (enemySideName.size() < fixedLetters) return enemySideName;
  return FormatPattern(_namingFormat, enemySideName.substr(start, enemySideName.size() - fixedLetters));
}

}  // namespace gearlock

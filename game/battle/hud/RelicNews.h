#pragma once
#include "engine/data/Text.h"
#include "game/battle/hud/Named.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

/// The players of this device have yet to be told what a relic, machine or power does.
inline bool IsNews(const ModifierData& modifier) { return !IsNamed("icon_" + modifier.Name()); }
inline void SetTold(const ModifierData& modifier) { SetNamed("icon_" + modifier.Name()); }

/// The name in a colour, and what it does.
inline std::string WordsFor(const ModifierData& modifier, const char* color) {
  return FormatPattern("<color={0}>{1}:</color> {2}", color, modifier.ModifierName(), modifier.ModifierDescription());
}

}  // namespace gearlock

#pragma once
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"

namespace gearlock {

/// What the players of this device have been told the name or the use of.
inline bool IsNamed(const std::string& id) { return SaveGameExtension::GetGameFlags()->GetFlag("Named_" + id); }
inline void SetNamed(const std::string& id) { SaveGameExtension::GetGameFlags()->SetFlag("Named_" + id, true); }

}  // namespace gearlock

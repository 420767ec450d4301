#pragma once
#include "game/core/Core.h"

namespace gearlock {

class NPCData;
class SaveGameStringsVariable;

/// The people of the world.
class NPCExtension {
 public:
  static Ref<NPCData> GetNPC(const std::string& ID);
  static Ref<SaveGameStringsVariable> GetUnlockedNPCs();
};

}  // namespace gearlock

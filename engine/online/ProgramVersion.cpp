#include "engine/online/ProgramVersion.h"

namespace engine {

// In a source of its own the text stays whole in the program, where tools/evenings changes it.
const char* ProgramVersion() { return GEARLOCK_VERSION; }

}  // namespace engine

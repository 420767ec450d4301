#include "engine/online/ProgramVersion.h"

namespace engine {

// Weak functions are never inlined. So the text stays whole in the program, where tools/evenings changes it.
[[gnu::weak]] const char* ProgramVersion() { return GEARLOCK_VERSION; }

}  // namespace engine

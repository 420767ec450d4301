#pragma once

namespace engine {

/// The program's version, such as "0.1.0".
const char* ProgramVersion();

}  // namespace engine

#pragma once
#include <string>
#include <vector>

namespace engine {

/// Loads all assets, templates and scenes of the current game, which must not have loaded any yet, and wakes nothing.
/// Returns what is wrong with them, a line each, with file and line.
std::vector<std::string> CheckContent();

}  // namespace engine

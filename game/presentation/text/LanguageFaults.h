#pragma once
#include <string>
#include <vector>

namespace gearlock {

/// Ids that a language has twice, or that not every language has, glyphs that don't exist, and letters in another
/// encoding, a line each.
std::vector<std::string> FindLanguageFaults();

}  // namespace gearlock

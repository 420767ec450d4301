#pragma once
#include <string>
#include <vector>

namespace gearlock {

/// Ids that a language has twice, or that not every language has, a line each.
std::vector<std::string> FindLanguageFaults();

}  // namespace gearlock

#pragma once
#include <optional>
#include <string>

namespace engine {

/// Its bytes as they are; nothing when it can't be opened.
std::optional<std::string> ReadWholeFile(const std::string& path);

}  // namespace engine

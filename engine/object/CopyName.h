#pragma once
#include <string>
#include <string_view>

#include "engine/data/Text.h"

namespace engine {

/// Ends the name of a copied object or asset.
inline constexpr const char* kCopySuffix = "(Clone)";

/// The name of the original, however many copies lie between.
inline std::string OriginalName(std::string_view name) { return Replace(name, kCopySuffix, ""); }

}  // namespace engine

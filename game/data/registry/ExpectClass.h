#pragma once
#include <stdexcept>

#include "game/core/Core.h"

namespace gearlock {

/// Raises an error when the asset that was found by a name is not what the caller takes it for.
inline void ExpectClass(const Asset& asset, const Class& kind) {
  if (!asset.GetClass().IsA(kind))
    throw std::runtime_error(fmt::format("\"{}\" is a {}, not a {}", asset.Name(), asset.GetClass().name, kind.name));
}

}  // namespace gearlock

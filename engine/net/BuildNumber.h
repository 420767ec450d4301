#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Map.h"

namespace engine {

class Type;

/// Changes with every remote call and replicated member of the program, and with the session's properties.
uint64_t BuildNumber(const Map<std::string, int>& properties);
/// A type's name and what its values consist of, down to the members of records in a list.
std::string LayoutOf(const Type& type);

}  // namespace engine

/*
 * Asks the NameKind nodes of the wanted kind until one knows the name; without such a node any
 * non-empty name is a fault.
 */
#include "engine/object/ContentFaults.h"

#include <fmt/format.h>

namespace engine {

void ContentFaults::ExpectName(std::string_view kind, std::string_view name) {
  if (name.empty()) return;
  for (const NameKind* known = NameKind::first; known; known = known->next)
    if (known->kind == kind && known->exists(name)) return;
  Add(fmt::format("there is no {} \"{}\"", kind, name));
}

}  // namespace engine

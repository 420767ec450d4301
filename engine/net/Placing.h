#pragma once
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace engine {

/// For a tree that every peer copies for itself, such as a level: its network objects are shared as if it stood in a
/// loaded scene, from the end of the frame on. `key` is the same on every peer. Call it before the tree wakes.
void PlaceForAllPeers(SceneObject& root, std::string_view key);

}  // namespace engine

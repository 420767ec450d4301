#include "engine/object/LayerMask.h"

#include <string>

#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"

namespace engine {

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
  LayerMask mask;
  for (std::string_view name : names)
    if (int layer = LayerByName(name); layer >= 0) mask.bits |= 1u << layer;
  return mask;
}

int LayerByName(std::string_view name) {
  const std::vector<std::string>& names = Game::Current().Assets().Index().Layers();
  for (size_t i = 0; i < names.size(); ++i)
    if (names[i] == name && !name.empty()) return static_cast<int>(i);
  LogError("There is no layer \"" + std::string(name) + "\"");
  return -1;
}
std::string_view LayerName(int layer) {
  const std::vector<std::string>& names = Game::Current().Assets().Index().Layers();
  return layer >= 0 && static_cast<size_t>(layer) < names.size() ? std::string_view(names[static_cast<size_t>(layer)])
                                                                 : std::string_view();
}

}  // namespace engine

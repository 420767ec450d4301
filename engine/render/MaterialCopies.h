#pragma once
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "engine/scene/System.h"

namespace engine {

/// The materials that components have copied for themselves. Each goes some time after its owner, unless a field of
/// another component names it by then.
class MaterialCopies : public System {
  ENGINE_SYSTEM(MaterialCopies)

 public:
  /// A plain material when there is no original.
  static Ref<Material> Make(const Ref<Material>& original, Component& owner);

 private:
  static constexpr size_t kFewestSwept = 256;

  void OnSceneBuilt(Scene&) override { _sweepAt = 1; }  // a sweep is long, and a new scene lies behind a fade
  void EndFrame() override;

  struct Entry {
    Ref<Material> material;
    Ref<Component> owner;
  };
  std::vector<Entry> _copies;
  size_t _sweepAt = kFewestSwept;
};

}  // namespace engine

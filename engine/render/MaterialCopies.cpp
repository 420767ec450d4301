#include "engine/render/MaterialCopies.h"

#include <unordered_set>

#include "engine/asset/Assets.h"
#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"

namespace engine {

ENGINE_SYSTEM_NODE(MaterialCopies, 101)

namespace {

std::unordered_set<const Material*> MaterialsInScenes() {
  using One = Ref<Material>;
  std::unordered_set<const Material*> named;
  for (const Ref<Component>& component : SceneManager::FindAll<Component>(true))
    for (const Field& field : component->GetClass().Fields()) {
      const void* value = field.In(static_cast<const Object*>(component.Get()));
      if (field.type == &TypeOf<One>()) named.insert(static_cast<const One*>(value)->Get());
      if (field.type == &TypeOf<List<One>>())
        for (const One& material : *static_cast<const List<One>*>(value)) named.insert(material.Get());
    }
  return named;
}

}  // namespace

Ref<Material> MaterialCopies::Make(const Ref<Material>& original, Component& owner) {
  const Ref<Material> copy = original ? AssetStore::Copy(original) : AssetStore::Create<Material>();
  Game::Current().Get<MaterialCopies>()._copies.push_back({copy, &owner});
  return copy;
}

void MaterialCopies::EndFrame() {
  if (_copies.size() < _sweepAt) return;
  const bool hasOrphans = std::ranges::any_of(_copies, [](const Entry& entry) { return !entry.owner; });
  const auto named = hasOrphans ? MaterialsInScenes() : std::unordered_set<const Material*>();
  for (const Entry& entry : _copies)
    if (!entry.owner && !named.contains(entry.material.Get())) AssetStore::Destroy(entry.material);
  std::erase_if(_copies, [](const Entry& entry) { return !entry.material; });
  _sweepAt = _copies.size() * 2 + kFewestSwept;
}

}  // namespace engine

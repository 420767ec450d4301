#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

/// Shows that one of its children which is named after the biome, and otherwise the first.
class BiomeScenery : public Component {
  ENGINE_CLASS(BiomeScenery, Component)

  void OnEnabled() override {
    const Ref<SceneObject> fitting = GetObject().FindChild(VariableGetter::GetCurrentBiomeID()->Value());
    const Ref<SceneObject> shown = fitting ? fitting : GetObject().Children().First();
    for (const Ref<SceneObject>& scenery : GetObject().Children()) scenery->SetActive(scenery == shown);
  }
};
DESCRIBE(BiomeScenery) {}

}  // namespace gearlock

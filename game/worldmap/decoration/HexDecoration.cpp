/*
 * Chooses a variant of a decoration once, at the start, and copies it in as a child; later changes
 * of the world's state do not swap it.
 */
#include "game/worldmap/decoration/HexDecoration.h"

#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

DESCRIBE(HexDecoration) { FIELDS(IsReactive, reactiveDecorations); }
DESCRIBE(MissionItemView) {}

// The order of the list decides, so a variant without a requirement belongs last: whatever follows
// it is never reached. If the chosen prefab cannot be loaded, no later variant is tried.
void HexDecoration::OnStart() {
  const int index = reactiveDecorations.FindIndex([](const ReactiveDecoration& variant) {
    return variant.requirement.empty() || GlobalConstant::instance()->worldState.Contains(variant.requirement);
  });
  if (index < 0) return;
  if (const auto variant = WorldmapAssetManager::Load(reactiveDecorations[index].instantiatedPrefab))
    Copy(variant, {.parent = &GetObject()});
}

}  // namespace gearlock

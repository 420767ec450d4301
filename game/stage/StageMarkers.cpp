#include "game/stage/StageMarkers.h"

#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PrefabReplacerSet.h"

namespace gearlock {

DESCRIBE(StageInvalidLandingPos) {}

void StageInvalidLandingPos::OnEnabled() { _activeInvalidLandingPos->Add(this); }

void StageInvalidLandingPos::OnDisabled() { _activeInvalidLandingPos->Remove(this); }

DESCRIBE(StagePrefabReplacer) { FIELDS(isInteractionPossible, prefabSize, priority); }

static List<Ref<PrefabReplacerSet>> SetsOf(const StagePrefabReplacer& replacer) {
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  return {constant->replacerAllSet,
          replacer.isInteractionPossible ? constant->replacerInteractibleSet : constant->replacerNonInteractibleSet};
}

void StagePrefabReplacer::OnEnabled() {
  for (const Ref<PrefabReplacerSet>& set : SetsOf(*this)) set->Add(this);
  for (const Ref<SceneObject>& preview : GetObject().Children()) Destroy(preview);
}

void StagePrefabReplacer::OnDisabled() {
  for (const Ref<PrefabReplacerSet>& set : SetsOf(*this)) set->Remove(this);
}

}  // namespace gearlock

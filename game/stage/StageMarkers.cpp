#include "game/stage/StageMarkers.h"

#include "engine/object/Describe.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/TankEnvironmentSet.h"

namespace gearlock {

DESCRIBE(StageInvalidLandingPos) {}

static void DestroyPreviews(const Component& marker) {
  for (const Ref<SceneObject>& preview : marker.GetObject().Children()) Destroy(preview);
}

void StageInvalidLandingPos::OnEnabled() {
  _activeInvalidLandingPos->Add(this);
  DestroyPreviews(*this);
}

void StageInvalidLandingPos::OnDisabled() { _activeInvalidLandingPos->Remove(this); }

DESCRIBE(StagePrefabReplacer) { FIELDS(isInteractionPossible, prefabSize, priority); }

static List<Ref<PrefabReplacerSet>> SetsOf(const StagePrefabReplacer& replacer) {
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  return {constant->replacerAllSet,
          replacer.isInteractionPossible ? constant->replacerInteractibleSet : constant->replacerNonInteractibleSet};
}

void StagePrefabReplacer::OnEnabled() {
  for (const Ref<PrefabReplacerSet>& set : SetsOf(*this)) set->Add(this);
  DestroyPreviews(*this);
}

void StagePrefabReplacer::OnDisabled() {
  for (const Ref<PrefabReplacerSet>& set : SetsOf(*this)) set->Remove(this);
}

DESCRIBE(StagePrefabCustomReplacer) {
  FIELDS(targetPrefab, prefabSize, ListRequirements);
  REQUIRED(targetPrefab);
  OPERATIONS(Replace);
}

void StagePrefabCustomReplacer::OnEnabled() {
  DestroyPreviews(*this);
  if (IsValid()) Replace();
}

bool StagePrefabCustomReplacer::IsValid() const { return GameplayEvent::IsMatch(ListRequirements); }

void StagePrefabCustomReplacer::Replace() {
  if (!targetPrefab) return;
  GlobalConstant::instance()->tankEnvironmentSet->ClearFootprint(Position(), prefabSize);
  Copy(targetPrefab, {.parent = GetObject().Parent(), .position = Position(), .rotation = Quaternion()});
  Destroy(&GetObject());
}

}  // namespace gearlock

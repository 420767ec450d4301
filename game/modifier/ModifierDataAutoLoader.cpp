#include "game/modifier/ModifierDataAutoLoader.h"

#include "engine/object/Describe.h"
#include "game/data/registry/StringsVariable.h"

namespace gearlock {

DESCRIBE(ModifierDataAutoLoader) {
  FIELDS(resultingList, path, specificTierOnly, specificTier, specificTypeOnly, specificType);
  OPERATIONS(Scan);
}

void ModifierDataAutoLoader::Scan() {
  if (!resultingList) return;
  for (const Ref<ModifierData>& modifier : AssetStore::LoadFolder<ModifierData>(path)) {
    if (specificTierOnly && modifier->Tier() != specificTier) continue;
    if (specificTypeOnly && modifier->Type() != specificType) continue;
    if (!resultingList->Exist(modifier->Name())) resultingList->Add(modifier->Name());
  }
}

}  // namespace gearlock

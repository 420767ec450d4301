/*
 * Passes one action on to a whole group of atlas pickers, or copies their atlases and sprite names
 * to another object's pickers, matched by object name.
 */
#include "game/core/ui/AtlasEditor.h"

#include "game/core/ui/AtlasPicker.h"

namespace gearlock {

DESCRIBE(AtlasEditor) {
  FIELDS(targetAtlasCopy);
  OPERATIONS(ApplyAllAtlasImage, RemoveAllAtlasImage, CopyAtlasesToTarget);
}

void AtlasEditor::ApplyAllAtlasImage() {
  for (const auto& picker : GetObject().FindAllBelow<AtlasPicker>()) picker->ApplySprite();
}

void AtlasEditor::RemoveAllAtlasImage() {
  for (const auto& picker : GetObject().FindAllBelow<AtlasPicker>()) picker->RemoveSprite();
}

void AtlasEditor::CopyAtlasesToTarget() {
  if (!targetAtlasCopy) return;
  const auto targets = targetAtlasCopy->FindAllBelow<AtlasPicker>(true);
  // Cleared up front, so that a target picker without a namesake ends up with no atlas.
  for (const auto& target : targets) target->RemoveCurrentAtlas();
  for (const auto& source : GetObject().FindAllBelow<AtlasPicker>(true)) {
    const int namesake = targets.FindIndex([&](const auto& target) { return target->Name() == source->Name(); });
    if (namesake < 0) continue;
    // The atlas goes first, because ChangeSprite may apply the name at once and looks it up in the
    // current atlas.
    targets[namesake]->ChangeAtlas(source->Atlas());
    targets[namesake]->ChangeSprite(source->AssetName());
  }
  targetAtlasCopy->SetName(Name());
}

}  // namespace gearlock

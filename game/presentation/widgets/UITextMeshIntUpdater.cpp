/*
 * Writes an int variable between two fixed texts and rewrites the label when the variable changes.
 */
#include "game/presentation/widgets/UITextMeshIntUpdater.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(UITextMeshIntUpdater) {
  FIELDS(textmesh, watchedVar, prefix, afix);
  REQUIRED(textmesh, watchedVar);
  OPERATIONS(UpdateTextMesh);
}

void UITextMeshIntUpdater::OnEnabled() { Follow(watchedVar->OnValueChange(), {this, &Self::UpdateTextMesh}); }

// With prefix "x", value 3 and afix "/5" the label reads "x3/5".
void UITextMeshIntUpdater::UpdateTextMesh() { textmesh->SetText(prefix + std::to_string(watchedVar->Value()) + afix); }

}  // namespace gearlock

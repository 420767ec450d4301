/*
 * Steps the saved difficulty through the possible settings and shows its name. The saved value is
 * the only state: a step reads it, SetDifficulty writes the new one, and the text is then taken
 * from the current setting.
 */
#include "game/scenes/settings/DifficultySelectionController.h"

#include "engine/ui/Label.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/save/SaveGameSettingVariable.h"

namespace gearlock {

DESCRIBE(DifficultySelectionController) {
  FIELDS(_resolutionText);
  REQUIRED(_resolutionText);
  OPERATIONS(SetDifficulty);
}

int DifficultySelectionController::GetDifficultyValue() const {
  return SaveGameSettingVariable::Get()->Data().DifficultyType;
}

void DifficultySelectionController::Step(int direction) {
  // With three settings, a step up from 2 leads to 0.
  SetDifficulty(Wrap(GetDifficultyValue() + direction, DifficultySettingExtension::PossibleSettings().Count()));
}

void DifficultySelectionController::SetDifficulty(int value) {
  SaveGameSettingVariable::Get()->SetDifficulty(value);
  UpdateText();
}

void DifficultySelectionController::UpdateText() {
  _resolutionText->SetText(DifficultySettingExtension::CurrentSetting()->DifficultyName());
}

}  // namespace gearlock

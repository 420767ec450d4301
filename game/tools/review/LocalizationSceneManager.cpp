/*
 * Makes a button for each review mode and one action that leads back to the menu. A mode button
 * shows the panels of its type and hides the others.
 */
#include "game/tools/review/LocalizationSceneManager.h"

#include "engine/ui/Button.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(LocalizationMode) { FIELDS(contentType); }

DESCRIBE(LocalizationSceneManager) {
  FIELDS(_modeChangeButtonTemplate, _toMainMenuButton, _modes);
  REQUIRED(_modeChangeButtonTemplate, _toMainMenuButton);
}

void LocalizationSceneManager::OnStart() {
  // Starts at the enum's first value, none, so that mode has a button too; it shows panels that
  // kept the default type.
  for (int i = 0; i < static_cast<int>(LocalizationContentType::COUNT); ++i) {
    const auto mode = static_cast<LocalizationContentType>(i);
    AddButton(_modeChangeButtonTemplate, std::string(NameOf(mode)), {this, [this, mode] { ChangeModeTo(mode); }});
  }
  _toMainMenuButton->onClick += [] { SceneManager::Load("MainMenuScene"); };
}

void LocalizationSceneManager::ChangeModeTo(LocalizationContentType targetMode) {
  for (const Ref<LocalizationMode>& panel : _modes) panel->SetActive(panel->contentType == targetMode);
}

}  // namespace gearlock

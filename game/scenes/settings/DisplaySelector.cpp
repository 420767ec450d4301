/*
 * Applies a step through the UIAspectRatio, has it store the result, and shows what the
 * application reports, not what was asked for.
 */
#include "game/scenes/settings/DisplaySelector.h"

#include "engine/online/Application.h"
#include "engine/ui/Label.h"
#include "game/battle/camera/UIAspectRatio.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(DisplaySelector) {
  FIELDS(_choice, _text);
  REQUIRED(_text);
}

void DisplaySelector::Step(int direction) {
  UIAspectRatio& display = *FindAbove<UIAspectRatio>();
  // The sizes are listed by mode, so the index must wrap within the present mode's list.
  const bool fullscreen = Application::Current().IsFullScreen();
  // There are only two states, so both directions toggle.
  if (_choice == Choice::FullScreen)
    display.ToggleFullscreen();
  else
    display.SetResolution(Wrap(display.CurrentIndex() + direction, display.Resolutions(fullscreen).Count()),
                          fullscreen);
  display.StoreInSettings();
}

void DisplaySelector::UpdateText() {
  const Application& app = Application::Current();
  if (_choice == Choice::FullScreen)
    _text->SetText(GameTextManager::GetText(app.IsFullScreen() ? "setting-on" : "setting-off"));
  else
    _text->SetText(fmt::format("{} × {}", app.ScreenWidth(), app.ScreenHeight()));
}

}  // namespace gearlock

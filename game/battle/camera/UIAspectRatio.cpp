/*
 * Builds one list of sizes for windows and one for the full screen from a few widths and the
 * display, and switches the application between them. Both lists are read through Resolutions,
 * which rebuilds them when the display has changed and then sets both remembered indices to the
 * largest size. SetResolution stores the index for its mode and applies the size; the start, the
 * toggle and the saved settings go through it.
 */
#include "game/battle/camera/UIAspectRatio.h"

#include "engine/online/Application.h"
#include "engine/scene/Game.h"
#include "game/data/save/SaveGameSettingVariable.h"

namespace gearlock {

static Application& App() { return Application::Current(); }
static Vector2Int ScreenSize() { return {App().ScreenWidth(), App().ScreenHeight()}; }

DESCRIBE(UIAspectRatio) {
  FIELDS(FixedAspectRatio, TargetAspectRatio, WindowedAspectRatio, resolutions, _keepsUnlistedSize);
  OPERATIONS(SetResolution, ToggleFullscreen, printResolution, ApplySettings);
}

void UIAspectRatio::OnStart() {
  const bool fullscreen = App().IsFullScreen();
  const List<Vector2Int>& sizes = Resolutions(fullscreen);
  const bool isTooLarge = Game::Current().Settings().hasWindow &&
                          (App().ScreenWidth() > App().display.x || App().ScreenHeight() > App().display.y);
  // A size beyond the display is replaced even when unlisted sizes are kept. With an empty list
  // the index becomes -1, and SetResolution then changes the mode alone.
  if (isTooLarge || (!_keepsUnlistedSize && !sizes.Contains(ScreenSize())))
    SetResolution(sizes.Count() - 1, fullscreen);
}

// The last fullscreen entry is the display's own size, which makes it the mark for a stale list.
// Take the list before reading an index, since a rebuild resets both.
const List<Vector2Int>& UIAspectRatio::Resolutions(bool fullscreen) {
  // The window may have been moved from a laptop to the television beside it.
  if (FullscreenResolutions.IsEmpty() || FullscreenResolutions.Last() != App().display) InitResolutions();
  return fullscreen ? FullscreenResolutions : WindowedResolutions;
}

void UIAspectRatio::InitResolutions() {
  constexpr double kLargestShare = 0.8;  // of the display, for all but its own size
  const Vector2Int display = App().display;
  WindowedResolutions.Clear();
  FullscreenResolutions.Clear();
  const float ratio = FixedAspectRatio ? TargetAspectRatio : WindowedAspectRatio;
  // With 4:3 windows on a 1920x1080 display the limits are 1536 and 864: width 1024 gives a
  // 1024x768 window and 1024x576 for the full screen, while 1280 would need a window 960 high and
  // joins the fullscreen list alone.
  for (const int width : resolutions) {
    if (width >= kLargestShare * display.x) continue;
    const int height = RoundToInt(static_cast<float>(width) / ratio);
    if (height < kLargestShare * display.y) WindowedResolutions.Add({width, height});
    FullscreenResolutions.Add({width, RoundToInt(static_cast<double>(width) * display.y / display.x)});
  }
  FullscreenResolutions.Add(display);
  const Vector2Int half{display.x / 2, display.y / 2};
  // Half the display goes in by width: 1920x1080 gets 960x540 before 1024x576, while 2560x1440
  // already has 1280x720. The display is in the list by now and wider than its half, so the search
  // finds a place.
  if (!resolutions.IsEmpty() && half.x > resolutions.First() && !FullscreenResolutions.Contains(half)) {
    const int wider = FullscreenResolutions.FindIndex([&](const Vector2Int& size) { return size.x > half.x; });
    FullscreenResolutions.Insert(wider, half);
  }
  currWindowedRes = WindowedResolutions.Count() - 1;
  currFullscreenRes = FullscreenResolutions.Count() - 1;
}

int UIAspectRatio::CurrentIndex() {
  const bool fullscreen = App().IsFullScreen();
  const List<Vector2Int>& sizes = Resolutions(fullscreen);
  // A display that lacks the chosen size shows another one.
  const SettingData& saved = SaveGameSettingVariable::Get()->Data();
  const int chosen = sizes.FindIndex([&](const Vector2Int& size) { return size.x == saved.ResolutionType; });
  if (fullscreen && saved.FullScreen && chosen >= 0) return chosen;
  const auto gap = [&](int index) { return std::abs(sizes[index].x - App().ScreenWidth()); };
  int nearest = -1;
  // A tie keeps the smaller size: at width 912, both 800 and 1024 are 112 away and 800 wins.
  for (int i = 0; i < sizes.Count(); ++i)
    if (nearest < 0 || gap(i) < gap(nearest)) nearest = i;
  return nearest;
}

void UIAspectRatio::SetResolution(int index, bool fullscreen) {
  const List<Vector2Int>& sizes = Resolutions(fullscreen);
  if (index < 0 || index >= sizes.Count()) return App().SetFullScreen(fullscreen);
  IndexOf(fullscreen) = index;
  LogInfo(fmt::format("Setting resolution to {}x{}", sizes[index].x, sizes[index].y));
  App().SetResolution(sizes[index].x, sizes[index].y, fullscreen);
}

void UIAspectRatio::ToggleFullscreen() {
  const bool wasFullscreen = App().IsFullScreen();
  // CurrentIndex looks at the mode in use, so the size being left must be noted before the switch.
  IndexOf(wasFullscreen) = CurrentIndex();
  SetResolution(IndexOf(!wasFullscreen), !wasFullscreen);
}

void UIAspectRatio::printResolution() {
  const Vector2Int size = App().CurrentResolution();
  LogInfo(fmt::format("Current res: {}x{}", size.x, size.y));
}

void UIAspectRatio::StoreInSettings() {
  const bool fullscreen = App().IsFullScreen();
  const List<Vector2Int>& sizes = Resolutions(fullscreen);
  SaveGameSettingVariable& settings = *SaveGameSettingVariable::Get();
  settings.SetFullscreenMode(fullscreen);
  settings.SetResolution(sizes.IsEmpty() ? App().ScreenWidth() : sizes[IndexOf(fullscreen)].x);
}

void UIAspectRatio::ApplySettings() {
  const SettingData& saved = SaveGameSettingVariable::Get()->Data();
  if (saved.ResolutionType == 0) return;
  const List<Vector2Int>& sizes = Resolutions(saved.FullScreen);
  const int index = sizes.FindIndex([&](const Vector2Int& size) { return size.x == saved.ResolutionType; });
  SetResolution(index >= 0 ? index : sizes.Count() - 1, saved.FullScreen);
}

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The sizes that the game offers in a window and on the full screen, and which of them is in use.
class UIAspectRatio : public Component {
  ENGINE_CLASS(UIAspectRatio, Component)

 public:
  /// The sizes of one mode, smallest first. On a tiny display there are none for a window.
  const List<Vector2Int>& Resolutions(bool fullscreen);
  /// Of the size chosen for the full screen, else of the one nearest to the present one; -1 when the mode has none.
  int CurrentIndex();

  void SetResolution(int index, bool fullscreen);
  void ToggleFullscreen();
  void printResolution();

  /// Writes mode and width into the settings.
  void StoreInSettings();
  /// Does nothing until the player has chosen once. A width that this display lacks gives the mode's largest size.
  void ApplySettings();

 private:
  void OnStart() override;
  void InitResolutions();
  int& IndexOf(bool fullscreen) { return fullscreen ? currFullscreenRes : currWindowedRes; }

  bool FixedAspectRatio = true;  // which of the two ratios windows have
  float TargetAspectRatio = 4.0f / 3, WindowedAspectRatio = 4.0f / 3;
  List<int> resolutions{600, 800, 1024, 1280, 1400, 1600, 1920};  // widths, ascending
  bool _keepsUnlistedSize = false;                                // else the start takes the mode's largest one

  List<Vector2Int> WindowedResolutions, FullscreenResolutions;
  int currWindowedRes = 0, currFullscreenRes = 0;
};

}  // namespace gearlock

#pragma once
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/render/Picture.h"

struct SDL_Window;

namespace engine {

struct WindowOptions {
  std::string title;
  int width = 1280, height = 720;
  bool isFullScreen = false;
  bool isHidden = false;  // draws into memory; needs neither display nor graphics card
  bool countsFragments = false;  // draws with desktop OpenGL, where queries tell what each pixel costs
};

struct NoDisplay : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A window, or with SDL_VIDEODRIVER=offscreen a picture in memory, that the running game draws into.
/// Events are read by the input.
class Window {
 public:
  /// Throws with a reason when there is no way to draw.
  static std::unique_ptr<Window> Open(const WindowOptions& options);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  /// In pixels, which may be more than the desktop's units.
  Vector2Int Size() const;
  void Resize(int width, int height, bool isFullScreen);
  void SetIcon(Picture icon);
  bool IsFullScreen() const;
  bool IsMinimized() const;
  float DotsPerInch() const;

  /// Shows what was drawn. In front, it waits for the display's rhythm; behind others that may come once a second or
  /// never, while a session goes on.
  void Present();
  /// The next `Present` does nothing.
  bool keepsPicture = false;
  /// What was drawn since the last `Present`.
  Picture Capture() const;
  void MakeCurrent() const;

  SDL_Window* Handle() const { return _window; }

  /// The whole picture is shown this much larger, about the middle. The game's pixels and pointers stay as they are.
  float pictureScale = 1;
  Vector2 PictureToWindow(const Vector2& point) const { return Scaled(point, pictureScale); }
  Vector2 WindowToPicture(const Vector2& point) const { return Scaled(point, 1 / pictureScale); }

 private:
  Window() = default;
  Vector2 Scaled(const Vector2& point, float scale) const;

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  bool _waitsForDisplay = true;
};

}  // namespace engine

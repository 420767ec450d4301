#include "engine/render/Window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include <stdexcept>

namespace engine {

/// Without a graphics card, smooth edges cost half of the frames. Virtual machines name in brackets what draws on their
/// host.
static bool IsDrawnByProcessor() {
  const char* card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return card && std::string_view(card).find("llvmpipe") != std::string_view::npos;
}

/// Panels of the desktop would hide the ends of a window that doesn't fit, and with them what the lessons ask for. It
/// gets a smaller place of the same shape; true when it should begin maximised, and go there only afterwards.
static bool FitToDesktop(SDL_Rect& place) {
  constexpr int kTitleBar = 32;  // some window managers put it above that place, others move the picture down
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return false;
  const double scale = std::min(double(room.w) / place.w, double(room.h - 2 * kTitleBar) / place.h);
  if (scale <= 0 || scale >= 1) return false;
  const int width = int(place.w * scale), height = int(place.h * scale);
  place = {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
  return room.w > room.h;
}

std::unique_ptr<Window> Window::Open(const WindowOptions& options) {
  // SDL would turn Ctrl+C into a request to close the window, which not every program hears.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  if (options.isHidden && !SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw NoDisplay(fmt::format("No display to draw on: {}.", SDL_GetError()));
  std::unique_ptr<Window> result(new Window);
  // Without a display SDL draws into memory unasked: the game would run and nobody would see it.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
    throw NoDisplay("No display to draw on.");
  SDL_StopTextInput();  // until a text is edited; an input method would swallow the keys of play
  const bool isDesktop = options.countsFragments;  // 4.3 is the first that takes the shaders of OpenGL ES 3
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, isDesktop ? SDL_GL_CONTEXT_PROFILE_CORE : SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, isDesktop ? 4 : 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, isDesktop ? 3 : 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
  if (options.isFullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  SDL_Rect place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height};
  if (!options.isHidden && FitToDesktop(place)) flags |= SDL_WINDOW_MAXIMIZED;
  for (const int samples : {4, 0}) {  // smooth edges where the card offers them
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
    result->_window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h, flags);
    if (result->_window) result->_context = SDL_GL_CreateContext(result->_window);
    if (result->_context && (samples == 0 || options.isHidden || !IsDrawnByProcessor())) break;
    if (result->_context) SDL_GL_DeleteContext(std::exchange(result->_context, nullptr));
    if (result->_window) SDL_DestroyWindow(std::exchange(result->_window, nullptr));
  }
  if (!result->_context) throw std::runtime_error(fmt::format("Cannot draw with OpenGL ES 3: {}", SDL_GetError()));
  if (!options.isHidden) SDL_ShowWindow(result->_window);  // now that it stays
  SDL_GL_SetSwapInterval(1);
  return result;
}

Window::~Window() {
  if (_context) SDL_GL_DeleteContext(_context);
  if (_window) SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vector2Int Window::Size() const {
  Vector2Int size;
  SDL_GL_GetDrawableSize(_window, &size.x, &size.y);
  return size;
}

Vector2 Window::Scaled(const Vector2& point, float scale) const {
  if (scale == 1) return point;
  const Vector2 middle = Vector2(Size()) / 2;
  return middle + (point - middle) * scale;
}

/// Switches the display to its nearest mode of at least that size; false when that would be the desktop's own.
static bool TakeSmallerMode(SDL_Window* window, int width, int height) {
  const int display = std::max(0, SDL_GetWindowDisplayIndex(window));
  SDL_DisplayMode wanted{.w = width, .h = height}, nearest{}, desktop{};
  return SDL_GetDesktopDisplayMode(display, &desktop) == 0 && SDL_GetClosestDisplayMode(display, &wanted, &nearest) &&
         nearest.w < desktop.w && SDL_SetWindowDisplayMode(window, &nearest) == 0 &&
         SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN) == 0;
}

/// A window manager may refuse a size, as those do that lay windows out side by side. SDL for X11 doesn't notice and
/// goes on with what it has asked for: the picture would lie in a corner, and clicks would miss.
static void LearnSize(SDL_Window* window) {
  if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return;
  const SDL_GLContext context = SDL_GL_GetCurrentContext(), fresh = SDL_GL_CreateContext(window);
  if (!fresh) return;
  GLint view[4] = {};  // a new context begins with the whole window
  glGetIntegerv(GL_VIEWPORT, view);
  SDL_GL_MakeCurrent(window, context);
  SDL_GL_DeleteContext(fresh);
  SDL_SetWindowSize(window, view[2], view[3]);
}

void Window::Resize(int width, int height, bool isFullScreen) {
  if (SDL_GetWindowFlags(_window) & SDL_WINDOW_HIDDEN) return;  // its picture in memory can't grow
  if (isFullScreen && TakeSmallerMode(_window, width, height)) return;
  SDL_SetWindowFullscreen(_window, isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (isFullScreen) return;
  SDL_RestoreWindow(_window);  // a maximised one keeps its size, and SDL may have missed that it is
  // Each waits for the window manager up to 0.1 s. Without a graphics card that may be too short.
  for (int i = 0; i < 4; ++i) SDL_SetWindowSize(_window, width, height);
  LearnSize(_window);
  SDL_SetWindowPosition(_window, SDL_WINDOWPOS_CENTERED_DISPLAY(std::max(0, SDL_GetWindowDisplayIndex(_window))),
                        SDL_WINDOWPOS_CENTERED_DISPLAY(std::max(0, SDL_GetWindowDisplayIndex(_window))));
}

void Window::SetIcon(Picture icon) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.bytes.data(), icon.width, icon.height, 32,
                                                            icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  if (surface) SDL_SetWindowIcon(_window, surface);
  SDL_FreeSurface(surface);
}

bool Window::IsFullScreen() const { return SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }

bool Window::IsMinimized() const { return SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED; }

float Window::DotsPerInch() const {
  float dots = 0;
  return SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(_window)), &dots, nullptr, nullptr) == 0 && dots > 0
             ? dots
             : 96;
}

void Window::MakeCurrent() const {
  if (SDL_GL_GetCurrentContext() != _context) SDL_GL_MakeCurrent(_window, _context);
}

void Window::Present() {
  if (std::exchange(keepsPicture, false)) return;
  const bool isInFront = SDL_GetWindowFlags(_window) & SDL_WINDOW_INPUT_FOCUS;
  if (std::exchange(_waitsForDisplay, isInFront) != isInFront) SDL_GL_SetSwapInterval(isInFront);
  SDL_GL_SwapWindow(_window);
}

Picture Window::Capture() const {
  MakeCurrent();
  const Vector2Int size = Size();
  Picture picture(size.x, size.y);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.bytes.data());
  const size_t row = size_t(size.x) * 4;
  for (int y = 0; y < size.y / 2; ++y)
    std::swap_ranges(&picture.bytes[y * row], &picture.bytes[y * row] + row, &picture.bytes[(size.y - 1 - y) * row]);
  for (size_t i = 3; i < picture.bytes.size(); i += 4) picture.bytes[i] = 255;
  return picture;
}

}  // namespace engine

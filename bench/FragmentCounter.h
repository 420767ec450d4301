#pragma once
#include <memory>

namespace engine {
class Window;
}

/// Draws pictures of the current game at 1280x720 and counts how often a fragment is computed for them: for the screen,
/// for shadows and for whatever is hidden later. Without a graphics card the processor draws them, and counts alike.
/// With the pass in which a driver merges the samples of smooth edges when the window shows the picture.
class FragmentCounter {
 public:
  FragmentCounter();
  ~FragmentCounter();

  /// False where no driver counts.
  bool Works() const { return _window != nullptr; }
  /// Of the game as it looks now, for each pixel of the screen.
  double Count() const;

 private:
  std::unique_ptr<engine::Window> _window;
  unsigned _query = 0;
};

#pragma once

namespace engine {

class SceneObject;

/// While it exists, sounds that start are heard from the side on which the object is seen; those of screens, and of
/// what is not in the picture, from the middle. For a moment only: never across a wait.
class HeardFrom {
 public:
  explicit HeardFrom(const SceneObject& object);
  ~HeardFrom();
  HeardFrom(const HeardFrom&) = delete;
  HeardFrom& operator=(const HeardFrom&) = delete;

  /// -1 is left, 1 is right.
  static float Pan();

 private:
  float _before;
};

}  // namespace engine

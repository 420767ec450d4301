#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// Shows the pieces of a whole: of a tank, a map or an engine.
class IObjectProgressionView {
 public:
  virtual ~IObjectProgressionView() = default;
  virtual void GetPartAnimation(int partId, float duration) = 0;
  virtual void CompletePartAnimation(float duration) = 0;
  virtual void SetPartAsGained(int partId, bool isGained) = 0;
  /// Where a new piece flies to; none for a piece that has no place.
  virtual Ref<Rectangle> GetPartAbsorbtionRect(int partId) = 0;
  virtual Ref<SceneObject> GetViewGameObject() = 0;
};

/// The motions that all views of pieces share.
class PieceMotion {
 public:
  /// Too bright at once, then back to normal.
  static void Flash(Image& image, float duration);
  static void Wobble(SceneObject& object, float duration);
  // These two build up and end abruptly.
  static void Blaze(Image& image, float duration);
  static void Swell(SceneObject& object, float duration);
};

}  // namespace gearlock

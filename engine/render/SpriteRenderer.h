#pragma once
#include "engine/render/Colored.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Shows a sprite, upright in the object's own plane.
class SpriteRenderer : public Renderer, public IColored {
  ENGINE_CLASS(SpriteRenderer, Renderer)

 public:
  Ref<Sprite> GetSprite() const { return sprite; }
  void SetSprite(const Ref<Sprite>& value) { sprite = value; }
  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }

  bool sortsByPivot = true;  // else by its middle
  bool comesForward = true;  // out of the floor; false for paint on it, which what stands there should hide
  bool isFlippedX = false, isFlippedY = false;
  /// Above 0: the sprite's borders stay and the rest is stretched to this size.
  Vector2 size;

  /// The rectangle that it covers, in the object's own space.
  Rect LocalRect() const;
  Bounds GetBounds() const override;
  Vector3 SortingPoint() const override;
  void Paint(Painter& painter, const View& view) override;

 private:
  Ref<Sprite> sprite;
  Color color = Color::White();
};

}  // namespace engine

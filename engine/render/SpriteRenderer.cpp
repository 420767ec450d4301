#include "engine/render/SpriteRenderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

namespace engine {

DESCRIBE(SpriteRenderer) {
  FIELDS(sprite, color, sortsByPivot, comesForward, isFlippedX, isFlippedY, size);
  OPERATIONS(SetSprite, SetColor);
}

Rect SpriteRenderer::LocalRect() const {
  if (!sprite) return {};
  if (size == Vector2()) return sprite->WorldRect();
  const Vector2 pivot = sprite->GetDrawing().pivot;
  return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

Bounds SpriteRenderer::GetBounds() const {
  const Rect rect = LocalRect();
  const SceneObject& object = GetObject();
  const Vector3 corner = object.TransformPoint(rect.Min());
  Bounds bounds(corner, {});
  for (const Vector2& other : {Vector2(rect.x + rect.width, rect.y), rect.Max(), Vector2(rect.x, rect.y + rect.height)})
    bounds.Encapsulate(object.TransformPoint(other));
  return bounds;
}

Vector3 SpriteRenderer::SortingPoint() const {
  return sortsByPivot ? Position() : GetObject().TransformPoint(LocalRect().Center());
}

void SpriteRenderer::Paint(Painter& painter, const View& view) {
  if (!sprite || color.a <= 0) return;
  // Seen from above, what hangs below the pivot would sink into the floor: it comes forward, which changes no size.
  Matrix4 place = GetObject().LocalToWorld();
  const float steepness = -view.forward.y;
  if (comesForward && view.isOrthographic && steepness > 0.2f) {
    const Rect rect = LocalRect();
    const auto lowest = [&](const Vector3& axis, float from, float length, bool isFlipped) {
      const float rise = Dot(place.TransformVector(axis), view.up) * (isFlipped ? -1 : 1);
      return std::min(from * rise, (from + length) * rise);
    };
    const float below = lowest(Vector3::Right(), rect.x, rect.width, isFlippedX) +
                        lowest(Vector3::Up(), rect.y, rect.height, isFlippedY);
    const float forward = std::max(0.0f, -below) * std::sqrt(1 - steepness * steepness) / steepness;
    place = Matrix4::Translate(view.forward * -(forward + 0.02f)) * place;
  }
  painter.Transform(place * Matrix4::Scale({isFlippedX ? -1.0f : 1.0f, isFlippedY ? -1.0f : 1.0f, 1}));
  const Drawing& drawing = sprite->GetDrawing();
  if (size == Vector2())
    painter.DrawPicture(drawing, LocalRect(), GetTint(color));
  else
    painter.DrawPanel(drawing, LocalRect(), GetTint(color), 1 / drawing.unitsPerWorldUnit);
}

}  // namespace engine

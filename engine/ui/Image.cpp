#include "engine/ui/Image.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/object/Scratch.h"
#include "engine/render/Painter.h"
#include "engine/render/Sprite.h"

namespace engine {

DESCRIBE(Image) {
  FIELDS(sprite, fillAmount, fillSide, keepsAspect, borderScale);
  OPERATIONS(SetSprite, SetNativeSize, SetFillAmount);
}

void Image::SetNativeSize() {
  if (sprite) GetRectangle().SetSize(sprite->Size());
}
void Image::SetFillAmount(float value) { fillAmount = Clamp01(value); }

void Image::Paint(Painter& painter) {
  const Tint tint = GetTint();
  const float share = Clamp01(fillAmount);
  if (tint.color.a <= 0 || share <= 0) return;
  Rect rect = GetRectangle().LocalRect();
  const Drawing* drawing = sprite ? &sprite->GetDrawing() : nullptr;
  if (drawing && drawing->IsEmpty()) return;
  if (drawing && keepsAspect && rect.width > 0 && rect.height > 0) {
    const float scale = std::min(rect.width / drawing->size.x, rect.height / drawing->size.y);
    const Vector2 size = drawing->size * scale;
    rect = {rect.Center() - size / 2, size};
  }
  if (fillSide >= FillSide::Clockwise && share < 1) return PaintRound(painter, rect, tint, drawing, share);

  Rect part(0, 0, 1, 1);
  if (fillSide == FillSide::Left || fillSide == FillSide::Right) {
    part.width = share;
    if (fillSide == FillSide::Right) part.x = 1 - share;
  } else if (fillSide == FillSide::Bottom || fillSide == FillSide::Top) {
    part.height = share;
    if (fillSide == FillSide::Top) part.y = 1 - share;
  }
  const Rect at(rect.x + part.x * rect.width, rect.y + part.y * rect.height, part.width * rect.width,
                part.height * rect.height);
  if (!drawing)
    painter.DrawBox(at, tint.color);
  else if (drawing->border != Vector4())
    painter.DrawPanel(*drawing, at, tint, borderScale);  // a bar keeps its round ends
  else
    painter.DrawPicture(*drawing, at, tint, part);
}

/// The slice of a clock face, cut to the rectangle.
void Image::PaintRound(Painter& painter, const Rect& rect, const Tint& tint, const Drawing* drawing,
                       float share) const {
  Scratch<Vector2> rim;  // shares of the rectangle
  const float side = fillSide == FillSide::Clockwise ? 1.0f : -1.0f;
  const auto at = [&](float turn) {
    const float x = std::sin(turn * 2 * Pi) * side, y = std::cos(turn * 2 * Pi);
    const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    return Vector2(0.5f + x * reach, 0.5f + y * reach);
  };
  rim.push_back(at(0));
  for (float corner : {0.125f, 0.375f, 0.625f, 0.875f})
    if (corner < share) rim.push_back(at(corner));
  rim.push_back(at(share));
  Scratch<Vector3> points;
  Scratch<Vector2> coordinates;
  for (size_t i = 0; i + 1 < rim.size(); ++i)
    for (const Vector2& corner : {Vector2(0.5f, 0.5f), rim[i], rim[i + 1]}) {
      coordinates.push_back(corner);
      points.emplace_back(rect.x + corner.x * rect.width, rect.y + corner.y * rect.height, 0.0f);
    }
  Scratch<Color> colors;
  colors.resize(points.size(), Color::White());
  painter.DrawTriangles(points, colors, tint, drawing, coordinates);
}

}  // namespace engine

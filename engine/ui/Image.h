#pragma once
#include "engine/object/Enum.h"
#include "engine/ui/Graphic.h"

namespace engine {

class Sprite;

/// From which side an image fills up. `Clockwise` starts at the top.
ENGINE_ENUM(FillSide, Left, Right, Bottom, Top, Clockwise, Counterclockwise);

/// A sprite on a screen; a plain box without one. Borders of the sprite keep their size.
class Image : public Graphic {
  ENGINE_CLASS(Image, Graphic)

 public:
  FillSide fillSide = FillSide::Left;
  bool keepsAspect = false;
  float borderScale = 1;

  Ref<Sprite> GetSprite() const { return sprite; }
  void SetSprite(const Ref<Sprite>& value) { sprite = value; }
  /// Takes the sprite's own size.
  void SetNativeSize();
  /// 0..1, clamped; the part of the image that shows.
  float FillAmount() const { return fillAmount; }
  void SetFillAmount(float value);

  void Paint(Painter& painter) override;

 private:
  void PaintRound(Painter& painter, const Rect& rect, const Tint& tint, const Drawing* drawing, float share) const;

  Ref<Sprite> sprite;
  float fillAmount = 1;
};

}  // namespace engine

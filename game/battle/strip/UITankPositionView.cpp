/*
 * Places the object once, at start, from the camera's half height and aspect ratio, with an
 * optional scale for the screen's shape. Later changes of the camera or the window don't move it.
 */
#include "game/battle/strip/UITankPositionView.h"

#include "engine/render/Camera.h"

namespace gearlock {

DESCRIBE(UITankPositionView) {
  FIELDS(defaultScreenRatio, anchorType, isScaleWithHorizontal, anchorPos, cam);
  REQUIRED(cam);
}

void UITankPositionView::OnStart() {
  const float halfHeight = cam->orthographicSize, halfWidth = GetCurrentAspectRatio() * halfHeight;
  const Vector2 share = AnchorShare();
  // With an orthographic size of 5 and an aspect of 2, topRight gives (10, 5) plus anchorPos.
  GetObject().SetLocalPosition({Lerp(-halfWidth, halfWidth, share.x) + anchorPos.x,
                                Lerp(-halfHeight, halfHeight, share.y) + anchorPos.y, Position().z});
  if (!isScaleWithHorizontal) return;
  // An aspect of 2 against 16:9 gives 1.125; narrower screens shrink it.
  const float factor = GetCurrentAspectRatio() / defaultAspectRatio();
  const Vector3 scale = GetObject().LocalScale();
  GetObject().SetLocalScale({factor * scale.x, factor * scale.y, 1});
}

float UITankPositionView::GetCurrentAspectRatio() const { return cam->Aspect(); }

Vector2 UITankPositionView::AnchorShare() const {
  // In the order of UICameraAnchor, whose value is the index.
  constexpr Vector2 kShares[] = {{0.5f, 0.5f}, {0.5f, 1}, {0.5f, 0}, {0, 0.5f}, {1, 0.5f},
                                 {1, 1},       {0, 1},    {1, 0},    {0, 0}};
  return kShares[static_cast<int>(anchorType)];
}

}  // namespace gearlock

#pragma once
#include "engine/math/Rect.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiEvents.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class AtlasPicker;

/// One player's pointer in the overview. What it touches tells about itself.
class WorldMapInfoCursorView : public BaseView {
  ENGINE_CLASS(WorldMapInfoCursorView, BaseView)

 public:
  /// On the tank; only for somebody who plays on this device.
  void Activate() override;
  /// The ground that a point of the picture shows, at the cursor's height.
  Vector3 CameraViewportToCursorWorldPosition(Vector2 viewport) const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

  int _playerIndex = 0;  // from 0
  Ref<SpriteRenderer> _cursorSprite;
  Ref<AtlasPicker> _atlasFace;
  float _speedModifier = 10;  // units a second
  float _cursorYPos = 2.11f;
  Rect _roamingArea{0, 0, 1, 1};  // shares of the picture
};

/// On an image that covers the overview: a finger or the mouse sends the first cursor where it points. The map follows
/// the cursor, and would jump with it.
class WorldMapCursorPointer : public Component, public IControlListener, public IDragListener {
  ENGINE_CLASS(WorldMapCursorPointer, Component)

  void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
  void OnDrag(const PointerEvent& event) override;

  Tween _glide;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
}

namespace gearlock {

ENGINE_ENUM(UICameraAnchor, none, top, bot, left, right, topRight, topLeft, botRight, botLeft);

/// Puts its object, when it starts, at an edge or a corner of what an orthographic camera sees.
class UITankPositionView : public Component {
  ENGINE_CLASS(UITankPositionView, Component)

 public:
  bool IsAnchorUseTop() const { return AnchorShare().y == 1; }
  bool IsAnchorUseBot() const { return AnchorShare().y == 0; }
  bool IsAnchorUseTopOrBot() const { return IsAnchorUseTop() || IsAnchorUseBot(); }
  float GetCurrentAspectRatio() const;
  float defaultAspectRatio() const { return defaultScreenRatio.x / defaultScreenRatio.y; }

 private:
  void OnStart() override;
  /// From the lower left.
  Vector2 AnchorShare() const;

  Vector2 defaultScreenRatio{16, 9};
  UICameraAnchor anchorType = UICameraAnchor::none;
  bool isScaleWithHorizontal = false;  // grows on screens that are wider than the default
  Vector2 anchorPos;
  Ref<Camera> cam;
};

}  // namespace gearlock

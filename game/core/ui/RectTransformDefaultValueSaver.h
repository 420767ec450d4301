#pragma once
#include "engine/ui/Rectangle.h"
#include "game/core/Core.h"

namespace gearlock {

/// Remembers how a rectangle stood when it was first seen, so that tweens have a resting pose to come back to.
class RectTransformDefaultValueSaver : public Component {
  ENGINE_CLASS(RectTransformDefaultValueSaver, Component)

 public:
  Vector2 anchoredPositionDefault() { return Defaults().anchoredPosition; }
  Vector2 sizeDeltaDefault() { return Defaults().sizeDelta; }
  Vector3 localScaleDefault() { return Defaults().localScale; }
  Quaternion localRotationDefault() { return Defaults().localRotation; }

 private:
  struct Pose {
    Vector2 anchoredPosition, sizeDelta;
    Vector3 localScale;
    Quaternion localRotation;
  };

  void OnWake() override { Defaults(); }
  const Pose& Defaults();

  std::optional<Pose> _defaults;
};

class RectTransformDefaultValueSaverExtension {
 public:
  /// Adds one where there is none.
  static Ref<RectTransformDefaultValueSaver> GetSaverFrom(Ref<Rectangle> rt);

  static Vector2 AnchoredPositionDefault(Ref<Rectangle> rt) { return GetSaverFrom(rt)->anchoredPositionDefault(); }
  static Vector2 SizeDeltaDefault(Ref<Rectangle> rt) { return GetSaverFrom(rt)->sizeDeltaDefault(); }
  static Vector3 LocalScaleDefault(Ref<Rectangle> rt) { return GetSaverFrom(rt)->localScaleDefault(); }
  static Quaternion LocalRotationDefault(Ref<Rectangle> rt) { return GetSaverFrom(rt)->localRotationDefault(); }
};

}  // namespace gearlock

#pragma once
#include <array>
#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace engine {

class Camera;
class Canvas;

/// Distances from the four edges. In content one number for all, [sides, top and bottom] or [left, bottom, right, top].
struct Margins {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Margins&) const = default;
};
void ReadValue(Margins& value, const Json& node);
Json WriteValue(const Margins& value);

/// The part of the parent that a rectangle hangs on, in shares from its lower left. In content
///   "center", "top", "bottom", "left", "right", "top-left", "top-right", "bottom-left", "bottom-right": a point;
///   "stretch": the whole parent; "stretch-top", "stretch-middle", "stretch-bottom": its full width;
///   "stretch-left", "stretch-center", "stretch-right": its full height; or [x, y], or [min x, min y, max x, max y].
struct Anchors {
  Vector2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
  bool operator==(const Anchors&) const = default;
};
void ReadValue(Anchors& value, const Json& node);
Json WriteValue(const Anchors& value);

/// The place of a thing on a screen, in units of its canvas. It keeps the object's own position up to date, and takes
/// over what others write there.
///
///   "Rectangle": { "anchors": "top-left", "position": [20, -20], "size": [300, 80] }
///   "Rectangle": { "anchors": "stretch", "margins": 16 }
///
/// `position` and `size` count where the anchors are one point, `margins` where they stretch.
/// The pivot is the point that `position` places and about which the object turns. Untold, it lies where the anchors
/// are: the upper left corner for "top-left".
class Rectangle final : public Component {
  ENGINE_CLASS(Rectangle, Component)

 public:
  /// The object's own; null when it has none.
  static Rectangle* Of(const SceneObject& object);
  Rectangle* Parent() const;

  Vector2 AnchorMin() const;
  Vector2 AnchorMax() const;
  void SetAnchorMin(const Vector2& value);
  void SetAnchorMax(const Vector2& value);
  void SetAnchors(const Vector2& min, const Vector2& max);
  Vector2 Pivot() const;
  void SetPivot(const Vector2& value);

  /// Of the pivot, from its place between the anchors.
  Vector2 AnchoredPosition() const;
  void SetAnchoredPosition(const Vector2& value);
  Vector3 AnchoredPosition3D() const;
  void SetAnchoredPosition3D(const Vector3& value);
  /// The size beyond the anchors; the whole size where they are one point.
  Vector2 SizeDelta() const;
  void SetSizeDelta(const Vector2& value);
  /// Of the lower left and upper right corner, from their anchors.
  Vector2 OffsetMin() const;
  Vector2 OffsetMax() const;
  void SetOffsetMin(const Vector2& value);
  void SetOffsetMax(const Vector2& value);

  Vector2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  /// Whatever the anchors are.
  void SetSize(const Vector2& value);
  void SetWidth(float value) { SetSize({value, Height()}); }
  void SetHeight(float value) { SetSize({Width(), value}); }
  /// About the pivot, as the object's own coordinates are.
  Rect LocalRect() const;
  /// Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> WorldCorners() const;

  Ref<Canvas> GetCanvas() const;
  /// Where a point of the screen (pixels from the lower left) lies, in the object's own coordinates.
  Vector2 ScreenToLocal(const Vector2& screenPoint) const;
  Vector2 LocalToScreen(const Vector2& local) const;

  /// Places this and everything below it at once, instead of at the frame's end.
  void LayOutNow();

 protected:
  void OnWake() override;

 private:
  friend class Canvas;
  friend class LayoutContainer;
  friend class UiSystem;

  bool IsFree() const;
  /// Where the anchors hold the pivot, in the parent's coordinates.
  Vector2 Reference(const Vector2& parentSize, const Vector2& parentPivot) const;
  void TakeOver() const;
  void Place();
  void Place(const Vector2& parentSize, const Vector2& parentPivot);
  void PlaceBelow();
  void Change(const Vector2& offsetMin, const Vector2& offsetMax);
  void SetOffsets(const Vector2& min, const Vector2& max);
  Vector2 SizeIn(const Vector2& parentSize) const;

  Anchors anchors;
  std::optional<Vector2> pivot;
  // Position and size count on an axis whose anchors are one point, margins on a stretched one.
  mutable Vector2 position;
  Vector2 size{100, 100};
  mutable Margins margins;

  struct Placed {
    float x = 0, y = 0;
  };
  mutable Placed _placed;  // the object's position as it was written last
  Vector2 _noticedSize{-1, -1};
};

}  // namespace engine

/*
 * Keeps a rectangle's place relative to its parent and writes it to the object's local position.
 * On each axis, equal anchors use position and size, and differing ones use margins. Setters
 * translate either form into offsets, the distances of two opposite corners from their anchors;
 * SetOffsets stores them back, then Place moves the object and, where size or pivot may have
 * changed, PlaceBelow moves the children. _placed remembers the position last written, so that
 * TakeOver can notice when the object was moved directly and bring the fields up to date.
 */
#include "engine/ui/Rectangle.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(Rectangle) {
  FIELDS(anchors, pivot, position, size, margins);
  description.Field("placed", _placed);  // so that copies know whether somebody has moved them
  OPERATIONS(SetAnchorMin, SetAnchorMax, SetAnchoredPosition, SetSizeDelta, SetWidth, SetHeight, LayOutNow);
}

void ReadValue(Margins& value, const Json& node) {
  if (node.IsNumber()) {
    const float all = static_cast<float>(node.AsNumber());
    value = {all, all, all, all};
    return;
  }
  // A node that is neither a number nor a list leaves this empty and ends in the content error
  // below.
  std::vector<float> numbers;
  if (node.IsArray())
    for (const Json& item : node.Items()) ReadValue(numbers.emplace_back(), item);
  if (numbers.size() == 2)
    value = {numbers[0], numbers[1], numbers[0], numbers[1]};
  else if (numbers.size() == 4)
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
  else
    ThrowContentError(node, "margins are a number, [sides, top and bottom] or [left, bottom, right, top]");
}
Json WriteValue(const Margins& value) {
  Json list = Json::MakeArray();
  for (float side : {value.left, value.bottom, value.right, value.top}) list.Add(WriteValue(side));
  return list;
}

// Each entry is the lower left anchor, then the upper right one, as shares of the parent. An axis
// where both are equal is pinned; otherwise it stretches, so "stretch-top" is pinned in height
// only.
static constexpr std::pair<std::string_view, Anchors> kAnchors[] = {{"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},
                                                                    {"top", {{0.5f, 1}, {0.5f, 1}}},
                                                                    {"bottom", {{0.5f, 0}, {0.5f, 0}}},
                                                                    {"left", {{0, 0.5f}, {0, 0.5f}}},
                                                                    {"right", {{1, 0.5f}, {1, 0.5f}}},
                                                                    {"top-left", {{0, 1}, {0, 1}}},
                                                                    {"top-right", {{1, 1}, {1, 1}}},
                                                                    {"bottom-left", {{0, 0}, {0, 0}}},
                                                                    {"bottom-right", {{1, 0}, {1, 0}}},
                                                                    {"stretch", {{0, 0}, {1, 1}}},
                                                                    {"stretch-top", {{0, 1}, {1, 1}}},
                                                                    {"stretch-middle", {{0, 0.5f}, {1, 0.5f}}},
                                                                    {"stretch-bottom", {{0, 0}, {1, 0}}},
                                                                    {"stretch-left", {{0, 0}, {0, 1}}},
                                                                    {"stretch-center", {{0.5f, 0}, {0.5f, 1}}},
                                                                    {"stretch-right", {{1, 0}, {1, 1}}}};

void ReadValue(Anchors& value, const Json& node) {
  if (node.IsText()) {
    for (const auto& [name, anchors] : kAnchors)
      if (name == node.AsText()) {
        value = anchors;
        return;
      }
    ThrowContentError(node, "there are no anchors \"" + node.AsText() + "\"");
  }
  std::vector<float> n;
  if (node.IsArray())
    for (const Json& item : node.Items()) ReadValue(n.emplace_back(), item);
  if (n.size() == 2)
    value = {{n[0], n[1]}, {n[0], n[1]}};
  else if (n.size() == 4)
    value = {{n[0], n[1]}, {n[2], n[3]}};
  else
    ThrowContentError(node, "anchors are a name, [x, y] or [min x, min y, max x, max y]");
}
Json WriteValue(const Anchors& value) {
  // Needs an exact match, so that reading the name gives back the same numbers; other anchors are
  // written as four.
  for (const auto& [name, anchors] : kAnchors)
    if (anchors == value) return Json(std::string(name));
  Json list = Json::MakeArray();
  for (float number : {value.min.x, value.min.y, value.max.x, value.max.y}) list.Add(WriteValue(number));
  return list;
}

static Vector2 Flat(const Vector3& v) { return {v.x, v.y}; }
static Vector2 Times(const Vector2& a, const Vector2& b) { return {a.x * b.x, a.y * b.y}; }

// Compares the class itself, so a component of a derived class is not found.
Rectangle* Rectangle::Of(const SceneObject& object) {
  for (Component* component : object.Components())
    if (&component->GetClass() == &StaticClass()) return static_cast<Rectangle*>(component);
  return nullptr;
}
Rectangle* Rectangle::Parent() const {
  const SceneObject* parent = GetObject().Parent().Get();
  return parent ? Of(*parent) : nullptr;
}

Vector2 Rectangle::AnchorMin() const { return anchors.min; }
Vector2 Rectangle::AnchorMax() const { return anchors.max; }
void Rectangle::SetAnchorMin(const Vector2& value) { SetAnchors(value, anchors.max); }
void Rectangle::SetAnchorMax(const Vector2& value) { SetAnchors(anchors.min, value); }
// Keeps the offsets, not the place on the screen. They must be read before the anchors change,
// since the anchors decide which fields they come from. The pivot is fixed first, because an unset
// one would move with the anchors.
void Rectangle::SetAnchors(const Vector2& min, const Vector2& max) {
  const Vector2 low = OffsetMin(), high = OffsetMax();
  pivot = Pivot();
  anchors = {min, max};
  Change(low, high);
}

// An unset pivot lies midway between the anchors: (0, 1) for "top-left", (0.5, 0.5) for "stretch".
Vector2 Rectangle::Pivot() const { return pivot.value_or((anchors.min + anchors.max) / 2); }
// Anchored position and size stay, so the rectangle itself shifts. At 0 with a width of 100, going
// from pivot 0.5 to 0 turns the offsets -50 and 50 into 0 and 100.
void Rectangle::SetPivot(const Vector2& value) {
  const Vector2 at = AnchoredPosition(), delta = SizeDelta();
  pivot = value;
  Change(at - Times(value, delta), at - Times(value, delta) + delta);
}

// TakeOver comes first, so that a direct move of the object is included. With position 10, size
// 100 and pivot 0.5 the offsets are -40 and 60.
Vector2 Rectangle::OffsetMin() const {
  TakeOver();
  const Vector2 own = Pivot();
  return {anchors.min.x == anchors.max.x ? position.x - own.x * size.x : margins.left,
          anchors.min.y == anchors.max.y ? position.y - own.y * size.y : margins.bottom};
}
Vector2 Rectangle::OffsetMax() const {
  TakeOver();
  const Vector2 own = Pivot();
  return {anchors.min.x == anchors.max.x ? position.x + (1 - own.x) * size.x : -margins.right,
          anchors.min.y == anchors.max.y ? position.y + (1 - own.y) * size.y : -margins.top};
}
void Rectangle::SetOffsetMin(const Vector2& value) { Change(value, OffsetMax()); }
void Rectangle::SetOffsetMax(const Vector2& value) { Change(OffsetMin(), value); }

void Rectangle::SetOffsets(const Vector2& min, const Vector2& max) {
  const Vector2 own = Pivot();
  if (anchors.min.x == anchors.max.x) {
    size.x = max.x - min.x;
    position.x = min.x + own.x * size.x;
  } else {
    margins.left = min.x;
    // Margins count inwards and offsets towards the upper right, hence the minus.
    margins.right = -max.x;
  }
  if (anchors.min.y == anchors.max.y) {
    size.y = max.y - min.y;
    position.y = min.y + own.y * size.y;
  } else {
    margins.bottom = min.y;
    margins.top = -max.y;
  }
}

// Callers must have read the offsets beforehand: that runs TakeOver, which would otherwise run
// inside Place and overwrite the new values with the object's old position. The children come
// last, because their places depend on the new size and pivot.
void Rectangle::Change(const Vector2& offsetMin, const Vector2& offsetMax) {
  SetOffsets(offsetMin, offsetMax);
  Place();
  PlaceBelow();
}

Vector2 Rectangle::SizeDelta() const { return OffsetMax() - OffsetMin(); }
// The anchored position stays, so the rectangle grows about its pivot: with (0, 1) to the right
// and down.
void Rectangle::SetSizeDelta(const Vector2& value) {
  const Vector2 corner = AnchoredPosition() - Times(Pivot(), value);
  Change(corner, corner + value);
}
Vector2 Rectangle::AnchoredPosition() const { return OffsetMin() + Times(Pivot(), SizeDelta()); }
void Rectangle::SetAnchoredPosition(const Vector2& value) {
  const Vector2 shift = value - AnchoredPosition();
  SetOffsets(OffsetMin() + shift, OffsetMax() + shift);
  // The exact value, so that whoever compares what was written finds it.
  if (anchors.min.x == anchors.max.x) position.x = value.x;
  if (anchors.min.y == anchors.max.y) position.y = value.y;
  // Size and pivot are unchanged, so the children's local positions still hold and PlaceBelow
  // isn't needed.
  Place();
}
Vector3 Rectangle::AnchoredPosition3D() const {
  Vector3 value = AnchoredPosition();
  value.z = GetObject().LocalPosition().z;
  return value;
}
void Rectangle::SetAnchoredPosition3D(const Vector3& value) {
  SetAnchoredPosition({value.x, value.y});
  // Read after the call above, which has just written x and y.
  Vector3 local = GetObject().LocalPosition();
  local.z = value.z;
  GetObject().SetLocalPosition(local);
}

// Across a parent 800 wide, anchors 0 and 1 with margins 10 and 20 give 800 - 10 - 20 = 770.
Vector2 Rectangle::SizeIn(const Vector2& parentSize) const {
  return {
      anchors.min.x == anchors.max.x ? size.x
                                     : parentSize.x * (anchors.max.x - anchors.min.x) - margins.left - margins.right,
      anchors.min.y == anchors.max.y ? size.y
                                     : parentSize.y * (anchors.max.y - anchors.min.y) - margins.bottom - margins.top};
}
Vector2 Rectangle::Size() const {
  const bool isStretched = anchors.min.x != anchors.max.x || anchors.min.y != anchors.max.y;
  // Climbs only while rectangles are stretched, since pinned ones know their size. A missing
  // parent counts as size zero.
  const Rectangle* parent = isStretched ? Parent() : nullptr;
  return SizeIn(parent ? parent->Size() : Vector2());
}
// The parent's part of the size is the same before and after, so the difference suffices: with
// delta -30 and size 770, asking for 500 gives -300.
void Rectangle::SetSize(const Vector2& value) { SetSizeDelta(SizeDelta() + value - Size()); }

Rect Rectangle::LocalRect() const {
  const Vector2 own = Size();
  return {-Times(Pivot(), own), own};
}
std::array<Vector3, 4> Rectangle::WorldCorners() const {
  // The corners go round from the lower left by the upper left and upper right to the lower right.
  const Rect rect = LocalRect();
  const Matrix4& world = GetObject().LocalToWorld();
  return {world.TransformPoint(rect.Min()), world.TransformPoint({rect.x, rect.y + rect.height, 0}),
          world.TransformPoint(rect.Max()), world.TransformPoint({rect.x + rect.width, rect.y, 0})};
}

Ref<Canvas> Rectangle::GetCanvas() const { return FindAbove<Canvas>(true); }
Vector2 Rectangle::ScreenToLocal(const Vector2& screenPoint) const {
  const Ref<Canvas> canvas = GetCanvas();
  // Without a canvas, screen points are taken as world points.
  return canvas ? canvas->ScreenToLocal(GetObject(), screenPoint)
                : Flat(GetObject().InverseTransformPoint(screenPoint));
}
Vector2 Rectangle::LocalToScreen(const Vector2& local) const {
  const Ref<Canvas> canvas = GetCanvas();
  return canvas ? canvas->LocalToScreen(GetObject(), local) : Flat(GetObject().TransformPoint(local));
}

void Rectangle::LayOutNow() { UiSystem::Current().LayOut(*this); }
void Rectangle::OnWake() { Place(); }

// A canvas, or what has no parent, stands where its object stands.
bool Rectangle::IsFree() const { return !GetObject().Parent() || (!Parent() && GetObject().Find<Canvas>()); }

// Where the pivot would be with zero offsets, measured from the parent's pivot, which is the
// origin of local positions. In a parent of 800 by 600 with pivot 0.5, 0.5, anchors at (0, 1) give
// (-400, 300).
Vector2 Rectangle::Reference(const Vector2& parentSize, const Vector2& parentPivot) const {
  const Vector2 own = Pivot();
  const Vector2 between = anchors.min + Times(own, anchors.max - anchors.min);
  return Times(between - parentPivot, parentSize);
}

void Rectangle::TakeOver() const {
  const Vector3 local = GetObject().LocalPosition();
  // Equal values mean that the object still stands where it was last placed, so the fields are
  // current.
  if ((local.x == _placed.x && local.y == _placed.y) || IsFree()) return;
  const Rectangle* parent = Parent();
  const Vector2 at = Vector2(local.x, local.y) - (parent ? Reference(parent->Size(), parent->Pivot()) : Vector2());
  _placed = {local.x, local.y};
  if (anchors.min.x == anchors.max.x) {
    position.x = at.x;
  } else {
    // The bracket is the anchored position that the margins stand for. With margins 10 and 20 and
    // pivot 0.5 it is -5; an object now at 15 shifts by 20, giving 30 and 0. Their sum stays 30,
    // so the size does too.
    const float shift = at.x - (margins.left - Pivot().x * (margins.left + margins.right));
    margins.left += shift;
    margins.right -= shift;
  }
  if (anchors.min.y == anchors.max.y) {
    position.y = at.y;
  } else {
    const float shift = at.y - (margins.bottom - Pivot().y * (margins.bottom + margins.top));
    margins.bottom += shift;
    margins.top -= shift;
  }
}

void Rectangle::Place() {
  if (IsFree()) return;
  const Rectangle* parent = Parent();
  if (parent)
    Place(parent->Size(), parent->Pivot());
  else
    Place({}, {});
}

void Rectangle::Place(const Vector2& parentSize, const Vector2& parentPivot) {
  // Must come before _placed is overwritten: AnchoredPosition runs TakeOver, which compares with
  // the old value, and a direct move would be lost.
  const Vector2 at = AnchoredPosition() + Reference(parentSize, parentPivot);
  Vector3 local = GetObject().LocalPosition();
  // Recorded even when the object needn't move, so that the next TakeOver finds nothing to do.
  _placed = {at.x, at.y};
  if (local.x == at.x && local.y == at.y) return;
  local.x = at.x;
  local.y = at.y;
  GetObject().SetLocalPosition(local);
}

void Rectangle::PlaceBelow() {
  const Vector2 own = Size(), center = Pivot();
  for (SceneObject* child : GetObject().ChildObjects())
    if (Rectangle* rectangle = Of(*child)) {
      rectangle->Place(own, center);
      // Only a stretched child can have changed its size with this one. Below a pinned child all
      // local positions still hold, so the walk stops there.
      if (rectangle->anchors.min != rectangle->anchors.max) rectangle->PlaceBelow();
    }
}

}  // namespace engine

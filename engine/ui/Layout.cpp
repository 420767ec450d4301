/*
 * Measures rectangles and places them in rows, columns and grids, or fits one to its contents.
 * WantedSize gives an item's size; with an enabled FitContent it asks the components beside it,
 * and a nested container answers through PreferredSize, so the question can run down the tree.
 * Arrange only computes slots inside the padding. LayoutContainer::Apply turns these into anchors,
 * sizes and positions and remembers them. Measuring and arranging gather children through the same
 * PlacedBelow, so both count the same ones.
 */
#include "engine/ui/Layout.h"

#include "engine/object/Describe.h"
#include "engine/object/Scratch.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(FitContent) {
  FIELDS(fitsWidth, fitsHeight, minimumSize);
  REQUIRES(Rectangle);
}
DESCRIBE(LayoutItem) {
  FIELDS(grows, minimumSize, isIgnored);
  REQUIRES(Rectangle);
}
DESCRIBE(LayoutContainer) {
  FIELDS(padding, alignment);
  OPERATIONS(LayOutNow);
  REQUIRES(Rectangle);
}
DESCRIBE(LineLayout) {
  FIELDS(spacing, fillsAcross, spreads);
  OPERATIONS(SetSpacing);
}
DESCRIBE(HorizontalLayout) {}
DESCRIBE(VerticalLayout) {}
DESCRIBE(GridLayout) { FIELDS(cellSize, spacing, columns); }

/// The size that an item wants, with a given width or, below 0, a free one.
static Vector2 WantedSize(const Rectangle& item, float width) {
  Vector2 size = item.Size();
  if (width >= 0) size.x = width;
  const Ref<FitContent> fit = item.Find<FitContent>();
  if (!fit || !fit->IsEnabled()) return size;
  Vector2 preferred = fit->minimumSize;
  // The largest answer counts on each axis, and never less than the minimum. Components get -1
  // only when the width is both fitted and open; otherwise they get the width that will hold, so
  // that a height can follow from it.
  for (Component* component : item.GetObject().Components())
    if (const auto* part = dynamic_cast<ILayoutSized*>(component))
      preferred = Max(preferred, part->PreferredSize(fit->fitsWidth && width < 0 ? -1 : size.x));
  if (fit->fitsWidth && width < 0) size.x = preferred.x;
  if (fit->fitsHeight) size.y = preferred.y;
  return size;
}

// A fitted width is asked for as open (-1); an unfitted one is passed as it is, so that only the
// height can change.
void FitContent::Apply() {
  Rectangle& own = *Rectangle::Of(GetObject());
  const Vector2 size = WantedSize(own, fitsWidth ? -1 : own.Width());
  if (size != own.Size()) own.SetSize(size);
}

void LayoutContainer::LayOutNow() { UiSystem::Current().LayOut(*Rectangle::Of(GetObject())); }

/// Of a container's children, in order.
static Scratch<Rectangle*> PlacedBelow(const SceneObject& container) {
  Scratch<Rectangle*> items;
  for (SceneObject* child : container.ChildObjects()) {
    if (!child->IsActiveSelf()) continue;
    Rectangle* rectangle = Rectangle::Of(*child);
    if (!rectangle) continue;
    if (const Ref<LayoutItem> item = child->Find<LayoutItem>(); item && item->isIgnored) continue;
    items.push_back(rectangle);
  }
  return items;
}

std::vector<Rectangle*> LayoutContainer::Items() const {
  const Scratch<Rectangle*> items = PlacedBelow(GetObject());
  return {items.begin(), items.end()};
}

// The names run in rows of three, so the remainder gives the column and the quotient the row.
// Right is 5: 5 % 3 = 2 gives 1 across, and 5 / 3 = 1 gives 0.5 down.
Vector2 LayoutContainer::AlignmentShares() const {
  const int place = static_cast<int>(alignment);
  return {static_cast<float>(place % 3) / 2, static_cast<float>(place / 3) / 2};
}

void LayoutContainer::Apply(bool isForced) {
  Rectangle& own = *Rectangle::Of(GetObject());
  const Vector2 room = own.Size() - Vector2(padding.left + padding.right, padding.bottom + padding.top);
  std::vector<Slot> slots = Arrange(room);
  // With equal slots, children that a tween has shifted stay where they are, unless the pass is
  // forced.
  if (!isForced && slots == _applied) return;
  for (const Slot& slot : slots) {
    Rectangle& item = *slot.item;
    // Slots count from the upper left corner, so items are pinned there. This must come before
    // size and position, because both are stored relative to the anchors.
    if (item.AnchorMin() != Vector2(0, 1) || item.AnchorMax() != Vector2(0, 1)) item.SetAnchors({0, 1}, {0, 1});
    if (item.Size() != slot.size) item.SetSize(slot.size);
    // The position is that of the pivot, with y upwards. With padding.top 10, corner.y 20, height
    // 40 and pivot.y 0.5 it is -10 - 20 - 20 = -50.
    const Vector2 pivot = item.Pivot();
    item.SetAnchoredPosition({padding.left + slot.corner.x + pivot.x * slot.size.x,
                              -padding.top - slot.corner.y - (1 - pivot.y) * slot.size.y});
  }
  _applied = std::move(slots);
}

Vector2 LineLayout::PreferredSize(float width) const {
  const bool isColumn = IsColumn();
  const float sides = padding.left + padding.right, ends = padding.bottom + padding.top;
  float along = 0, across = 0;
  const Scratch<Rectangle*> items = PlacedBelow(GetObject());
  for (Rectangle* item : items) {
    // Only a column that fills across knows its children's width beforehand; otherwise they choose
    // it.
    Vector2 size = WantedSize(*item, isColumn && fillsAcross && width >= 0 ? width - sides : -1);
    if (const Ref<LayoutItem> rule = item->Find<LayoutItem>()) {
      if (rule->grows.x > 0) size.x = rule->minimumSize.x;
      if (rule->grows.y > 0) size.y = rule->minimumSize.y;
    }
    along += isColumn ? size.y : size.x;
    across = std::max(across, isColumn ? size.x : size.y);
  }
  if (!items.empty()) along += spacing * static_cast<float>(items.size() - 1);
  return isColumn ? Vector2(across + sides, along + ends) : Vector2(along + sides, across + ends);
}

std::vector<LayoutContainer::Slot> LineLayout::Arrange(const Vector2& room) const {
  const bool isColumn = IsColumn();
  const auto along = [&](Vector2& v) -> float& { return isColumn ? v.y : v.x; };
  const auto across = [&](Vector2& v) -> float& { return isColumn ? v.x : v.y; };
  Vector2 free = room;
  const Scratch<Rectangle*> items = PlacedBelow(GetObject());
  std::vector<Slot> slots;
  slots.reserve(items.size());
  Scratch<float> shares;
  float allShares = 0;
  for (Rectangle* item : items) {
    Vector2 size = WantedSize(*item, isColumn && fillsAcross ? room.x : -1);
    if (fillsAcross) across(size) = across(free);
    float share = 0;
    if (const Ref<LayoutItem> rule = item->Find<LayoutItem>()) {
      Vector2 grows = rule->grows, minimum = rule->minimumSize;
      if (across(grows) > 0) across(size) = across(free);
      if ((share = along(grows)) > 0) along(size) = along(minimum);
    }
    shares.push_back(share);
    allShares += share;
    slots.push_back({item, {}, size});
  }
  if (slots.empty()) return slots;
  float left = along(free) - spacing * static_cast<float>(slots.size() - 1);
  for (Slot& slot : slots) left -= along(slot.size);
  float gap = spacing, at = 0;
  Vector2 align = AlignmentShares();
  // Leftover room goes to growing items first, by share: 90 split 1 to 2 adds 30 and 60. Without
  // such items, spreads widens the gaps. Otherwise the group moves as one; centred with 40 too
  // little room, it starts at -20.
  if (allShares > 0 && left > 0) {
    for (size_t i = 0; i < slots.size(); ++i) along(slots[i].size) += left * shares[i] / allShares;
  } else if (spreads && left > 0 && slots.size() > 1) {
    gap += left / static_cast<float>(slots.size() - 1);
  } else {
    at = left * along(align);
  }
  for (Slot& slot : slots) {
    along(slot.corner) = at;
    across(slot.corner) = (across(free) - across(slot.size)) * across(align);
    at += along(slot.size) + gap;
  }
  return slots;
}

int GridLayout::ColumnsIn(float width) const {
  if (columns > 0) return columns;
  // The last cell has no gap after it, so one gap is added before dividing: 320 wide with cells of
  // 100 and gaps of 10 gives 330.01 / 110, thus 3 columns. The 0.01 absorbs rounding.
  return std::max(1, static_cast<int>((width + spacing.x + 0.01f) / std::max(1.0f, cellSize.x + spacing.x)));
}

Vector2 GridLayout::PreferredSize(float width) const {
  const int count = static_cast<int>(PlacedBelow(GetObject()).size());
  const float sides = padding.left + padding.right;
  // With an open width and no fixed columns, all children go in one row. An empty grid still asks
  // for the width of one cell, but for no rows.
  const int across =
      std::max(1, width < 0 && columns == 0 ? count : std::min(std::max(1, count), ColumnsIn(width - sides)));
  const int rows = (count + across - 1) / across;
  const auto length = [](int cells, float size, float gap) {
    return cells == 0 ? 0 : static_cast<float>(cells) * (size + gap) - gap;
  };
  return {length(across, cellSize.x, spacing.x) + sides,
          length(rows, cellSize.y, spacing.y) + padding.bottom + padding.top};
}

std::vector<LayoutContainer::Slot> GridLayout::Arrange(const Vector2& room) const {
  const std::vector<Rectangle*> items = Items();
  const int count = static_cast<int>(items.size());
  const int across = std::min(ColumnsIn(room.x), std::max(1, count));
  const int rows = (count + across - 1) / across;
  const Vector2 pace = cellSize + spacing, align = AlignmentShares();
  // One spacing is given back for the gap that the last column and row don't have: 340 - 3 * 110 +
  // 10 leaves 20 to align.
  const Vector2 rest{room.x - static_cast<float>(across) * pace.x + spacing.x,
                     room.y - static_cast<float>(rows) * pace.y + spacing.y};
  std::vector<Slot> slots;
  slots.reserve(items.size());
  for (int i = 0; i < count; ++i)
    slots.push_back({items[static_cast<size_t>(i)],
                     {rest.x * align.x + static_cast<float>(i % across) * pace.x,
                      rest.y * align.y + static_cast<float>(i / across) * pace.y},
                     cellSize});
  return slots;
}

}  // namespace engine

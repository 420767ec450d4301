#pragma once
#include <vector>

#include "engine/object/Enum.h"
#include "engine/ui/Rectangle.h"

namespace engine {

/// A component that knows how big its object would like to be.
class ILayoutSized {
 public:
  virtual ~ILayoutSized() = default;
  /// `width`: what it will get, for heights that depend on it; below 0 when that is open.
  virtual Vector2 PreferredSize(float width) const = 0;
};

/// Gives its own rectangle the size that its label or container prefers.
class FitContent : public Component {
  ENGINE_CLASS(FitContent, Component)

 public:
  bool fitsWidth = false, fitsHeight = true;
  Vector2 minimumSize;

 private:
  friend class UiSystem;
  void Apply();
};

/// Tells a container how to treat one of its children.
class LayoutItem : public Component {
  ENGINE_CLASS(LayoutItem, Component)

 public:
  Vector2 grows;  // shares of the room that is left over, across and up; such a child starts at its minimum size
  Vector2 minimumSize;
  bool isIgnored = false;
};

ENGINE_ENUM(LayoutAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

/// Places its active children in order. It does so when something has changed, so that tweens can move them in
/// between, and on request.
class LayoutContainer : public Component, public ILayoutSized {
  ENGINE_CLASS(LayoutContainer, Component)

 public:
  Margins padding;
  LayoutAlignment alignment = LayoutAlignment::TopLeft;

  void LayOutNow();

 protected:
  struct Slot {
    Rectangle* item;
    Vector2 corner;  // upper left, from the container's own, y downwards
    Vector2 size;
    bool operator==(const Slot&) const = default;
  };
  /// In order. Inside the padding.
  virtual std::vector<Slot> Arrange(const Vector2& room) const = 0;
  std::vector<Rectangle*> Items() const;
  Vector2 AlignmentShares() const;

 private:
  friend class UiSystem;
  void Apply(bool isForced);

  std::vector<Slot> _applied;
};

/// A row or a column.
class LineLayout : public LayoutContainer {
  ENGINE_CLASS(LineLayout, LayoutContainer)

 public:
  float spacing = 0;
  bool fillsAcross = false;  // makes children as high as the row, or as wide as the column
  bool spreads = false;      // puts what is left over between the children

  void SetSpacing(float value) { spacing = value; }
  Vector2 PreferredSize(float width) const override;

 protected:
  std::vector<Slot> Arrange(const Vector2& room) const override;
  virtual bool IsColumn() const = 0;
};

class HorizontalLayout : public LineLayout {
  ENGINE_CLASS(HorizontalLayout, LineLayout)
 protected:
  bool IsColumn() const override { return false; }
};

class VerticalLayout : public LineLayout {
  ENGINE_CLASS(VerticalLayout, LineLayout)
 protected:
  bool IsColumn() const override { return true; }
};

/// Cells of one size, row by row.
class GridLayout : public LayoutContainer {
  ENGINE_CLASS(GridLayout, LayoutContainer)

 public:
  Vector2 cellSize{100, 100}, spacing;
  int columns = 0;  // 0: as many as fit

  Vector2 PreferredSize(float width) const override;

 protected:
  std::vector<Slot> Arrange(const Vector2& room) const override;

 private:
  int ColumnsIn(float width) const;
};

}  // namespace engine

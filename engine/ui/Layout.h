#pragma once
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

/// Tells a container how to treat one of its children. Sizes below 0 are left to the child's content.
class LayoutItem : public Component {
  ENGINE_CLASS(LayoutItem, Component)

 public:
  Vector2 preferredSize{-1, -1}, minimumSize{-1, -1};
  Vector2 grows;  // share of the room that is left over
  bool isIgnored = false;
};

/// Where children stand in a container, or a container's rows in it.
ENGINE_ENUM(LayoutAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

/// Places its active children in order, each frame and on request.
class LayoutContainer : public Component, public ILayoutSized {
  ENGINE_CLASS(LayoutContainer, Component)

 public:
  Margins padding;
  LayoutAlignment alignment = LayoutAlignment::TopLeft;

  void LayOutNow() { Rectangle::Of(GetObject())->LayOutNow(); }

 protected:
  friend class UiSystem;
  virtual void Arrange() = 0;
  List<Rectangle*> Items() const;
  void Put(Rectangle& item, const Vector2& fromTopLeft, const Vector2& size, bool setsWidth, bool setsHeight) const;
};

/// A row or a column.
class LineLayout : public LayoutContainer {
  ENGINE_CLASS(LineLayout, LayoutContainer)

 public:
  float spacing = 0;
  bool sizesChildren = true;     // gives each the size that it prefers; off: children keep theirs
  bool fillsAcross = true;       // with sizesChildren: children are as high as the row, or as wide as the column
  bool spreadsChildren = false;  // shares what is left over among all

  Vector2 PreferredSize(float width) const override;

 protected:
  void Arrange() override;
  virtual int Axis() const = 0;
};

class HorizontalLayout : public LineLayout {
  ENGINE_CLASS(HorizontalLayout, LineLayout)
 protected:
  int Axis() const override { return 0; }
};

class VerticalLayout : public LineLayout {
  ENGINE_CLASS(VerticalLayout, LineLayout)
 protected:
  int Axis() const override { return 1; }
};

/// Cells of one size, row by row.
class GridLayout : public LayoutContainer {
  ENGINE_CLASS(GridLayout, LayoutContainer)

 public:
  Vector2 cellSize{100, 100}, spacing;
  int columns = 0;  // 0: as many as fit

  Vector2 PreferredSize(float width) const override;

 protected:
  void Arrange() override;

 private:
  int ColumnsIn(float width) const;
};

/// Gives its own rectangle the size that its content prefers.
class FitContent : public Component {
  ENGINE_CLASS(FitContent, Component)

 public:
  bool fitsWidth = false, fitsHeight = true;
};

}  // namespace engine

#pragma once
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/render/Colored.h"
#include "engine/render/Renderer.h"

namespace engine {

/// A band through points that always faces the viewer.
class LineRenderer : public Renderer, public IColored {
  ENGINE_CLASS(LineRenderer, Renderer)

 public:
  const List<Vector3>& Points() const { return points; }
  void SetPoints(const List<Vector3>& value) { points = value; }
  void SetPointCount(int count) { points.Resize(count); }
  void SetPoint(int index, const Vector3& point) { points[index] = point; }
  Vector3 Point(int index) const { return points[index]; }

  const Gradient& GetGradient() const { return gradient; }
  void SetGradient(const Gradient& value) { gradient = value; }
  Color GetColor() const override { return gradient.Evaluate(0); }
  void SetColor(const Color& color) override;  // along the whole line

  float width = 0.1f;
  Curve widths;    // factors along the line; none: 1
  float edge = 0;  // of another colour, to either side
  Color edgeColor = Color::Black();
  bool isInWorld = true;

  Bounds GetBounds() const override;
  Vector3 SortingPoint() const override { return GetBounds().center; }
  void Paint(Painter& painter, const View& view) override;

 private:
  List<Vector3> points;
  Gradient gradient;
};

/// A band along the way that the object has come.
class TrailRenderer : public Renderer, public IColored {
  ENGINE_CLASS(TrailRenderer, Renderer)

 public:
  const Gradient& GetGradient() const { return gradient; }
  void SetGradient(const Gradient& value) { gradient = value; }  // from the object to the end
  Color GetColor() const override { return gradient.Evaluate(0); }
  void SetColor(const Color& color) override;

  float seconds = 0.5f;  // how old its end is
  float width = 0.2f, endWidth = 0;
  float step = 0.1f;  // way between two points
  bool isEmitting = true;

  void Clear() { _points.clear(); }
  void Advance();  // each frame, by the render system
  void Paint(Painter& painter, const View& view) override;

 protected:
  void OnDisabled() override;

 private:
  struct Point {
    Vector3 position;
    double time;
  };
  Gradient gradient;
  std::vector<Point> _points;  // oldest first
};

}  // namespace engine

#pragma once
#include "engine/render/Renderer.h"

namespace engine {

/// Plain lines in the world, for developers. Components that have something to show write into the one beside them.
class DebugLines : public Renderer {
  ENGINE_CLASS(DebugLines, Renderer)

 public:
  struct Line {
    Vector3 from, to;
    bool operator==(const Line&) const = default;
  };

  void AddBox(const Vector3& center, const Vector3& size);

  Bounds GetBounds() const override;
  void Paint(Painter& painter, const View& view) override;

  List<Line> lines;
  Color color = Color::White();
  float width = 0.08f;
};

}  // namespace engine

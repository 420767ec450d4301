#include "engine/render/LineRenderer.h"

#include "engine/object/Describe.h"
#include "engine/object/Scratch.h"
#include "engine/render/Painter.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(LineRenderer) {
  FIELDS(points, gradient, width, widths, edge, edgeColor, isInWorld);
  OPERATIONS(SetColor);
}
DESCRIBE(TrailRenderer) {
  FIELDS(gradient, seconds, width, endWidth, step, isEmitting);
  OPERATIONS(Clear, SetColor);
}

namespace {
Gradient Plain(const Color& color) { return {{{0, color}}, {{0, color.a}}}; }
}  // namespace

void LineRenderer::SetColor(const Color& color) { gradient = Plain(color); }
void TrailRenderer::SetColor(const Color& color) { gradient = Plain(color); }

Bounds LineRenderer::GetBounds() const {
  if (points.IsEmpty()) return {Position(), {}};
  const auto place = [&](int i) { return isInWorld ? points[i] : GetObject().TransformPoint(points[i]); };
  Bounds bounds(place(0), {});
  for (int i = 1; i < points.Count(); ++i) bounds.Encapsulate(place(i));
  return bounds;
}

void LineRenderer::Paint(Painter& painter, const View&) {
  if (points.Count() < 2) return;
  const Scratch<Vector3> places(points);
  const size_t count = places.size();
  Scratch<float> ways, sizes;
  Scratch<Color> colors;
  ways.push_back(0);
  for (size_t i = 1; i < count; ++i) ways.push_back(ways.back() + Distance(places[i], places[i - 1]));
  for (const float way : ways) {
    const float share = ways.back() > 0 ? way / ways.back() : 0;
    sizes.push_back(width * (widths.Keys().empty() ? 1 : widths.Evaluate(share)));
    colors.push_back(gradient.Evaluate(share));
  }
  painter.Transform(isInWorld ? Matrix4() : GetObject().LocalToWorld());
  if (edge > 0) {
    Scratch<float> widerSizes;
    for (const float size : sizes) widerSizes.push_back(size + 2 * edge);
    Scratch<Color> edgeColors;
    edgeColors.assign(count, edgeColor);
    painter.DrawBand(places, widerSizes, edgeColors, GetTint(Color::White()));
  }
  painter.DrawBand(places, sizes, colors, GetTint(Color::White()));
}

void TrailRenderer::OnDisabled() {
  Renderer::OnDisabled();
  Clear();
}

void TrailRenderer::Advance() {
  const double now = Time::NowExact();
  if (isEmitting && (_points.empty() || Distance(_points.back().position, Position()) >= step))
    _points.push_back({Position(), now});
  const auto fresh =
      std::find_if(_points.begin(), _points.end(), [&](const Point& p) { return now - p.time <= seconds; });
  _points.erase(_points.begin(), fresh);
}

void TrailRenderer::Paint(Painter& painter, const View&) {
  if (_points.empty() || seconds <= 0) return;
  const size_t count = _points.size() + 1;
  Scratch<Vector3> places;
  Scratch<float> sizes;
  Scratch<Color> colors;
  places.assign(count, Position());
  sizes.assign(count, width);
  colors.assign(count, gradient.Evaluate(0));
  for (size_t i = 1; i < count; ++i) {
    const Point& point = _points[count - 1 - i];
    const float share = float((Time::NowExact() - point.time) / seconds);
    places[i] = point.position;
    sizes[i] = Lerp(width, endWidth, share);
    colors[i] = gradient.Evaluate(share);
  }
  painter.Transform({});
  painter.DrawBand(places, sizes, colors, GetTint(Color::White()));
}

}  // namespace engine

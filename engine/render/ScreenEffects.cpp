#include "engine/render/ScreenEffects.h"

#include "engine/asset/Assets.h"
#include "engine/object/Describe.h"
#include "engine/render/Painter.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(ScreenEffect) {}
DESCRIBE(PostProfile) { FIELDS(tint, vignette); }
DESCRIBE(PostProcessing) {
  FIELDS(profile);
  OPERATIONS(SetProfile);
}
DESCRIBE(RadialBlur) {
  FIELDS(blurWidth, blurStrength);
  OPERATIONS(SetBlurWidth);
}
DESCRIBE(RenderTexture) {}

namespace {

GameLocal<Map<std::string, Ref<RenderTexture>>> globalTextures;

void LookAtScreen(Painter& painter) {
  painter.Look(View::Screen(painter.ScreenSize()));
  painter.Transform({});
}

}  // namespace

void PostProcessing::Paint(Painter& painter, const Rect& pixels) {
  if (!profile || profile->vignette.a <= 0) return;
  LookAtScreen(painter);
  // A frame whose inner edge is clear.
  const Vector2 in = pixels.Size() * 0.28f, a = pixels.Min(), b = pixels.Max();
  const Vector3 outer[] = {{a.x, a.y}, {a.x, b.y}, {b.x, b.y}, {b.x, a.y}};
  const Vector3 inner[] = {
      {a.x + in.x, a.y + in.y}, {a.x + in.x, b.y - in.y}, {b.x - in.x, b.y - in.y}, {b.x - in.x, a.y + in.y}};
  const Color edge = profile->vignette, clear = edge.WithAlpha(0);
  std::vector<Vector3> points;
  std::vector<Color> colors;
  for (int i = 0; i < 4; ++i) {
    const int next = (i + 1) % 4;
    points.insert(points.end(), {outer[i], outer[next], inner[i], outer[next], inner[next], inner[i]});
    colors.insert(colors.end(), {edge, edge, clear, edge, clear, clear});
  }
  painter.DrawTriangles(points, colors);
}

void RadialBlur::Paint(Painter& painter, const Rect& pixels) {
  const float strength = Clamp01(std::abs(blurWidth) * blurStrength);
  if (strength <= 0) return;
  LookAtScreen(painter);
  const Vector2 middle = pixels.Center();
  const float reach = pixels.Size().Length() / 2;
  constexpr int streaks = 40;
  std::vector<Vector3> points;
  std::vector<Color> colors;
  const int beat = int(Time::UnscaledNow() * 20);
  for (int i = 0; i < streaks; ++i) {
    const float jitter = float((i * 7919 + beat * 104729) % 97) / 97;
    const float angle = (i + jitter * 0.8f) * 2 * Pi / streaks, half = 0.006f + 0.012f * jitter;
    const auto at = [&](float turn, float distance) {
      return Vector3(middle + Vector2(std::cos(angle + turn), std::sin(angle + turn)) * (reach * distance));
    };
    points.insert(points.end(), {at(-half, 1.1f), at(half, 1.1f), at(0, 1 - 0.6f * strength * (0.5f + jitter / 2))});
    const Color color(1, 1, 1, 0.5f * strength);
    colors.insert(colors.end(), {color, color, color.WithAlpha(0)});
  }
  painter.DrawTriangles(points, colors);
}

Ref<RenderTexture> RenderTexture::Create(int width, int height, int) {
  Ref<RenderTexture> texture = AssetStore::Create<RenderTexture>();
  texture->_width = std::max(1, width);
  texture->_height = std::max(1, height);
  return texture;
}

void RenderTexture::SetGlobal(const std::string& name, const Ref<RenderTexture>& texture) {
  globalTextures->Set(name, texture);
}
Ref<RenderTexture> RenderTexture::GetGlobal(const std::string& name) { return globalTextures->Get(name); }

}  // namespace engine

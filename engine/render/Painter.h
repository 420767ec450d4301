#pragma once
#include <memory>
#include <optional>
#include <span>

#include "engine/math/Matrix.h"
#include "engine/render/MeshData.h"
#include "engine/render/Picture.h"

namespace engine {

class Window;
struct TextLayout;

/// How a flat thing is coloured. `glow` 1 adds its light to what is behind it instead of covering it.
struct Tint {
  Color color = Color::White();
  Color added = Color::Clear();    // red, green and blue on top of the picture's own
  Color outline = Color::Clear();  // around the picture's edge, a few pixels wide
  float glow = 0;
  Recolor recolor;
};

/// From where, and onto which part of the window, things are seen.
struct View {
  Matrix4 worldToClip;
  Vector3 position;
  Vector3 right = Vector3::Right(), up = Vector3::Up(), forward = Vector3::Forward();
  bool isOrthographic = true;
  Rect pixels;  // from the lower left of the window
  std::optional<Color> background;
  bool clearsDepth = true;

  /// False when nothing within that distance of the point can be in the picture.
  bool MaySee(const Vector3& point, float distance) const;

  /// The window's pixels, from the lower left; for screens on top of the world.
  static View Screen(const Vector2& size);
};

struct PointLight {
  Vector3 position;
  float range = 10;
  Color color;  // times its intensity
};

struct Lighting {
  Color sky{0.62f, 0.64f, 0.72f}, ground{0.36f, 0.33f, 0.36f};
  Vector3 sunDirection = Vector3(0.35f, -0.85f, 0.4f);
  Color sun{0.55f, 0.52f, 0.46f};
  bool hasShadows = false;         // those between `BeginShadows` and `EndShadows`
  std::vector<PointLight> points;  // the first eight count
};

/// What a body's surface looks like.
struct Surface {
  Color color = Color::White();
  Color emission = Color::Clear();
  const Drawing* texture = nullptr;
  Vector2 textureOffset, textureScale{1, 1};
  bool isLit = true;
  bool isSeeThrough = false;
  float glow = 0;
};

/// Draws into a window. Neighbouring flat things go to the graphics card together, whatever pictures, letters and
/// colours they use. Positions are those of the current transform.
class Painter {
 public:
  explicit Painter(Window& window);
  ~Painter();

  Vector2 ScreenSize() const;
  void Begin();
  /// Sends what is waiting. The window's `Present` shows it.
  void End();
  /// Gives back what it keeps of pictures and meshes; what is still wanted comes again.
  void Forget();
  /// Instead of drawing one: what was seen before gets older all the same.
  void SkipFrame();
  /// See Atlas::SetHurried.
  void SetHurried(bool isHurried);
  size_t TextureBytes() const;

  void Look(const View& view);
  void Light(const Lighting& lighting);
  /// Hides what lies outside; in the window's pixels from the lower left.
  void Clip(const std::optional<Rect>& pixels);
  void Transform(const Matrix4& toWorld);
  const Matrix4& Transform() const;
  /// Multiplies all that follows.
  void Fade(float alpha);
  /// Whether flat things can be hidden by bodies in front of them.
  void TestDepth(bool isTested);

  /// A part of the drawing (shares, from the lower left) in a rectangle.
  void DrawPicture(const Drawing& drawing, const Rect& at, const Tint& tint = {}, const Rect& part = {0, 0, 1, 1});
  /// Keeps the drawing's border as it is and stretches the rest. `unit`: size of one unit of the drawing.
  void DrawPanel(const Drawing& drawing, const Rect& at, const Tint& tint = {}, float unit = 1);
  void DrawBox(const Rect& at, const Color& color);
  /// Round, fading towards its edge.
  void DrawDisc(const Rect& at, const Tint& tint = {});
  /// Round, with a narrow soft edge: the shadow under something.
  void DrawBlob(const Rect& at, const Color& color);
  /// Three corners a triangle. With a drawing, `coordinates` are shares of it from the lower left.
  void DrawTriangles(std::span<const Vector3> points, std::span<const Color> colors, const Tint& tint = {},
                     const Drawing* drawing = nullptr, std::span<const Vector2> coordinates = {});
  /// A band that faces the viewer, with one width and colour a point.
  void DrawBand(std::span<const Vector3> points, std::span<const float> widths, std::span<const Color> colors,
                const Tint& tint = {});
  /// `at`: the upper left corner of the layout's box.
  void DrawText(const TextLayout& text, const Vector2& at, const Tint& tint = {});

  /// What is drawn until `EndShadows` keeps the sun from what is drawn later. `view` looks along the sunlight.
  void BeginShadows(const View& view);
  void DrawShadow(const MeshData& mesh, uint64_t id, uint64_t version, int part, const Matrix4& toWorld);
  void EndShadows();
  static constexpr int ShadowSize = 1536;

  /// Small plain bodies go to the graphics card together. Takes one for `DrawGathered`, which casts their shadows when
  /// called between `BeginShadows` and `EndShadows`; false when it must be drawn by itself.
  bool Gather(const MeshData& mesh, int part, const Matrix4& toWorld, const Surface& surface);
  void DrawGathered();

  void DrawMesh(const MeshData& mesh, uint64_t id, uint64_t version, int part, const Matrix4& toWorld,
                const Surface& surface);

  /// How many pixels one unit takes at a place.
  float PixelsPerUnit(const Vector3& worldPosition) const;

  struct Counts {
    int draws = 0, triangles = 0;
  };
  /// Since `Begin`.
  const Counts& GetCounts() const;

 private:
  struct Inside;
  std::unique_ptr<Inside> _in;
};

}  // namespace engine

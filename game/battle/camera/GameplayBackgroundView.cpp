#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/VariableGetter.h"
#include "game/stage/TankHull.h"

namespace gearlock {

/// A landscape as wide as the screen, however wide that is: beside the picture it goes on as in a mirror. The part that
/// the tank hides is left out.
class Landscape : public SpriteRenderer {
  ENGINE_CLASS(Landscape, SpriteRenderer)

 public:
  void Paint(Painter& painter, const engine::View& view) override {
    if (!GetSprite()) return;
    painter.Transform(GetObject().LocalToWorld());
    const Rect picture = LocalRect(), hidden = HiddenByTank();
    const Vector2 middle = GetObject().InverseTransformPoint(view.position).XY();
    const Vector2 corner = GetObject().InverseTransformPoint(view.position + HalfSize(view)).XY() - middle;
    const float edge = std::abs(corner.x);
    Rect shown = Rect::MinMax({middle.x - edge, picture.y}, {_isLeftHalf ? 0 : middle.x + edge, picture.Max().y});
    const Vector2 a = Max(shown.Min(), hidden.Min()), b = Min(shown.Max(), hidden.Max());
    if (a.x >= b.x || a.y >= b.y) return Draw(painter, shown);
    shown.height = std::min(shown.height, middle.y + (2 * GetFloorTop() - 1) * corner.y - shown.y);
    Draw(painter, Rect::MinMax(shown.Min(), {a.x, shown.Max().y}));
    Draw(painter, Rect::MinMax({b.x, shown.y}, shown.Max()));
    Draw(painter, Rect::MinMax({a.x, shown.y}, {b.x, a.y}));
    if (b.y < shown.Max().y) Draw(painter, Rect::MinMax({a.x, b.y}, {b.x, shown.Max().y}));
  }

 private:
  /// From the middle of the view to its upper right corner.
  static Vector3 HalfSize(const engine::View& view) {
    const float* m = view.worldToClip.m;
    return view.right / Vector3(m[0], m[4], m[8]).Length() + view.up / Vector3(m[1], m[5], m[9]).Length();
  }

  /// The floor, the wall behind it and the shell around, as they are seen.
  Rect HiddenByTank() const {
    if (!TankHull::Current) return {};
    constexpr float wall = 1.8f, side = 0.85f, foot = 1.3f;  // as far as the shell's drawings have no clear corners
    const SceneObject& object = GetObject();
    const Vector2 floor = TankHull::Current->FloorSize();
    const Vector3 corner = TankHull::Current->Position(), near = corner - object.Right() * side - object.Up() * foot,
                  far = corner + Vector3(floor.x, 0, floor.y) + object.Right() * side + object.Up() * wall;
    return Rect::MinMax(object.InverseTransformPoint(near).XY(), object.InverseTransformPoint(far).XY());
  }

  /// A part of the endless row of pictures, of which each second one is mirrored.
  void Draw(Painter& painter, const Rect& area) {
    const Rect picture = LocalRect();
    const int first = int(std::floor((area.x - picture.x) / picture.width));
    for (int i = first; picture.x + float(i) * picture.width < area.Max().x; ++i) {
      const float left = picture.x + float(i) * picture.width;
      const Rect piece =
          Rect::MinMax({std::max(area.x, left), area.y}, {std::min(area.Max().x, left + picture.width), area.Max().y});
      // The picture's soft edge would show as a seam.
      constexpr float kEdge = 0.002f, kRest = 1 - 2 * kEdge;
      Rect part(kEdge + (piece.x - left) / picture.width * kRest, (piece.y - picture.y) / picture.height,
                piece.width / picture.width * kRest, piece.height / picture.height);
      if (i % 2 != 0) part = {1 - part.x, part.y, -part.width, part.height};
      painter.DrawPicture(GetSprite()->GetDrawing(), piece, GetTint(GetColor()), part);
    }
  }

  bool _isLeftHalf = false;  // of the screen; another one shows the rest
};

DESCRIBE(Landscape) { FIELDS(_isLeftHalf); }

/// The biome behind the tank, kept as high as the camera's picture.
class GameplayBackgroundView : public Component {
  ENGINE_CLASS(GameplayBackgroundView, Component)

  void OnEnabled() override {
    if (!_biomeVariable) _biomeVariable = VariableGetter::GetCurrentBiomeID();
    Follow(_biomeVariable->OnValueChange(), {this, &Self::ShowBiome});
  }

  void ShowBiome() { _backgroundAtlas->ChangeSprite("BG_InTank_" + _biomeVariable->Value()); }

  void OnLateUpdate() override {
    if (!cam || cam->orthographicSize == prefOrthoSize || !Find<SpriteRenderer>()) return;
    prefOrthoSize = cam->orthographicSize;
    const float halfWidth = prefOrthoSize * 16 / 9, scale = prefOrthoSize / backgroundSize.y * 200;
    Vector3 position = GetObject().LocalPosition();
    position.x = isTemporaryFullScreen ? 0 : halfWidth - 0.005f * backgroundSize.x * scale;
    GetObject().SetLocalPosition(position);
    GetObject().SetLocalScale(isTemporaryFullScreen ? Vector3(halfWidth / backgroundSize.x * 200, scale, 1)
                                                    : Vector3::One() * scale);
  }

  Ref<Camera> cam;  // without one the picture keeps its size
  Ref<AtlasPicker> _backgroundAtlas;
  Ref<StringVariable> _biomeVariable;
  Vector2 backgroundSize{1920, 1080};
  bool isTemporaryFullScreen = false;  // centred and stretched; else it ends at the right edge

  float prefOrthoSize = -1;
};

DESCRIBE(GameplayBackgroundView) {
  FIELDS(cam, _backgroundAtlas, _biomeVariable, backgroundSize, isTemporaryFullScreen);
  REQUIRED(_backgroundAtlas);
}

}  // namespace gearlock

#include "game/battle/camera/BattleScreenLayout.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "engine/ui/Rectangle.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/stage/TankHull.h"

namespace gearlock {

/// Something below the floor, such as the text of a lesson: the floor makes room for it.
class FloorFoot : public Component {
  ENGINE_CLASS(FloorFoot, Component)

 public:
  static inline GameLocal<Ref<FloorFoot>> Shown;
  static float Height() { return *Shown ? (*Shown)->_height : 0; }

 private:
  void OnEnabled() override { *Shown = this; }
  void OnDisabled() override {
    if (*Shown == this) *Shown = nullptr;
  }

  float _height = 0;  // in units of the screens
};
DESCRIBE(FloorFoot) { FIELDS(_height); }

/// Shares out the battle screen: the strip at the top, and the tank's floor, as large as fits, below the dashboard.
class BattleScreenLayout : public Component {
  ENGINE_CLASS(BattleScreenLayout, Component)

 public:
  static inline GameLocal<float> FloorTop{1};  // as a share of the picture

 private:
  void OnWake() override {
    _foot = _coveredBelow;
    _ground = _floorCamera->background;
  }

  void OnUpdate() override {
    const Vector2 screen = _floorCamera->PixelRect().Size();
    if (screen.x <= 0 || screen.y <= 0) return;
    const float unit = std::min(screen.x / 1920, screen.y / 1080);
    const float share = _stripHeight * unit / screen.y;
    _stripCamera->viewport = {0, 1 - share, 1, share};
    MoveFoot();
    // A lesson looks closer, and then the dashboard hides more than the top row.
    const bool isWholeFloorSeen =
        TankHull::Current && std::abs(_floorCamera->orthographicSize - _follow->GetOrthographicSize()) < 0.01f;
    if (TankHull::Current) FrameFloor(**TankHull::Current, screen, unit);
    _topRowCamera->SetEnabled(isWholeFloorSeen);
    if (isWholeFloorSeen) ShowTopRow(**TankHull::Current, 1 - share);

    // The dashboard is bare ground between strip and floor. Pictures cover all other ground, so it has the same colour:
    // then the window is cleared as a whole, which costs nothing.
    _dashboardCamera->viewport = {0, *FloorTop, 1, 1 - share - *FloorTop};
    const bool hasDashboard = _dashboardCamera->IsActiveAndEnabled();
    _floorCamera->background = _stripCamera->background = hasDashboard ? _dashboardCamera->background : _ground;
  }

  /// The floor grows again when a lesson is over, and not between its pages: heroes run on it.
  void MoveFoot() {
    constexpr float kShrinkingPace = 300, kGrowingPace = 30;  // units a second
    const float wanted = std::max(FloorFoot::Height(), _coveredBelow);
    if (wanted > _foot)
      _foot = MoveTowards(_foot, wanted, kShrinkingPace * Time::Delta());
    else if (TutorialExtension::GetPlayingTutorial().empty())
      _foot = MoveTowards(_foot, wanted, kGrowingPace * Time::Delta());
  }

  void FrameFloor(const TankHull& hull, const Vector2& screen, float unit) {
    const float slant = _follow->GetObject().Up().z;  // how high a unit of the floor's depth looks
    const Vector2 floor = hull.FloorSize();
    const float top = _coveredAbove * unit;
    *FloorTop = 1 - top / screen.y;
    const float pixels = PixelsPerWorldUnit({floor.x, floor.y * slant + _wallHeight}, screen - Vector2(0, top), unit);
    _follow->SetOrthographicSize(screen.y / pixels / 2);

    // The back wall ends at the dashboard; what height is left shows the tracks.
    const float belowFarEdge = (screen.y / 2 - top) / pixels - _wallHeight;
    const Vector3 focus = hull.Position() + Vector3(floor.x / 2, 0, floor.y - belowFarEdge / slant);
    if (_focus->Position() == focus) return;
    _focus->SetPosition(focus);
    _follow->Find<CameraFollow>()->Snap();
  }

  /// Heads in the floor's top row, and what hands hold up there, reach behind the dashboard. A second look at them is
  /// drawn over it; what lies beyond the floor or flies high above it stays hidden.
  void ShowTopRow(const TankHull& hull, float stripBottom) {
    constexpr float kReach = 6.5f;  // towards the viewer
    Camera& camera = *_topRowCamera;
    const float floorTop = *FloorTop;
    camera.viewport = {0, floorTop, 1, stripBottom - floorTop};
    camera.orthographicSize = _floorCamera->orthographicSize * camera.viewport.height;
    camera.GetObject().SetLocalPosition({0, (floorTop + stripBottom - 1) * _floorCamera->orthographicSize, 0});
    const Vector3 farEdge = hull.Position() + Vector3(0, 0, hull.FloorSize().y);
    camera.far = Dot(farEdge - camera.Position(), camera.GetObject().Forward());
    camera.near = camera.far - kReach;
  }

  /// With the thumb pad on, the floor lies between the pad's corners or above them, whichever leaves it larger.
  float PixelsPerWorldUnit(const Vector2& seenFloor, const Vector2& room, float unit) const {
    const float largest = std::min(room.x / (seenFloor.x + 2 * _sideMargin), (room.y - _foot * unit) / seenFloor.y);
    if (!_thumbPad || !_thumbPad->IsActiveInHierarchy()) return largest;
    const float between = (room.x - 2 * _thumbCorner.x * unit) / seenFloor.x;
    const float above = (room.y - _thumbCorner.y * unit) / seenFloor.y;
    return std::min(largest, std::max(between, above));
  }

  Ref<Camera> _floorCamera, _stripCamera, _dashboardCamera, _topRowCamera;
  Ref<VirtualCamera> _follow;
  Ref<SceneObject> _focus, _thumbPad;
  Vector2 _thumbCorner{300, 320};                                     // in units of the screens
  float _stripHeight = 233, _coveredAbove = 334, _coveredBelow = 44;  // in units of the screens
  float _wallHeight = 1.8f, _sideMargin = 3;                          // in the world

  float _foot = 0;  // what is free below the floor by now
  Color _ground;    // of a floor without a dashboard
};

DESCRIBE(BattleScreenLayout) {
  FIELDS(_floorCamera, _stripCamera, _dashboardCamera, _topRowCamera, _follow, _focus, _stripHeight, _coveredAbove,
         _coveredBelow, _wallHeight, _sideMargin, _thumbPad, _thumbCorner);
  REQUIRED(_floorCamera, _stripCamera, _dashboardCamera, _topRowCamera, _follow, _focus);
}

float GetFloorTop() { return TankHull::Current ? *BattleScreenLayout::FloorTop : 1; }

void PlaceOverFloor(Rectangle& part, const Vector3& point, const Camera& camera) {
  const Vector2 seen = camera.WorldToViewportPoint(point).XY();
  const Vector2 anchor(seen.x, std::min(seen.y, GetFloorTop()));
  part.SetAnchors(anchor, anchor);
  part.SetAnchoredPosition({});
}

}  // namespace gearlock

#include "game/stage/TankHull.h"

#include "engine/math/Palette.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(TankHull) {
  FIELDS(cells, _plates, _picture, _floor, _walls, _widened, _heightened, _painted, _nose, _column, _wallPanels,
         _farEdge);
  REQUIRED(_plates, _picture, _floor, _walls, _nose, _column);
}

Vector2 TankHull::FloorSize() const {
  return Vector2(float(cells.x), float(cells.y)) * GlobalConstant::instance()->gridSize;
}

void TankHull::OnWake() {
  const Vector2 floor = FloorSize();
  FitBodies(floor);
  FitPicture({floor.x, floor.y * _picture->Up().z});
}

void TankHull::OnEnabled() {
  Current = this;
  Follow(TankData::GetAllyTank()->OnTankChanged, {this, &Self::Paint});
}

void TankHull::Paint() {
  const Color ink = Palette::Find("ink").value_or(Color::Black());
  const Ref<TankVariable> tank = TankData::GetAllyTank()->TankVariable();
  const Color paint = (tank ? tank : TankVariable::DefaultTank())->ColorPrimary;
  for (const Ref<SpriteRenderer>& part : _painted) {
    MaterialValues& values = part->OwnValues();
    values.SetColor("_ColorR", paint);
    values.SetColor("_ColorG", Lerp(paint, ink, 0.2f));
    values.SetColor("_ColorB", Lerp(paint, Color::White(), 0.45f));
  }
}

void TankHull::OnDisabled() {
  if (Current.Get().Get() == this) Current = nullptr;
}

void TankHull::FitBodies(const Vector2& floor) {
  const Vector2 middle = floor / 2;
  const auto fit = [](BoxCollider& box, const Vector3& center, const Vector3& size) {
    box.SetCenter(center);
    box.SetSize(size);
  };
  fit(*_floor, {middle.x, -0.5f, middle.y}, {floor.x, 1, floor.y});
  const List<Ref<BoxCollider>> walls = _walls->FindAll<BoxCollider>();
  constexpr float kHeight = 8;  // above what bounces off a hero or a machine beside them
  fit(*walls[0], {middle.x, kHeight / 2, floor.y + 1}, {floor.x + 4, kHeight, 2});
  fit(*walls[1], {middle.x, kHeight / 2, -1}, {floor.x + 4, kHeight, 2});
  fit(*walls[2], {-1, kHeight / 2, middle.y}, {2, kHeight, floor.y});
  fit(*walls[3], {floor.x + 1, kHeight / 2, middle.y}, {2, kHeight, floor.y});
  const Ref<NavMeshObstacle> edge = _walls->Find<NavMeshObstacle>();
  edge->SetCenter({middle.x, 1, floor.y - _farEdge / 2});
  edge->SetSize({floor.x, 2, _farEdge});

  _plates->SetLocalPosition({middle.x, 0, middle.y});
  _plates->SetLocalScale({floor.x, floor.y, 1});
  // The drawing holds two plates by two.
  _plates->Find<MeshRenderer>()->OwnMaterial()->SetTextureScale("_MainTex",
                                                                Vector2(float(cells.x), float(cells.y)) / 2);
}

void TankHull::FitPicture(const Vector2& floor) {
  for (const Ref<SpriteRenderer>& part : _widened) part->size.x += floor.x;
  for (const Ref<SpriteRenderer>& part : _heightened) part->size.y += floor.y;
  _nose->SetLocalPosition(_nose->LocalPosition() + Vector3(floor.x, 0, 0));

  for (int x = 0; x < cells.x; ++x) {
    const Ref<SceneObject> column = Copy(_column, {.parent = _picture, .active = true});
    column->SetLocalPosition({(float(x) + 0.5f) * floor.x / float(cells.x), 0, 0});
    const Ref<SceneObject> panel = column->FindChild("Panel");
    panel->SetLocalPosition({0, floor.y, 0});
    panel->Find<SpriteRenderer>()->SetSprite(_wallPanels[x % _wallPanels.Count()]);
  }
}

}  // namespace gearlock

#include "game/worldmap/info/WorldMapInfoCursorView.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Ease.h"
#include "game/core/input/InputButtons.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/PlayerInput.h"
#include "game/session/Role.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoCursorView) {
  FIELDS(_playerIndex, _tip, _cursorSprite, _atlasFace, _speedModifier, _cursorYPos, _roamingArea);
  REQUIRED(_tip, _cursorSprite, _atlasFace);
}
DESCRIBE(WorldMapCursorPointer) {}

static constexpr float kTankSize = 2;

void WorldMapInfoCursorView::Activate() {
  const PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(_playerIndex + 1);
  if (!players.IsExist(_playerIndex + 1) || (Role::IsConnected() && player != players.FirstLocalPlayer())) return;
  _cursorSprite->SetColor(player->GetPlayerColor());
  _atlasFace->ChangeSprite("potrait-char_" + player->usedCharacter());
  LeanAside(Role::IsConnected() ? 1 : players.ActivePlayerCount());
  const Vector3 tank = WorldMapExtension::TankPosition().value_or(Position());
  _start = {tank.x, _cursorYPos, tank.z};
  SetPosition(_start);
  hasMoved = false;
  BaseView::Activate();
}

void WorldMapInfoCursorView::LeanAside(int playersHere) {
  constexpr float kBetween = 48;  // degrees
  const float angle = playersHere < 2 ? 0 : kBetween * (static_cast<float>(playersHere - 1) / 2 - _playerIndex);
  _tip->SetLocalEulerAngles({_tip->LocalEulerAngles().x, 0, angle});
  _atlasFace->GetObject().SetLocalEulerAngles({0, 0, -angle});
}

void WorldMapInfoCursorView::OnEnabled() { WorldMapExtension::GetActiveWorldCursorSet()->AddItem(&GetObject()); }

void WorldMapInfoCursorView::OnDisabled() {
  if (const auto cursors = WorldMapExtension::GetActiveWorldCursorSet())
    cursors->Items().RemoveWhere([this](const Ref<SceneObject>& each) { return !each || each == &GetObject(); });
}

void WorldMapInfoCursorView::OnUpdate() {
  if (!Camera::Main()) return;
  const InputController& input = *VariableGetter::GetPlayerData(_playerIndex + 1)->PlayerInput();
  const Vector3 push(input.GetInputAxisByEnum(InputButtons::UIHorizontal), 0,
                     input.GetInputAxisByEnum(InputButtons::UIVertical));
  const Vector3 min = CameraViewportToCursorWorldPosition(_roamingArea.Min()),
                max = CameraViewportToCursorWorldPosition(_roamingArea.Max());
  SetPosition(Max(min, Min(max, Position() + push * (_speedModifier * Time::Delta()))));
  hasMoved |= Distance(Position(), _start) > kTankSize;
}

Vector3 WorldMapInfoCursorView::CameraViewportToCursorWorldPosition(Vector2 viewport) const {
  const Camera& camera = *Camera::Main();
  const Vector3 start = camera.ViewportToWorldPoint(viewport), way = camera.GetObject().Forward();
  const Vector3 ground = way.y < 0 ? start - way * (start.y / way.y) : start;
  return {ground.x, _cursorYPos, ground.z};
}

void WorldMapCursorPointer::OnDrag(const PointerEvent& event) {
  const List<Ref<SceneObject>>& cursors = WorldMapExtension::GetActiveWorldCursorSet()->Items();
  if (cursors.IsEmpty()) return;
  const Ref<WorldMapInfoCursorView> cursor = cursors.First()->Find<WorldMapInfoCursorView>();
  const Vector2 viewport = Camera::Main()->ScreenToViewportPoint(event.position).XY();
  const Vector3 place = cursor->CameraViewportToCursorWorldPosition(viewport);
  cursor->hasMoved |= Distance(place, cursor->Position()) < kTankSize;  // the tank itself is meant
  _glide.Kill();
  _glide = Tween::Position(cursor, place, 0.25f).SetEase(Ease::OutQuad);
}

}  // namespace gearlock

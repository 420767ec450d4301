#include "game/worldmap/info/WorldMapInfoCursorView.h"

#include "engine/input/InputPlayer.h"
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
#include "game/session/Role.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoCursorView) {
  FIELDS(_playerIndex, _cursorSprite, _atlasFace, _speedModifier, _cursorYPos, _roamingArea);
  REQUIRED(_cursorSprite, _atlasFace);
}
DESCRIBE(WorldMapCursorPointer) {}

void WorldMapInfoCursorView::Activate() {
  const PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(_playerIndex + 1);
  if (!players.IsExist(_playerIndex + 1) || (Role::IsConnected() && player != players.FirstLocalPlayer())) return;
  // That of a friend who has gone without a controller would hold the picture back.
  if (players.ActivePlayerCount() > 1 && player->Player()->Controllers().IsEmpty()) return;
  _cursorSprite->SetColor(player->GetPlayerColor());
  _atlasFace->ChangeSprite("potrait-char_" + player->usedCharacter());
  const Vector3 tank = WorldMapExtension::TankPosition().value_or(Position());
  SetPosition({tank.x, _cursorYPos, tank.z});
  BaseView::Activate();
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
  _glide.Kill();
  _glide = Tween::Position(cursor, cursor->CameraViewportToCursorWorldPosition(viewport), 0.25f).SetEase(Ease::OutQuad);
}

}  // namespace gearlock

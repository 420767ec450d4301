/*
 * Runs the zoomed-out map. Activate glides a second camera from the main camera's pose to the
 * overview, OnUpdate then slides it after the cursors, and Deactivate glides it back to the normal
 * virtual camera. _active turns true only when the opening glide ends and false as the closing one
 * starts, so following the cursors doesn't fight with either glide. The events mark the same
 * points: opening finished, closing begun, closed.
 */
#include "game/worldmap/info/WorldMapInfoView.h"

#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoView) {
  FIELDS(_startEndEvent, _closingEvent, _closeEvent, _mainCamera, _virtualCamera, _zoomVirtualCamera, _topUI);
  REQUIRED(_closeEvent, _mainCamera, _virtualCamera, _zoomVirtualCamera, _topUI);
  OPERATIONS(SetTopUIActive);
}

Tween WorldMapInfoView::Glide(const Vector3& position, float size, Ease ease) const {
  constexpr float kSeconds = 0.7f;
  // An earlier glide would pull at the same position and size, so it is stopped before the new one
  // starts.
  Tween::KillAllOf(&_zoomVirtualCamera->GetObject());
  Tween::KillAllOf(_zoomVirtualCamera);
  _zoomVirtualCamera->SetActive(true);
  Tween::Position(_zoomVirtualCamera, position, kSeconds).SetEase(ease);
  // Both tweens last equally long, so the end of the returned one stands for the end of the whole
  // glide.
  return Tween::OrthographicSize(_zoomVirtualCamera, size, kSeconds).SetEase(ease);
}

void WorldMapInfoView::Activate() {
  const Vector3 place =
      CameraZoomoutPositionBasedOnCursorAverage(WorldMapExtension::TankPosition().value_or(Vector3()));
  const float size = VariableGetter::GetWorldMapData()->GetZoomOutCameraOrthoSize();
  // Taking over the main camera's pose first keeps the picture from jumping when Glide switches
  // the zoom camera on.
  _zoomVirtualCamera->SetPosition(_mainCamera->Position());
  _zoomVirtualCamera->SetOrthographicSize(_mainCamera->GetOrthographicSize());
  Glide(place, size, Ease::OutBack).OnEnd({this, [this] {
                                             _active = true;
                                             RaiseIfSet(_startEndEvent);
                                           }});
}

void WorldMapInfoView::Deactivate() {
  // A call before the opening glide has ended, or a second one, does nothing, so the closing
  // events go out once.
  if (!std::exchange(_active, false)) return;
  RaiseIfSet(_closingEvent);
  Glide(_virtualCamera->Position(), _virtualCamera->GetOrthographicSize(), Ease::InQuad)
      .OnEnd({this, [this] {
                _zoomVirtualCamera->SetActive(false);
                _closeEvent->Raise();
              }});
}

void WorldMapInfoView::OnUpdate() {
  if (!_active || PauseExtension::GetPauseVariable()->Value()) return;
  for (const InputButtons button : {InputButtons::UICancel, InputButtons::UISubmit})
    if (VariableGetter::GetActivePlayerDataSet()->TakePress(button)) return Deactivate();

  const List<Ref<SceneObject>>& cursors = WorldMapExtension::GetActiveWorldCursorSet()->Items();
  // Without cursors there is no average to take, and the camera stays where it is.
  if (cursors.IsEmpty()) return;
  Vector3 sum;
  for (const Ref<SceneObject>& cursor : cursors) sum += cursor->Position();
  _zoomVirtualCamera->SetPosition(CameraZoomoutPositionBasedOnCursorAverage(sum / static_cast<float>(cursors.Count())));
}

Vector3 WorldMapInfoView::CameraZoomoutPositionBasedOnCursorAverage(const Vector3& point) const {
  constexpr float kDistance = 60;
  const WorldMapCellVariable& cells = *VariableGetter::GetWorldMapData();
  const Rect bounds = WorldMapExtension::GetCurrentWorldZoomBoundary()->Value();
  // How far the middle of the picture may move before its edge leaves the bounds. With bounds from
  // 0 to 100, aspect 2 and size 15, half a picture is 30 and the leeway 20. A point at 75 then
  // gives x = 60, and one at 100 gives 70, where the picture ends exactly at the border. If the
  // picture is wider than the bounds, the leeway is 0 and it stays centred.
  const float leeway = std::max(0.0f, bounds.width / 2 - _mainCamera->Aspect() * cells.GetZoomOutCameraOrthoSize());
  Vector3 place = cells.GetZoomOutCameraPos(*_mainCamera, kDistance);
  place.x = bounds.Center().x + Lerp(-leeway, leeway, InverseLerp(bounds.x, bounds.Max().x, point.x));
  return place;
}

void WorldMapInfoView::SetTopUIActive(bool isShown) {
  // Counts the requests to hide. Stopping at 0 matters because OnEnabled takes one back even when
  // there is none: at -1, the next request to hide would only reach 0 and leave the bar showing.
  _topUILockCount = std::max(0, _topUILockCount + (isShown ? -1 : 1));
  _topUI->SetActive(_topUILockCount == 0);
}

}  // namespace gearlock

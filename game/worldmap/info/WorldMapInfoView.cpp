#include "game/worldmap/info/WorldMapInfoView.h"

#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/replication/mirrors/ViewMirror.h"
#include "game/worldmap/info/WorldInfoPanel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoView) {
  FIELDS(_startEndEvent, _closingEvent, _closeEvent, _mainCamera, _virtualCamera, _zoomVirtualCamera, _topUI, _tankCard,
         _characterCard);
  REQUIRED(_closeEvent, _mainCamera, _virtualCamera, _zoomVirtualCamera, _topUI, _tankCard, _characterCard);
  OPERATIONS(SetTopUIActive);
}

Tween WorldMapInfoView::Glide(const Vector3& position, float size, Ease ease) const {
  constexpr float kSeconds = 0.7f;
  Tween::KillAllOf(&_zoomVirtualCamera->GetObject());
  Tween::KillAllOf(_zoomVirtualCamera);
  _zoomVirtualCamera->SetActive(true);
  Tween::Position(_zoomVirtualCamera, position, kSeconds).SetEase(ease);
  return Tween::OrthographicSize(_zoomVirtualCamera, size, kSeconds).SetEase(ease);
}

Tween WorldMapInfoView::GlideOut(const Vector3& place, float size) const {
  _zoomVirtualCamera->SetPosition(_mainCamera->Position());
  _zoomVirtualCamera->SetOrthographicSize(_mainCamera->GetOrthographicSize());
  return Glide(place, size, Ease::OutBack);
}

Tween WorldMapInfoView::GlideBack() const {
  return Glide(_virtualCamera->Position(), _virtualCamera->GetOrthographicSize(), Ease::InQuad)
      .OnEnd({this, [this] { _zoomVirtualCamera->SetActive(false); }});
}

void WorldMapInfoView::Activate() {
  const Vector3 place =
      CameraZoomoutPositionBasedOnCursorAverage(WorldMapExtension::TankPosition().value_or(Vector3()));
  const float size = VariableGetter::GetWorldMapData()->GetZoomOutCameraOrthoSize();
  LeadGuests(place);
  GlideOut(place, size).OnEnd({this, [this] {
                                 _active = true;
                                 RaiseIfSet(_startEndEvent);
                               }});
}

void WorldMapInfoView::Deactivate() {
  if (!std::exchange(_active, false)) return;
  RaiseIfSet(_closingEvent);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_CloseOverview();
  GlideBack().OnEnd({this, [this] { _closeEvent->Raise(); }});
}

void WorldMapInfoView::OnUpdate() {
  if (!_active || PauseExtension::GetPauseVariable()->Value()) return;
  for (const InputButtons button : {InputButtons::UICancel, InputButtons::UISubmit, InputButtons::ZoomInOut})
    if (VariableGetter::GetActivePlayerDataSet()->TakePress(button)) return Deactivate();

  const List<Ref<SceneObject>>& cursors = WorldMapExtension::GetActiveWorldCursorSet()->Items();
  if (cursors.IsEmpty()) return;
  Vector3 sum;
  for (const Ref<SceneObject>& cursor : cursors) sum += cursor->Position();
  const Vector3 place = CameraZoomoutPositionBasedOnCursorAverage(sum / static_cast<float>(cursors.Count()));
  _zoomVirtualCamera->SetPosition(place);
  constexpr float kStride = 3, kWait = 0.5f;
  if (Distance(place, _guestsPlace) > kStride && Time::Now() - _ledAt > kWait) LeadGuests(place);
}

void WorldMapInfoView::LeadGuests(const Vector3& place) {
  _guestsPlace = place;
  _ledAt = Time::Now();
  const float size = VariableGetter::GetWorldMapData()->GetZoomOutCameraOrthoSize();
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_OpenOverview(place, size);
}

// Guests

void WorldMapInfoView::LookWithHost(const Vector3& place, float size) {
  if (!_zoomVirtualCamera->GetObject().IsActiveSelf()) return void(GlideOut(place, size));
  Glide(place, size, Ease::OutSine);
}

void WorldMapInfoView::LookBackWithHost() {
  if (_pointedAt) HideCard(_pointedAt->Position());
  GlideBack();
}

void WorldMapInfoView::PutUpCard(const Ref<SceneObject>& cardTemplate, const Vector3& place) {
  if (_pointedAt) HideCard(_pointedAt->Position());
  _pointedAt = NewObject("Host's pointer", &GetObject());
  _pointedAt->SetPosition(place);
  _card = Copy(cardTemplate);
}

void WorldMapInfoView::ShowTank(const Vector3& place, const std::string& tankId, int shots, int relics) {
  const Ref<TankVariable> tank = TankVariable::Get(tankId);
  if (!tank) return;
  PutUpCard(_tankCard, place);
  _card->Find<WorldTankInfoView>()->ShowLoot(shots, relics);
  _card->Find<WorldTankInfoView>()->Open(*tank, _pointedAt);
}

void WorldMapInfoView::ShowCharacter(const Vector3& place, const std::string& id) {
  PutUpCard(_characterCard, place);
  _card->Find<WorldNPCInfoView>()->Open(NPCData::Get(id), _pointedAt);
}

void WorldMapInfoView::HideCard(const Vector3& place) {
  if (!_pointedAt || _pointedAt->Position() != place) return;
  Destroy(_pointedAt);
  if (_card) Destroy(_card);
}

Vector3 WorldMapInfoView::CameraZoomoutPositionBasedOnCursorAverage(const Vector3& point) const {
  constexpr float kDistance = 60;
  const WorldMapCellVariable& cells = *VariableGetter::GetWorldMapData();
  const Rect bounds = WorldMapExtension::GetCurrentWorldZoomBoundary()->Value();
  const float leeway = std::max(0.0f, bounds.width / 2 - _mainCamera->Aspect() * cells.GetZoomOutCameraOrthoSize());
  Vector3 place = cells.GetZoomOutCameraPos(*_mainCamera, kDistance);
  place.x = bounds.Center().x + Lerp(-leeway, leeway, InverseLerp(bounds.x, bounds.Max().x, point.x));
  return place;
}

void WorldMapInfoView::SetTopUIActive(bool isShown) {
  _topUILockCount = std::max(0, _topUILockCount + (isShown ? -1 : 1));
  _topUI->SetActive(_topUILockCount == 0);
}

}  // namespace gearlock

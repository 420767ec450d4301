#include "game/worldmap/input/WorldMapInputDirectionController.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/HoldProgressView.h"
#include "game/core/input/InputController.h"
#include "game/core/input/InputData.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"

namespace gearlock {

static constexpr float kDeadZone = 0.3f;

DESCRIBE(WorldMapInputDirectionController) {
  FIELDS(_openWorldMapInfoEvent, _pressedEvent, _canvas, _holdViewUp, _holdViewRight, _holdViewDown,
         _onlyZoomOutOnFirstStop, _hint);
  FIELDS(_onSelectDirectionStart, _onBeginChooseDirection, _onSelectDirectionCancel, _onSelectDirectionFinish,
         _eventOnBeginChooseDirection, _eventOnCanecelChooseDirection, _eventOnFinishChooseDirection);
  REQUIRED(_pressedEvent, _canvas, _holdViewUp, _holdViewRight, _holdViewDown, _hint);
  OPERATIONS(OpenWorldMapView, BackFromWorldMapView, OnFirstStop, OnTankStop, RestartInput, SetDetectInput,
             DeactivateInputUI);
}

void WorldMapInputDirectionController::OnStart() {
  _holdViewUp->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::NorthEast); }});
  _holdViewRight->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::East); }});
  _holdViewDown->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::SouthEast); }});
  _canvas->SetEnabled(_detectInput);
}

List<Ref<WorldMapInputDirectionView>> WorldMapInputDirectionController::Arrows() const {
  return GetObject().FindAllBelow<WorldMapInputDirectionView>(true);
}

void WorldMapInputDirectionController::OnUpdate() {
  if (!_detectInput || PauseExtension::GetPauseVariable()->Value()) return;
  if (!_isHolding && VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::ZoomInOut))
    return OpenWorldMapView();

  WatchForTurningBack();
  const bool holds = Hold(*_holdViewRight, InputButtons::UIHorizontal, 1) ||
                     Hold(*_holdViewUp, InputButtons::UIVertical, 1) ||
                     Hold(*_holdViewDown, InputButtons::UIVertical, -1);
  if (!_detectInput || std::exchange(_isHolding, holds) == holds) return;
  (holds ? _onBeginChooseDirection : _onSelectDirectionCancel)();
  if (!holds) Tween::PunchScale(_hint, {0.12f, 0.12f, 0}, 0.5f, 4);  // a tap is too short
  RaiseIfSet(holds ? _eventOnBeginChooseDirection : _eventOnCanecelChooseDirection);
}

void WorldMapInputDirectionController::WatchForTurningBack() {
  constexpr float kSeconds = 0.35f;  // a brush of the stick is no wish
  const bool isPushed = VariableGetter::GetActivePlayerDataSet()->AskPlayers(
      [](const InputController& input) { return input.GetInputAxisByEnum(InputButtons::UIHorizontal) <= -kDeadZone; });
  // A key that is still down from the screen before has to come up first.
  if (!isPushed) _secondsBack = 0;
  if (isPushed && _secondsBack >= 0) _secondsBack += Time::Delta();
  if (_secondsBack < kSeconds || !std::exchange(_mayTellOfWayBack, false)) return;
  QueuePopUpExtension::GetPopUpTextEvent()->Raise(GameTextManager::GetText("map-only-road"));
}

bool WorldMapInputDirectionController::Hold(HoldProgressView& ring, InputButtons axis, int sign) {
  if (!ring.GetObject().IsActiveInHierarchy()) return false;
  const int key = sign * InputData::Get()->GetInputIntByEnum(axis);
  const bool isPushed = VariableGetter::GetActivePlayerDataSet()->AskPlayers([&](const InputController& input) {
    if (axis == InputButtons::UIHorizontal && IsSteep(input)) return false;
    if (sign * input.GetInputAxisByEnum(axis) < kDeadZone) return false;
    ring.ShowHolder(input);
    return true;
  });
  if (isPushed)
    _holdData->Pressed(key, Time::Delta());
  else
    _holdData->Release(key);
  return isPushed;
}

bool WorldMapInputDirectionController::IsSteep(const InputController& input) const {
  const float rise = input.GetInputAxisByEnum(InputButtons::UIVertical);
  const Ref<HoldProgressView> ring = rise > 0 ? _holdViewUp : _holdViewDown;
  return std::abs(rise) > input.GetInputAxisByEnum(InputButtons::UIHorizontal) &&
         ring->GetObject().IsActiveInHierarchy();
}

void WorldMapInputDirectionController::SelectDirection(WorldDirection direction) {
  _onSelectDirectionFinish();
  RaiseIfSet(_eventOnFinishChooseDirection);
  _pressedEvent->Raise(static_cast<int>(direction));
}

void WorldMapInputDirectionController::OpenWorldMapView() {
  if (!_detectInput) return;
  DeactivateInputUI();
  RaiseIfSet(_openWorldMapInfoEvent);
}

void WorldMapInputDirectionController::BackFromWorldMapView() {
  for (const auto& arrow : Arrows())
    if (arrow->IsPathExist) arrow->Activate();
  SetDetectInput(true);
}

void WorldMapInputDirectionController::OnFirstStop() {
  if (_onlyZoomOutOnFirstStop) OpenWorldMapView();
}

void WorldMapInputDirectionController::OnTankStop() {
  if (!_onlyZoomOutOnFirstStop) OpenWorldMapView();
}

void WorldMapInputDirectionController::RestartInput() {
  _onSelectDirectionStart();
  _isHolding = false;
  _holdData->Clear();
}

void WorldMapInputDirectionController::SetDetectInput(bool detects) {
  if (detects && !_detectInput) {
    _secondsBack = -1;
    _mayTellOfWayBack = true;
  }
  _detectInput = detects;
  _canvas->SetEnabled(detects);
}

void WorldMapInputDirectionController::DeactivateInputUI() {
  SetDetectInput(false);
  RestartInput();
  for (const auto& arrow : Arrows()) arrow->Deactivate();
}

}  // namespace gearlock

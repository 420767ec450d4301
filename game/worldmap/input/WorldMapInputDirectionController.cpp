/*
 * While detection is on and the game isn't paused, feeds pushes towards the three eastward roads
 * into one shared InputHold. The callbacks set in OnStart lead to SelectDirection, which raises
 * the chosen direction as a number. Opening the overview turns detection off, clears the hold and
 * deactivates the arrows; BackFromWorldMapView turns detection on again and activates the arrows
 * whose path exists.
 */
#include "game/worldmap/input/WorldMapInputDirectionController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/HoldProgressView.h"
#include "game/core/input/InputController.h"
#include "game/core/input/InputData.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"

namespace gearlock {

DESCRIBE(WorldMapInputDirectionController) {
  FIELDS(_openWorldMapInfoEvent, _pressedEvent, _canvas, _holdViewUp, _holdViewRight, _holdViewDown,
         _onlyZoomOutOnFirstStop);
  FIELDS(_onSelectDirectionStart, _onBeginChooseDirection, _onSelectDirectionCancel, _onSelectDirectionFinish,
         _eventOnBeginChooseDirection, _eventOnCanecelChooseDirection, _eventOnFinishChooseDirection);
  REQUIRED(_pressedEvent, _canvas, _holdViewUp, _holdViewRight, _holdViewDown);
  OPERATIONS(OpenWorldMapView, BackFromWorldMapView, OnFirstStop, OnTankStop, RestartInput, SetDetectInput,
             DeactivateInputUI);
}

void WorldMapInputDirectionController::OnStart() {
  _holdViewUp->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::NorthEast); }});
  _holdViewRight->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::East); }});
  _holdViewDown->Init(_holdData, {this, [this] { SelectDirection(WorldDirection::SouthEast); }});
  // The flag is false by default, so the canvas starts disabled unless detection was turned on
  // before this.
  _canvas->SetEnabled(_detectInput);
}

List<Ref<WorldMapInputDirectionView>> WorldMapInputDirectionController::Arrows() const {
  return GetObject().FindAllBelow<WorldMapInputDirectionView>(true);
}

void WorldMapInputDirectionController::OnUpdate() {
  if (!_detectInput || PauseExtension::GetPauseVariable()->Value()) return;
  if (!_isHolding && VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::ZoomInOut))
    return OpenWorldMapView();

  // East is asked first, and || stops at the first push, so no more than one road gains time in a
  // frame.
  const bool holds = Hold(*_holdViewRight, InputButtons::UIHorizontal, 1) ||
                     Hold(*_holdViewUp, InputButtons::UIVertical, 1) ||
                     Hold(*_holdViewDown, InputButtons::UIVertical, -1);
  // Hold can end in SelectDirection, and whoever hears of the choice may turn detection off.
  // Checking again keeps a finished choice from being reported as a new beginning or a cancel.
  // After that, only a change between holding and not holding is told.
  if (!_detectInput || std::exchange(_isHolding, holds) == holds) return;
  (holds ? _onBeginChooseDirection : _onSelectDirectionCancel)();
  RaiseIfSet(holds ? _eventOnBeginChooseDirection : _eventOnCanecelChooseDirection);
}

bool WorldMapInputDirectionController::Hold(const HoldProgressView& ring, InputButtons axis, int sign) {
  constexpr float kDeadZone = 0.3f;
  if (!ring.GetObject().IsActiveInHierarchy()) return false;
  // Up and down share an axis, so the sign gives them separate keys in the shared hold data.
  const int key = sign * InputData::Get()->GetInputIntByEnum(axis);
  const bool isPushed = VariableGetter::GetActivePlayerDataSet()->AskPlayers([&](const InputController& input) {
    if (axis == InputButtons::UIHorizontal && IsSteep(input)) return false;
    return sign * input.GetInputAxisByEnum(axis) >= kDeadZone;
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
  // A push of 0.5 to the right and 0.8 up is steep, so Hold refuses it for East and it goes to the
  // upper road. Without an active ring up there it still counts as East. Since a push to the right
  // needs at least 0.3, a steeper rise is past the dead zone as well.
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
  // OnTankStop tests the same flag the other way round, so only one of the two handlers opens the
  // overview under a given setting.
  if (_onlyZoomOutOnFirstStop) OpenWorldMapView();
}

void WorldMapInputDirectionController::OnTankStop() {
  if (!_onlyZoomOutOnFirstStop) OpenWorldMapView();
}

void WorldMapInputDirectionController::RestartInput() {
  _onSelectDirectionStart();
  // Reset by hand, so that the next OnUpdate doesn't report a cancel for a hold that was dropped
  // here.
  _isHolding = false;
  _holdData->Clear();
}

void WorldMapInputDirectionController::SetDetectInput(bool detects) {
  _detectInput = detects;
  _canvas->SetEnabled(detects);
}

void WorldMapInputDirectionController::DeactivateInputUI() {
  SetDetectInput(false);
  RestartInput();
  for (const auto& arrow : Arrows()) arrow->Deactivate();
}

}  // namespace gearlock

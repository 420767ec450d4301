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
  const bool holds = HoldRoads();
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
  Tell("map-only-road");
}

void WorldMapInputDirectionController::Tell(const char* textId) {
  QueuePopUpExtension::GetPopUpTextEvent()->Raise(GameTextManager::GetText(textId));
}

bool WorldMapInputDirectionController::HoldRoads() {
  constexpr float kDisputed = 0.25f;  // seconds, so that its ring shows
  const Road roads[] = {{_holdViewRight, InputButtons::UIHorizontal, 1},
                        {_holdViewUp, InputButtons::UIVertical, 1},
                        {_holdViewDown, InputButtons::UIVertical, -1}};
  List<const Road*> wanted;
  VariableGetter::GetActivePlayerDataSet()->AskPlayers([&](const InputController& input) {
    const Road* road = std::find_if(std::begin(roads), std::end(roads), [&](auto& r) { return IsPushed(input, r); });
    if (road == std::end(roads) || wanted.Contains(road)) return false;
    road->ring->ShowHolder(input);
    wanted.Add(road);
    return false;  // the others may want another
  });

  constexpr float kStubborn = 1;  // seconds
  const float disputedBefore =
      std::exchange(_secondsDisputed, wanted.Count() > 1 ? _secondsDisputed + Time::Delta() : 0);
  if (disputedBefore < kStubborn && _secondsDisputed >= kStubborn) Tell("map-disputed");

  bool holds = false;
  for (const Road& road : roads) {
    const int key = road.sign * InputData::Get()->GetInputIntByEnum(road.axis);
    if (wanted.Contains(&road)) {
      const float most = wanted.Count() == 1 ? Time::Delta() : kDisputed - _holdData->GetProgress(key);
      _holdData->Pressed(key, std::clamp(most, 0.0f, Time::Delta()));
      holds = true;
    } else if (!holds) {
      _holdData->Release(key);
    }
  }
  return holds;
}

bool WorldMapInputDirectionController::IsPushed(const InputController& input, const Road& road) const {
  if (!road.ring->GetObject().IsActiveInHierarchy()) return false;
  if (road.axis == InputButtons::UIHorizontal && IsSteep(input)) return false;
  return road.sign * input.GetInputAxisByEnum(road.axis) >= kDeadZone;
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

#pragma once
#include "engine/object/WiredEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/input/InputHold.h"
#include "game/core/ui/BaseController.h"
#include "game/worldmap/model/HexCoordinates.h"

namespace engine {
class Canvas;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GameEventInt;
class HoldProgressView;
class InputController;
class WorldMapInputDirectionView;

/// At a fork: turns a stick or key that is held for a moment into a direction, and opens the overview.
class WorldMapInputDirectionController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapInputDirectionController, BaseControllerScenebound)

 public:
  void OpenWorldMapView();
  void BackFromWorldMapView();
  void OnFirstStop();
  void OnTankStop();
  void RestartInput();
  /// The canvas shows for as long.
  void SetDetectInput(bool detects);
  void DeactivateInputUI();

 private:
  void OnStart() override;
  void OnUpdate() override;
  /// False while the axis is not pushed that way, or there is no such road.
  bool Hold(const HoldProgressView& ring, InputButtons axis, int sign);
  /// A stick that is pushed along the road up or down leans to the right too.
  bool IsSteep(const InputController& input) const;
  void SelectDirection(WorldDirection direction);
  List<Ref<WorldMapInputDirectionView>> Arrows() const;

  Ref<GameEvent> _openWorldMapInfoEvent;
  Ref<GameEventInt> _pressedEvent;
  Ref<Canvas> _canvas;
  Ref<HoldProgressView> _holdViewUp, _holdViewRight, _holdViewDown;
  WiredEvent<> _onSelectDirectionStart, _onBeginChooseDirection, _onSelectDirectionCancel, _onSelectDirectionFinish;
  Ref<GameEvent> _eventOnBeginChooseDirection, _eventOnCanecelChooseDirection, _eventOnFinishChooseDirection;
  bool _onlyZoomOutOnFirstStop = true;  // else the overview opens at every fork

  bool _detectInput = false, _isHolding = false;
  Shared<InputHold> _holdData = Make<InputHold>();
};

}  // namespace gearlock

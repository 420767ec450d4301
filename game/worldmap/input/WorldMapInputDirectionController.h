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
  // For whoever wants the overview to open unasked. On the road it doesn't: newcomers took it for the choice.
  void OnFirstStop();
  void OnTankStop();
  void RestartInput();
  /// The canvas shows for as long.
  void SetDetectInput(bool detects);
  void DeactivateInputUI();

 private:
  void OnStart() override;
  void OnUpdate() override;
  struct Road {
    Ref<HoldProgressView> ring;
    InputButtons axis;
    int sign;
  };
  /// False while nobody pushes towards a road. Friends who want different ones stay until all but one give way.
  bool HoldRoads();
  bool IsPushed(const InputController& input, const Road& road) const;
  /// A stick that is pushed along the road up or down leans to the right too.
  bool IsSteep(const InputController& input) const;
  /// Tells why nothing happens, once a fork.
  void WatchForTurningBack();
  static void Tell(const char* textId);
  void SelectDirection(WorldDirection direction);
  List<Ref<WorldMapInputDirectionView>> Arrows() const;

  Ref<GameEvent> _openWorldMapInfoEvent;
  Ref<GameEventInt> _pressedEvent;
  Ref<Canvas> _canvas;
  Ref<HoldProgressView> _holdViewUp, _holdViewRight, _holdViewDown;
  WiredEvent<> _onSelectDirectionStart, _onBeginChooseDirection, _onSelectDirectionCancel, _onSelectDirectionFinish;
  Ref<GameEvent> _eventOnBeginChooseDirection, _eventOnCanecelChooseDirection, _eventOnFinishChooseDirection;
  bool _onlyZoomOutOnFirstStop = true;  // else the overview opens at every fork
  Ref<SceneObject> _hint;               // tells how to choose

  bool _detectInput = false, _isHolding = false;
  float _secondsBack = 0;  // for which the way back has been pushed
  float _secondsDisputed = 0;
  bool _mayTellOfWayBack = false;
  Shared<InputHold> _holdData = Make<InputHold>();
};

}  // namespace gearlock

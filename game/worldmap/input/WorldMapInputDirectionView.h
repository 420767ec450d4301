/*
 * Ties one arrow to one direction and deactivates it on waking, so that it waits for a matching
 * number or for its controller.
 */
#pragma once
#include "game/core/ui/BaseView.h"
#include "game/worldmap/model/HexCoordinates.h"

namespace gearlock {

class GameEventInt;

/// The arrow of one way at a fork.
class WorldMapInputDirectionView : public BaseView {
  ENGINE_CLASS(WorldMapInputDirectionView, BaseView)

 public:
  WorldDirection Direction() const { return _inputDirection; }
  void Pressed();
  void DirectionInputPopped(int direction);
  void Deactivate() override;

  // The controller activates only arrows with this set when the overview closes;
  // DirectionInputPopped doesn't ask for it.
  bool IsPathExist = false;

 private:
  void PostAwake() override { Deactivate(); }

  WorldDirection _inputDirection = WorldDirection::East;
  Ref<GameEventInt> _pressedEvent;
};

}  // namespace gearlock

/*
 * Raises the arrow's direction as a number when it is pressed, and activates the arrow when a
 * number that comes in matches its own.
 */
#include "game/worldmap/input/WorldMapInputDirectionView.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/zuEventMonitor.h"

namespace gearlock {

DESCRIBE(WorldMapInputDirectionView) {
  FIELDS(_inputDirection, _pressedEvent);
  REQUIRED(_pressedEvent);
  OPERATIONS(Pressed, DirectionInputPopped);
}

void WorldMapInputDirectionView::Pressed() { _pressedEvent->Raise(static_cast<int>(_inputDirection)); }

void WorldMapInputDirectionView::DirectionInputPopped(int direction) {
  if (direction == static_cast<int>(_inputDirection)) Activate();
}

void WorldMapInputDirectionView::Deactivate() {
  BaseView::Deactivate();
  // One flag serves all arrows, so deactivating a single arrow clears it for the others too.
  zuEventMonitor::IsWorldMapSelecting = false;
}

}  // namespace gearlock

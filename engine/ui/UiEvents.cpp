/*
 * Registers the events of ControlEvents by name, so that content can wire them.
 */
#include "engine/ui/UiEvents.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(ControlEvents) {
  FIELDS(onSelect, onDeselect, onPointerEnter, onPointerExit, onPointerDown, onPointerUp, onPointerClick, onSubmit,
         onCancel);
}

}  // namespace engine

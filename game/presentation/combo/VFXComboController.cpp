/*
 * Describes `view` to the engine; the behaviour is in the header.
 */
#include "game/presentation/combo/VFXComboController.h"

#include "game/presentation/combo/VFXComboView.h"

namespace gearlock {

DESCRIBE(VFXComboController) { FIELDS(view); }

}  // namespace gearlock

/*
 * Describes the view's four parts to the engine, and has no behaviour.
 */
#include "game/presentation/combo/VFXComboView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace gearlock {

DESCRIBE(VFXComboView) { FIELDS(comboText, delayBar, enabledObjectOnComboLevel, bonusEffectText); }

}  // namespace gearlock

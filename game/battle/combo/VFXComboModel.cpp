/*
 * Reads the combo count from the shared variable and turns it into a level index.
 */
#include "game/battle/combo/VFXComboModel.h"

#include "game/battle/combo/ComboExtension.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(VFXComboModel) { FIELDS(comboRequirements, delayCurve); }

int VFXComboModel::Count() const { return ComboExtension::GetComboCountVariable()->Value(); }

int VFXComboModel::Level() const {
  if (comboRequirements.IsEmpty()) return Count() >= 1 ? 0 : -1;
  // With requirements 3, 6 and 10, a count of 7 ends at level 1; the list must ascend.
  int level = -1;
  for (int i = 0; i < comboRequirements.Count(); ++i)
    if (Count() >= comboRequirements[i]) level = i;
  return level;
}

}  // namespace gearlock

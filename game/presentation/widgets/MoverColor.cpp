#include "game/presentation/widgets/MoverColor.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(MoverColor) { REQUIRES(Image); }

void MoverColor::Show() {
  Image& image = *Find<Image>();
  if (!_ownColor) _ownColor = image.GetColor();
  const Ref<PlayerDataVariable> mover = VariableGetter::GetActivePlayerDataSet()->LastToAct();
  image.SetColor(mover ? mover->GetPlayerColor() : *_ownColor);
}

}  // namespace gearlock

/*
 * Tints the image beside it with a player's colour, or with the image's own when Paint gets null.
 * Show takes the player who acted last, and ShowPlayer looks up whose controller it was given.
 */
#include "game/presentation/widgets/MoverColor.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(MoverColor) { REQUIRES(Image); }

void MoverColor::Show() { Paint(VariableGetter::GetActivePlayerDataSet()->LastToAct()); }

void MoverColor::ShowPlayer(const InputController& player) {
  const PlayerDataSet& crew = *VariableGetter::GetActivePlayerDataSet();
  // A controller that belongs to nobody in the set leaves the colour as it is.
  for (const Ref<PlayerDataVariable>& one : crew.items)
    if (one->PlayerInput().Get() == &player) Paint(crew.IsCrewHere() ? one : nullptr);
}

void MoverColor::Paint(const Ref<PlayerDataVariable>& player) {
  Image& image = *Find<Image>();
  // Must be read before the first SetColor, or a player's colour would be kept as the image's own.
  if (!_ownColor) _ownColor = image.GetColor();
  image.SetColor(player ? player->GetPlayerColor() : *_ownColor);
}

}  // namespace gearlock

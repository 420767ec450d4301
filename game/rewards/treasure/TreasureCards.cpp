#include "game/rewards/treasure/TreasureCards.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"

namespace gearlock {

DESCRIBE(TreasureCard) {
  FIELDS(_kind, _name, _use, _pieces, _picture);
  REQUIRED(_kind, _name, _use, _pieces, _picture);
}
DESCRIBE(TreasureCards) {
  FIELDS(_template, _row, _prompt);
  REQUIRED(_template, _row, _prompt);
}

void TreasureCard::Show(const TreasureLook& find) {
  _kind->SetText(GameTextManager::GetText(find.kindId));
  _name->SetText(find.name);
  _use->SetText(find.use);
  _pieces->SetActive(find.total > 0);
  _pieces->SetText(fmt::format("{}/{}", find.owned, find.total));
  _picture->ChangeAtlas(find.atlas);
  _picture->ChangeSprite(find.sprite);
  Tween::Scale(this, 1, 0.35f).SetFrom(Vector3(0.3f, 0.3f, 1)).SetEase(Ease::OutBack);
}

Routine TreasureCards::Show(List<TreasureLook> finds) {
  constexpr float kBeforeAnyPress = 0.4f, kMoreForCrew = 0.8f, kToRead = 5;
  SetActive(true);
  for (const TreasureLook& find : finds) {
    DestroyChildren(_row);
    _prompt->SetActive(false);
    Copy(_template, {.parent = _row, .active = true})->Show(find);
    co_await Seconds(kBeforeAnyPress);
    // Of several players at a device somebody always hurries, and the others would never read what it is.
    if (VariableGetter::GetActivePlayerDataSet()->IsCrewHere()) co_await Seconds(kMoreForCrew);
    _prompt->SetActive(true);
    co_await Until(MenuInput::SecondsOrPress(kToRead));
  }
  SetActive(false);
}

}  // namespace gearlock

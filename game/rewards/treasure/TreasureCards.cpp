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
  constexpr float kBetween = 0.7f, kToRead = 1.5f, kToReadEach = 2.5f, kSideBySide = 3;
  constexpr float kBeforeAnyPress = 1.2f;
  DestroyChildren(_row);
  _row->SetLocalScale(Vector3::One() * std::min(1.0f, kSideBySide / static_cast<float>(finds.Count())));
  _prompt->SetActive(false);
  SetActive(true);
  for (const TreasureLook& find : finds) {
    Copy(_template, {.parent = _row, .active = true})->Show(find);
    co_await Until(MenuInput::SecondsOrPress(kBetween));
  }
  // Of several players at a device somebody always hurries, and the others would never read the last one.
  if (VariableGetter::GetActivePlayerDataSet()->IsCrewHere()) co_await Seconds(kBeforeAnyPress);
  _prompt->SetActive(true);
  co_await Until(MenuInput::SecondsOrPress(kToRead + kToReadEach * static_cast<float>(finds.Count())));
  SetActive(false);
}

}  // namespace gearlock

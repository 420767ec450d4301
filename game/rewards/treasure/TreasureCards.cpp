/*
 * Fills a row with one card for each find, lets them pop up one after another and keeps the page
 * open until a press or a time limit. The caller awaits Show, which hides the page itself at the
 * end.
 */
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

void TreasureCard::Show(const TreasureLook& find, float delay) {
  _kind->SetText(GameTextManager::GetText(find.kindId));
  _name->SetText(find.name);
  _use->SetText(find.use);
  // A total of 0 means the find isn't a piece of anything, so "0/0" stays hidden.
  _pieces->SetActive(find.total > 0);
  _pieces->SetText(fmt::format("{}/{}", find.owned, find.total));
  _picture->ChangeAtlas(find.atlas);
  _picture->ChangeSprite(find.sprite);
  // Scaled to nothing at once, as the tween may start only after its delay and the card would
  // stand there in full until then.
  GetObject().SetLocalScale({0, 0, 1});
  Tween::Scale(this, 1, 0.35f).SetEase(Ease::OutBack).SetDelay(delay);
}

// Two cards start 0.15 seconds apart. The prompt comes after 0.4 seconds, or after 1.6 with a
// crew, and the page then stays for at most 2 + 3 * 2 = 8 seconds. An empty list still shows the
// page, for up to 2 seconds after the prompt.
Routine TreasureCards::Show(List<TreasureLook> finds) {
  constexpr float kBetweenCards = 0.15f, kBeforeAnyPress = 0.4f, kMoreForCrew = 0.6f, kToRead = 2, kToReadEach = 3;
  const auto count = static_cast<float>(finds.Count());
  // The cards of the page before are still in the row, since closing only hides them.
  DestroyChildren(_row);
  _prompt->SetActive(false);
  SetActive(true);
  for (int i = 0; i < finds.Count(); ++i)
    Copy(_template, {.parent = _row, .active = true})->Show(finds[i], kBetweenCards * static_cast<float>(i));
  co_await Seconds(kBeforeAnyPress);
  // Of several players at a device somebody always hurries, and the others would never read what it is.
  if (VariableGetter::GetActivePlayerDataSet()->IsCrewHere()) co_await Seconds(kMoreForCrew * count);
  _prompt->SetActive(true);
  co_await Until(MenuInput::SecondsOrPress(kToRead + kToReadEach * count));
  SetActive(false);
}

}  // namespace gearlock

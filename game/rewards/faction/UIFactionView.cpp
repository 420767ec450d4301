#include "game/rewards/faction/UIFactionView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/Completion.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/NPCExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/rewards/faction/UIFactionBarView.h"

namespace gearlock {

DESCRIBE(UIFactionView) {
  FIELDS(_canvas, _factionBarViewTemplate, _popupElement, _word, _wordText, _speaker, _prompt);
  REQUIRED(_canvas, _factionBarViewTemplate, _popupElement, _word, _wordText, _speaker, _prompt);
}

void UIFactionView::Activate() { _canvas->SetEnabled(true); }
void UIFactionView::Deactivate() { _canvas->SetEnabled(false); }
bool UIFactionView::IsActive() const { return _canvas->IsEnabled(); }

void UIFactionView::Invalidate() {
  if (!Model()) return;
  const SaveGameFactionPowerVariable& saved = *SaveGameFactionPowerVariable::Get();
  _factionBarViewTemplate->SetActive(false);
  _word->SetActive(false);
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData()) {
    if (!faction) continue;
    Ref<UIFactionBarView>& bar = _factionBars.GetOrAdd(faction->GetID());
    if (!bar) bar = Copy(_factionBarViewTemplate, {.parent = _factionBarViewTemplate->GetObject().Parent()});
    bar->GetObject().SetName(faction->GetID());
    const bool isKnown = Model()->IsFactionUnlocked(faction->GetID());
    bar->SetActive(isKnown);
    if (!isKnown) continue;
    bar->Init(faction, saved.Limit(), saved.Milestones());
    const int power = Model()->GetInitialFactionPower(faction->GetID());
    bar->SetProgress(static_cast<float>(power), Model()->UpdatedFactions(), false);
    constexpr float kFaint = 0.35f;  // the eye goes to whoever the mission has helped or harmed
    const std::string milestone = Model()->NewMilestone(*faction);
    const bool isTouched = power != Model()->GetFactionPower(faction->GetID()) || !milestone.empty();
    bar->Find<CanvasGroup>()->alpha = isTouched ? 1 : kFaint;
    bar->ShowInvention(milestone);
    ShowWord(*faction, "faction-word-" + milestone);
  }
}

/// Its friend in the crew is proud of the first building.
void UIFactionView::ShowWord(const FactionData& faction, const std::string& textId) {
  const Ref<NPCData> friendAboard =
      faction.FactionMemberIds.IsEmpty() ? nullptr : NPCExtension::GetNPC(faction.FactionMemberIds.First());
  if (!friendAboard || !GameTextManager::HasText(textId)) return;
  _word->SetActive(true);
  _wordText->SetText(GameTextManager::GetText(textId));
  _speaker->ChangeSprite(friendAboard->ResearchStationImageID());
}

void UIFactionView::StartAnimate(List<StringBoolPair> changedFlags, Callback<void()> onFinished) {
  StartRoutine(Animate(changedFlags, onFinished));
}

Routine UIFactionView::Animate(List<StringBoolPair> changedFlags, Callback<void()> onFinished) {
  constexpr float kBeforeBars = 0.4f, kBeforeAnyPress = 0.6f, kMoreForCrew = 1, kToRead = 8;
  const Completion poppedIn, poppedOut;
  _prompt->SetActive(false);
  _popupElement->PopIn({}, poppedIn.Report());
  co_await poppedIn;
  co_await Seconds(kBeforeBars);
  for (int i = 0; i < _factionBars.Count(); ++i) {
    const auto& [factionID, bar] = _factionBars.EntryAt(i);
    if (!bar->GetObject().IsActiveSelf()) continue;
    // The bars run together, and the first one makes the sound.
    if (i == 0) FactionExtension::GetFactionBarStartTrigger()->Raise();
    bar->AnimateBarProgress(Model()->GetFactionPower(factionID), 1, changedFlags, [i] {
      if (i == 0) FactionExtension::GetFactionBarEndTrigger()->Raise();
    });
  }
  co_await Seconds(kBeforeAnyPress);
  if (VariableGetter::GetActivePlayerDataSet()->IsCrewHere()) co_await Seconds(kMoreForCrew);
  _prompt->SetActive(true);
  co_await Until(MenuInput::SecondsOrPress(kToRead));
  _prompt->SetActive(false);
  _popupElement->PopOut({}, poppedOut.Report());
  co_await poppedOut;
  onFinished();
}

}  // namespace gearlock

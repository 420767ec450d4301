/*
 * Shows the bars of the unlocked factions and runs them from the power before the mission to the
 * saved one. Invalidate makes the bars, or takes the earlier ones again, and puts them at their
 * starting values. StartAnimate then pops the panel in, moves the bars, pops the panel out and
 * calls onFinished. The routine makes no bars itself, so they must have been drawn before it
 * reaches them.
 */
#include "game/rewards/faction/UIFactionView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/core/util/Completion.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/rewards/faction/UIFactionBarView.h"

namespace gearlock {

DESCRIBE(UIFactionView) {
  FIELDS(_canvas, _factionBarViewTemplate, _popupElement);
  REQUIRED(_canvas, _factionBarViewTemplate, _popupElement);
}

// Switches the canvas and not the object; IsActive reads the same switch.
void UIFactionView::Activate() { _canvas->SetEnabled(true); }
void UIFactionView::Deactivate() { _canvas->SetEnabled(false); }
bool UIFactionView::IsActive() const { return _canvas->IsEnabled(); }

void UIFactionView::Invalidate() {
  if (!Model()) return;
  const SaveGameFactionPowerVariable& saved = *SaveGameFactionPowerVariable::Get();
  _factionBarViewTemplate->SetActive(false);
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData()) {
    if (!faction) continue;
    // A reference into the map, so that the copy assigned below is kept there and found by the
    // next Invalidate.
    Ref<UIFactionBarView>& bar = _factionBars.GetOrAdd(faction->GetID());
    if (!bar) bar = Copy(_factionBarViewTemplate, {.parent = _factionBarViewTemplate->GetObject().Parent()});
    bar->GetObject().SetName(faction->GetID());
    const bool isKnown = Model()->IsFactionUnlocked(faction->GetID());
    bar->SetActive(isKnown);
    // The bar of a locked faction stays in the map but inactive, and Animate passes over it for
    // that reason.
    if (!isKnown) continue;
    bar->Init(faction, saved.Limit(), saved.Milestones());
    // Without animation this sets the bar's current value, from which its tween later starts.
    bar->SetProgress(static_cast<float>(Model()->GetInitialFactionPower(faction->GetID())), Model()->UpdatedFactions(),
                     false);
  }
}

void UIFactionView::StartAnimate(List<StringBoolPair> changedFlags, Callback<void()> onFinished) {
  StartRoutine(Animate(changedFlags, onFinished));
}

Routine UIFactionView::Animate(List<StringBoolPair> changedFlags, Callback<void()> onFinished) {
  const Completion poppedIn, poppedOut;
  _popupElement->PopIn({}, poppedIn.Report());
  co_await poppedIn;
  co_await Seconds(1);
  for (int i = 0; i < _factionBars.Count(); ++i) {
    const auto& [factionID, bar] = _factionBars.EntryAt(i);
    if (!bar->GetObject().IsActiveSelf()) continue;
    // The bars run together, and the first one makes the sound.
    if (i == 0) FactionExtension::GetFactionBarStartTrigger()->Raise();
    bar->AnimateBarProgress(Model()->GetFactionPower(factionID), 1, changedFlags, [i] {
      if (i == 0) FactionExtension::GetFactionBarEndTrigger()->Raise();
    });
  }
  // The tweens last 1 second and aren't awaited, so this leaves about a second in which the final
  // powers can be read.
  co_await Seconds(2);
  _popupElement->PopOut({}, poppedOut.Report());
  co_await poppedOut;
  onFinished();
}

}  // namespace gearlock

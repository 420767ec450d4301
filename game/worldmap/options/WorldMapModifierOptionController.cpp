/*
 * Shows modifiers as cards and announces the one that is picked. GetCandidatesFromPacks draws the
 * options and Activate puts them on the views. A click only calls onChosen; the panel stays open
 * until SelectDraft or RemoveDraft goes through Close, which raises the channels and hides it.
 */
#include "game/worldmap/options/WorldMapModifierOptionController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/worldmap/view/ModifierOptionElementView.h"

namespace gearlock {

DESCRIBE(WorldMapModifierOptionController) {
  FIELDS(_views, titleText, _activateModifier, _deactivateModifier, _selectDraftStartEvent, _selectDraftDoneEvent);
  REQUIRED(titleText);
  OPERATIONS(Deactivate, SelectDraft, RemoveDraft);
}

WorldMapModifierOptionController::Modifiers WorldMapModifierOptionController::GetCandidatesFromPacks(
    const Ref<VariableModifiers>& pack) {
  // A missing pack counts as an empty one, which Activate then closes at once.
  Modifiers candidates = pack ? pack->Modifiers() : Modifiers();
  while (candidates.Count() > 2) candidates.RemoveAt(Random::Current().Range(0, candidates.Count()));
  return candidates;
}

void WorldMapModifierOptionController::Activate(const std::string& title, const Modifiers& options,
                                                Callback<void(Ref<ModifierData>)> onChosen) {
  // The done event is raised without a start event before it, and onChosen is not called.
  if (options.IsEmpty()) return Close(nullptr, nullptr);
  SetActive(true);
  titleText->SetText(title);
  for (int i = 0; i < _views.Count(); ++i) {
    // Views without an option are hidden: with three views and two options, the third goes.
    // Options beyond the last view are not shown.
    _views[i]->SetActive(i < options.Count());
    if (i >= options.Count()) continue;
    const Ref<ModifierData> option = options[i];
    _views[i]->SetupView(option->ModifierName(), option->ModifierDescription(), option->iconName, "Atlas_Modifier");
    // The click comes after Activate has returned, so the callback and the option are captured as
    // copies.
    _views[i]->SetupEvent([onChosen, option] { onChosen(option); });
  }
  _views.First()->Select();
  RaiseIfSet(_selectDraftStartEvent);
}

void WorldMapModifierOptionController::Close(const Ref<ModifierData>& chosen, const Ref<GameEventString>& channel) {
  // The id goes out before the done event, so whoever waits for the end finds the choice already
  // announced.
  if (chosen) RaiseIfSet(channel, chosen->ID());
  RaiseIfSet(_selectDraftDoneEvent);
  Deactivate();
}

}  // namespace gearlock

/*
 * Runs one draft from the drawing of its cards to the callback that ends it, as a state machine
 * kept in _phase. Show draws and opens the cards, presses toggle picks, and the pick that fills
 * the quota asks for confirmation. A yes goes through SelectDraft and a short wait to EndDrafting;
 * a no clears the picks and goes back to picking. A watching client gets the same cards without
 * actions.
 */
#include "game/rewards/drafting/DraftingController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScreenLock.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/LektExtenstions.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/drafting/DraftingView.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/session/Role.h"

namespace gearlock {

// Seconds. The first step of a held axis lasts longer, or every tap would skip a card.
constexpr float kFirstStepDelay = 0.35f, kStepDelay = 0.1f, kUnlockDelay = 0.2f, kTakeTime = 0.5f;

DESCRIBE(DraftingController) {
  FIELDS(_root, _canvasGroup, _itemPickerContainer, _draftPickCount, _itemPickerElementPrefab, titleText,
         _selectDraftStartEvent, _selectDraftDoneEvent);
  // The two events are left out here because they may stay unset; they are raised only if set.
  REQUIRED(_root, _canvasGroup, _itemPickerContainer, _itemPickerElementPrefab, titleText);
  OPERATIONS(Hide, SetPlayerNull);
}

void DraftingController::OnWake() {
  // One that content leaves inactive wakes only when its first draft opens.
  if (_phase == Phase::Closed) Hide();
}

void DraftingController::OnEnabled() {
  WhileEnabled(PauseExtension::GetPauseVariable()->OnValueChange(), {this, &Self::OnPause});
  PauseBlocker()->SetEnabled(true);
  _readsPlayers = true;
}

void DraftingController::OnDisabled() {
  if (const Ref<UIPauseBlocker> blocker = Find<UIPauseBlocker>()) blocker->SetEnabled(false);
}

Ref<UIPauseBlocker> DraftingController::PauseBlocker() { return UIPauseBlocker::Of(GetObject()); }

int DraftingController::DraftingCount() const {
  return _draftPickCount + ModifierExtension::GetWholeSum(MOD_DRAFT_OPTION_ADDITION);
}

// Opening.

void DraftingController::Show(int pickCount, int currentSection, Callback<void()> onFinish, List<std::string> options,
                              DraftingMode draftingMode) {
  _onFinish = std::move(onFinish);
  _draftingMode = draftingMode;
  // Cleaned before the client check, so a list of nothing but empty ids counts as no list.
  CleanOptions(options);
  // What a client is given has been drawn already.
  if (Role::IsClient() && !options.IsEmpty()) return ClientDisplayDraftingOptions(options);

  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::OnHost();
  // On a host the count is capped before the draw, so no more cards are asked for than the shared
  // controller takes.
  const int count = shared ? std::min(DraftingCount(), GameResultControllerNetwork::kMostOptions) : DraftingCount();
  const List<std::string> candidates = PickCandidates(count, options, currentSection);
  // At least one pick and no more than there are cards: 0 becomes 1, and 5 with three cards
  // becomes 3, so the quota can be reached.
  _maxPick = pickCount < 1 ? 1 : std::min(pickCount, candidates.Count());
  Open(candidates, Phase::Picking);
  // With nothing to offer the root stays hidden, and the routine ends the draft a frame later, so
  // the callback does not run inside Show.
  if (candidates.IsEmpty()) {
    StartRoutine(IEWaitToClose());
    return;
  }
  // Only here do cards get an action, which is why those of a watching client do not respond.
  for (const Ref<DraftingView>& card : _views) card->SetupEvent({this, [this, card] { SelectOption(card); }});
  UpdateInstruction();
  UIStaticFunction::SkipFirstSelect();
  _views.First()->Select();
  if (shared) shared->OpenDraft(candidates);
  RaiseIfSet(_selectDraftStartEvent);
}

void DraftingController::ClientDisplayDraftingOptions(const List<std::string>& options) {
  Open(options, Phase::Watching);
  LektExtenstions::DuplicatedSetText(titleText, GameTextManager::GetText("drafting-hostChooses"));
}

void DraftingController::Open(const List<std::string>& candidates, Phase phase) {
  // A wait left from the previous draft would otherwise unlock or end this one.
  StopAllRoutines();
  // Set before the object is activated: if that wakes it for the first time, OnWake would find the
  // phase Closed and hide the screen again.
  _phase = phase;
  _cursor = 0;
  SetActive(true);
  if (const Ref<RayCaster> rayCaster = Find<RayCaster>()) rayCaster->SetEnabled(true);
  _root->SetActive(!candidates.IsEmpty());
  CreateOptions(candidates);
  SetLocked(false);
}

void DraftingController::CreateOptions(const List<std::string>& candidates) {
  for (const Ref<DraftingView>& card : _views) {
    // Gives up the focus if this card holds it, before its object is destroyed.
    card->Deactivate();
    Destroy(&card->GetObject());
  }
  _views.Clear();
  for (const std::string& id : candidates)
    InitView(*_views.Add(Copy(_itemPickerElementPrefab, {.parent = _itemPickerContainer})), id);
  FitCards();
}

/// Relics can add cards, until they are wider than a narrow screen.
void DraftingController::FitCards() {
  constexpr float kMargins = 100;
  Rectangle& row = *_itemPickerContainer->Find<Rectangle>();
  // The new cards have to be laid out before the width read below includes them.
  row.LayOutNow();
  const float room = _root->Find<Rectangle>()->Width() - kMargins;
  // Shrinks but never enlarges: a row of 2000 in a root of 1700 has room for 1600 and is scaled by
  // 0.8. An empty row keeps 1, which avoids dividing by zero.
  const float scale = row.Width() > 0 ? std::min(1.0f, room / row.Width()) : 1;
  _itemPickerContainer->SetLocalScale({scale, scale, 1});
}

void DraftingController::CleanOptions(List<std::string>& options) const {
  options.RemoveWhere([](const std::string& id) { return id.empty(); });
}

// The plain model has no picture and so leads to a hidden card; a draft with something to show
// overrides this.
void DraftingController::InitView(DraftingView& card, const std::string&) { card.Init(Make<DraftingItemModel>()); }

Routine DraftingController::IEWaitToClose() {
  co_await NextFrame();
  RaiseIfSet(_selectDraftDoneEvent);
  // Hidden before the callback, which may show the next draft; hiding afterwards would close that
  // one.
  Hide();
  std::exchange(_onFinish, {})();
}

void DraftingController::Hide() {
  _phase = Phase::Closed;
  if (const Ref<RayCaster> rayCaster = Find<RayCaster>()) rayCaster->SetEnabled(false);
  _root->SetActive(false);
  SetActive(false);
}

// Picking.

void DraftingController::OnUpdate() {
  if (_phase != Phase::Picking || !_readsPlayers || _views.IsEmpty() || !_canvasGroup->IsInteractable()) return;
  if (ScreenLock::IsLockedOut(GetObject())) return;
  // A pointer moves the selection too.
  const int selected = _views.FindIndex([](const Ref<DraftingView>& card) { return card->IsSelected(); });
  // The cursor follows the focused card, and keeps its last place while none has the focus.
  if (selected >= 0) _cursor = selected;
  if (VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::UISubmit))
    _views[_cursor]->OnConfirmed();
  else
    MoveCursor();
}

// Right and down go on, left and up go back. A fresh push steps at once, the next step follows
// after 0.35 seconds, and further ones every 0.1 while the axis stays held.
void DraftingController::MoveCursor() {
  PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  const auto isPushed = [&](InputButtons axis, int sign) {
    // With a dead zone of 0.2 the ranges are 0.2 to 1 and -1 to -0.2, so a slight tilt counts as
    // released.
    return players.GetAxisValue(axis, sign > 0 ? Vector2(_deadZone, 1) : Vector2(-1, -_deadZone));
  };
  const bool goesOn = isPushed(InputButtons::UIHorizontal, 1) || isPushed(InputButtons::UIVertical, -1);
  const bool isHeld = goesOn || isPushed(InputButtons::UIHorizontal, -1) || isPushed(InputButtons::UIVertical, 1);
  const bool wasHeld = std::exchange(_isAxisHeld, isHeld);
  _stepDelay -= Time::Delta();
  if (!isHeld || (wasHeld && _stepDelay > 0)) return;
  _stepDelay = wasHeld ? kStepDelay : kFirstStepDelay;
  // Stops at both ends of the row and does not wrap around.
  _cursor = Clamp(_cursor + (goesOn ? 1 : -1), 0, _views.Count() - 1);
  if (!_views[_cursor]->IsSelected()) _views[_cursor]->Select();
}

// A second press on a picked card takes the pick back. With a quota of two, the first pick only
// changes the title, and the second opens the question.
void DraftingController::SelectOption(Ref<DraftingView> card) {
  if (_phase != Phase::Picking || !card->Interactible) return;
  card->TogglePick();
  UpdateInstruction();
  if (GetPickedCount() == _maxPick) ShowConfirmation();
}

// Filters a copy of the row, so the result is in card order, not in the order of picking.
List<Ref<DraftingView>> DraftingController::PickedCards() const {
  List<Ref<DraftingView>> picked = _views;
  picked.RemoveWhere([](const Ref<DraftingView>& card) { return !card->Picked(); });
  return picked;
}

List<std::string> DraftingController::PickedIds() const {
  List<std::string> ids;
  for (const Ref<DraftingView>& card : PickedCards()) ids.Add(card->Model()->ID());
  return ids;
}

void DraftingController::UpdateInstruction() {
  LektExtenstions::DuplicatedSetText(
      titleText, FormatPattern(GameTextManager::GetText("drafting-title"), _maxPick - GetPickedCount()));
}

void DraftingController::SetLocked(bool isLocked) {
  for (const Ref<DraftingView>& card : _views) card->Interactible = !isLocked;
  _canvasGroup->SetInteractable(!isLocked);
  // Stays on while locked, so that the cards still catch the pointer instead of letting it through
  // to what lies behind.
  _canvasGroup->SetBlocksPointer(true);
}

void DraftingController::OnPause() {
  // The other phases set their own lock; resuming during the question would otherwise free the
  // cards beneath it.
  if (_phase != Phase::Picking) return;
  const bool takesInput = !PauseExtension::GetPauseVariable()->Value();
  _canvasGroup->SetInteractable(takesInput);
  _canvasGroup->SetBlocksPointer(takesInput);
  if (takesInput && !_views.IsEmpty()) _views.First()->Select();
}

// Confirming.

void DraftingController::ShowConfirmation() {
  _phase = Phase::Confirming;
  SetLocked(true);
  EventSystem::ClearFocus();
  std::vector<std::string> names;
  for (const Ref<DraftingView>& card : PickedCards()) names.push_back(card->ItemName());
  // Remembers where the focus returns after a no: the last picked card in the row, whichever was
  // pressed last.
  _cursor = _views.IndexOf(PickedCards().Last());
  ButtonChoiceVariable::Get()->Ask({
      .Text = FormatPattern(GameTextManager::GetText("drafting-areyousure"), Join(names, ", ")),
      .OnYes = {this, &Self::SelectDraft},
      .OnNo = {this, &Self::OnDeclined},
  });
}

void DraftingController::OnDeclined() {
  if (_phase != Phase::Confirming) return;
  _phase = Phase::Picking;
  // All picks go, not just the latest, so the full quota has to be picked again.
  for (const Ref<DraftingView>& card : _views) card->SetPicked(false);
  UpdateInstruction();
  StartRoutine(SetViewInteractible());
}

/// A moment later: the press that answered is not for the cards.
Routine DraftingController::SetViewInteractible() {
  co_await Seconds(kUnlockDelay);
  SetLocked(false);
  UIStaticFunction::SkipFirstSelect();
  _views[_cursor]->Select();
}

void DraftingController::SelectDraft() {
  // The phase moves on below, so a second call during the closing wait cannot add or remove the
  // picks twice.
  if (_phase != Phase::Picking && _phase != Phase::Confirming) return;
  if (GetPickedCount() != _maxPick) return UIStaticFunction::OnButtonNegative();
  _phase = Phase::Committing;
  SetLocked(true);
  UIStaticFunction::OnButtonConfirm();
  // The change is made at once; the animation and the wait that follow are only for show.
  if (_draftingMode == DraftingMode::Adding) AddSelected();
  if (_draftingMode == DraftingMode::Removing) RemoveSelected();
  for (const Ref<DraftingView>& card : PickedCards()) card->AnimateTake();
  StartRoutine(EndDraftingCorout());
}

Routine DraftingController::EndDraftingCorout() {
  co_await Seconds(kTakeTime);
  EndDrafting();
}

// Cards are deactivated but not destroyed until the next Open, so ShowResultPopup can still read
// the picks.
void DraftingController::EndDrafting() {
  _phase = Phase::Closed;
  for (const Ref<DraftingView>& card : _views) card->Deactivate();
  _root->SetActive(false);
  RaiseIfSet(_selectDraftDoneEvent);
  // Before the callback, which may begin to wait for the next draft.
  if (const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::OnHost()) shared->CloseDraft();
  // The member is emptied before the call, because the callback may store a new one through Show.
  std::exchange(_onFinish, {})();
}

}  // namespace gearlock

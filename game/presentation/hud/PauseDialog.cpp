/*
 * Keeps the dialog in step with the shared pause flag, which is the only record of whether it is
 * open. The buttons and the pause key write the flag, and its change event shows or hides the
 * dialog. Resuming is merely noted and carried out in the late update, whereas opening and leaving
 * act at once. Once leaving has begun, neither Open nor the pause key works any more.
 */
#include "game/presentation/hud/PauseDialog.h"

#include "game/character/input/InputButtons.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/pause/UIPauseBlocker.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(PauseDialog) {
  FIELDS(_dialog, _leaveEvent);
  REQUIRED(_dialog, _leaveEvent);
  OPERATIONS(Open, Resume, Leave);
}

static BoolVariable& Paused() { return *PauseExtension::GetPauseVariable(); }

void PauseDialog::OnEnabled() {
  Paused().SetOnValueChange({this, &Self::Show});
  Show();
}

void PauseDialog::OnDisabled() {
  Paused().UnsetOnValueChange({this, &Self::Show});
  // The flag outlives the dialog, and without this the pause would stay on with nothing here to
  // end it.
  if (Paused().Value()) Paused().SetValue(false);
}

void PauseDialog::Show() { _dialog->SetActive(Paused().Value()); }

// Late, because buttons serve twice: Escape also cancels, and what presses "go on" would also grab.
void PauseDialog::OnLateUpdate() {
  if (_isLeaving) return;
  // A block only keeps a pause from starting; one that is already on can still be ended.
  if (!Paused().Value() && Role::IsHostOrOffline() && UIPauseBlocker::IsPauseCurrentlyBlocked()) return;
  // A noted resume goes before the pause key, so a press in the same frame cannot toggle the flag
  // as well.
  if (std::exchange(_wantsResume, false))
    Paused().SetValue(false);
  else if (VariableGetter::GetActivePlayerDataSet()->IsAnyButtonDown(InputButtons::Pause))
    Paused().SetValue(!Paused().Value());
}

void PauseDialog::Open() {
  if (!_isLeaving) Paused().SetValue(true);
}

void PauseDialog::Resume() { _wantsResume = true; }

void PauseDialog::Leave() {
  // A second press must not cancel the session or raise the event again.
  if (std::exchange(_isLeaving, true)) return;
  Paused().SetValue(false);
  if (Role::IsConnected())
    Matchmaker::Instance->CancelJoining();
  else
    _leaveEvent->Raise();
}

}  // namespace gearlock

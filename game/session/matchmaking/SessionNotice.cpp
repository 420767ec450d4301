/*
 * Puts a text on a banner and takes it down again after a set time.
 */
#include "game/session/matchmaking/SessionNotice.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(SessionNotice) {
  FIELDS(_banner, _text, _duration);
  REQUIRED(_banner, _text);
  OPERATIONS(Show, Hide);
}

void SessionNotice::Show(const std::string& textId) {
  // Ends the previous countdown, which would otherwise hide the new text early: with 8 seconds,
  // showing at 0 and again at 5 keeps the banner until 13.
  StopAllRoutines();
  _text->SetText(GameTextManager::GetText(textId));
  _banner->SetActive(true);
  StartRoutine(HideLater());
}

void SessionNotice::Hide() { _banner->SetActive(false); }

Routine SessionNotice::HideLater() {
  co_await RealSeconds(_duration);
  Hide();
}

}  // namespace gearlock

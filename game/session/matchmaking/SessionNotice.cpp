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

void SessionNotice::Show(const std::string& textId) { Tell(GameTextManager::GetText(textId)); }

void SessionNotice::Tell(const std::string& message) {
  StopAllRoutines();
  _text->SetText(message);
  _banner->SetActive(true);
  StartRoutine(HideLater());
}

void SessionNotice::TellAlso(const std::string& sentence) {
  const std::string said = _banner->IsActiveSelf() ? _text->GetText() : "";
  if (said.empty())
    Tell(sentence);
  else
    Tell(said.find(sentence) == std::string::npos ? said + " " + sentence : said);
}

void SessionNotice::Hide() { _banner->SetActive(false); }

Routine SessionNotice::HideLater() {
  co_await RealSeconds(_duration);
  Hide();
}

}  // namespace gearlock

#include "game/session/matchmaking/SessionNotice.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"

namespace gearlock {

DESCRIBE(SessionNotice) {
  FIELDS(_banner, _text, _corner, _belowCards, _duration);
  REQUIRED(_banner, _text, _corner, _belowCards);
  OPERATIONS(Show, Hide);
}

void SessionNotice::Show(const std::string& textId) { Tell(GameTextManager::GetText(textId)); }

void SessionNotice::OnUpdate() {
  if (!_banner->IsActiveSelf()) return;
  const bool isCodeInCorner = JoinPlayerNetworkController::IsLobbyOpen();
  _banner->SetParent(isCodeInCorner ? _belowCards : _corner, false);
}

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

#include "game/session/lobby/ConnectingSign.h"

#include "engine/object/Describe.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(ConnectingSign) { FIELDS(_sign); }

void ConnectingSign::OnLateUpdate() {
  if (_sign) _sign->SetActive(Matchmaker::Instance && Matchmaker::Instance->IsCreatingRoom());
}

}  // namespace gearlock

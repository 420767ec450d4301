#include "game/session/Role.h"

#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

bool Role::IsConnected() { return Matchmaker::IsConnected(); }
bool Role::IsHost() { return IsConnected() && Matchmaker::Instance->Runner()->IsHost(); }
bool Role::IsGuestOnRun() {
  return IsClient() || (WorldMapController::Instance && WorldMapController::Instance->IsGuests());
}
bool Role::IsClient() { return Matchmaker::IsGuest(); }
PlayerRef Role::LocalPlayer() { return IsConnected() ? Matchmaker::Instance->Runner()->LocalPlayer() : PlayerRef(); }

}  // namespace gearlock

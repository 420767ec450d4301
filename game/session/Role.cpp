#include "game/session/Role.h"

#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

bool Role::IsConnected() { return Matchmaker::IsConnected(); }
bool Role::IsHost() { return IsConnected() && Matchmaker::Instance->Runner()->IsHost(); }
bool Role::IsClient() { return IsConnected() && !Matchmaker::Instance->Runner()->IsHost(); }
PlayerRef Role::LocalPlayer() { return Matchmaker::Instance->Runner()->LocalPlayer(); }

}  // namespace gearlock

/*
 * Carries changes of the host's item lists to the clients. Each call waits half a second there and
 * then goes to the static receivers in PauseListItemController, which get the category word along
 * with the icon's name.
 */
#include "game/scenes/pause/PauseListRelay.h"

#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/scenes/pause/PauseListItemController.h"

namespace gearlock {

static constexpr float kDelay = 0.5f;  // seconds, until the lists are up

DESCRIBE(PauseListRelay) {
  REMOTE(RPC_SendListItemObj, Host, Clients);
  REMOTE(RPC_SendListRemoveItemObj, Host, Clients);
}

void PauseListRelay::RPC_SendListItemObj(std::string iconName, std::string category, bool clear) {
  REMOTE_CALL(RPC_SendListItemObj, iconName, category, clear);
  // The strings are captured by value because this call has returned before the delay ends.
  CallLater(kDelay, [=] { PauseListItemController::ReceiveItem(category, iconName, clear); });
}

void PauseListRelay::RPC_SendListRemoveItemObj(std::string iconName, std::string category) {
  REMOTE_CALL(RPC_SendListRemoveItemObj, iconName, category);
  CallLater(kDelay, [=] { PauseListItemController::ReceiveRemoval(category, iconName); });
}

}  // namespace gearlock

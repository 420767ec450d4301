#include "game/worldmap/options/WorldMapQuitController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/result/RunEndRelay.h"
#include "game/session/Role.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(WorldMapQuitController) {
  FIELDS(_gameFinishAnimationDuration, _worldQuitEvent);
  REQUIRED(_worldQuitEvent);
  OPERATIONS(OnStartQuit, QuitWorldMap);
}

void WorldMapQuitController::OnStartQuit() {
  if (!Role::IsConnected()) return QuitWorldMap();
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<RunEndRelay>()) relay->RPC_QuitWorldMap();
}

void WorldMapQuitController::QuitWorldMap() {
  if (WorldMapController::Instance && !WorldMapController::Instance->Halt()) return;
  VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
  StartRoutine(GlobalFunction::WaitASecond([this] { _worldQuitEvent->Raise(); }, _gameFinishAnimationDuration));
}

}  // namespace gearlock

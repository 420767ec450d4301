#include "game/stage/hazards/HazardFreezeManager.h"

#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuffKinds.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/hazards/HazardFreeze.h"

namespace gearlock {

DESCRIBE(HazardFreezeManager) {
  description.Field("template", template_);
  FIELDS(initialFreezeCountPerPlayer, freezeCountIncrement);
  OPERATIONS(StartFreeze, DebuffEndSignalReceived, EndBurn);
}

void HazardFreezeManager::StartFreeze(int stackCount) {
  using Grid = ItemGridPositionManager;
  if (Role::IsClient()) return;

  const int target = CountForCrew(initialFreezeCountPerPlayer) + freezeCountIncrement * (stackCount - 1);
  for (const Vector3& place : Grid::GetRandomEmptyTilePosition(
           target - activeFreeze.Count(), {.allowOnGrabable = true, .exceptions = TroubledCells()}))
    if (const Ref<HazardFreeze> block = PlaceShared(template_, &GetObject(), place))
      activeFreeze.Add(block)->Init({this, &Self::OnFreezeDestroyed});
}

void HazardFreezeManager::OnFreezeDestroyed() {
  const int broken =
      activeFreeze.RemoveWhere([](const Ref<HazardFreeze>& block) { return !block || !block->IsStanding(); });
  if (broken > 0 && activeFreeze.IsEmpty()) EndBurn();
}

void HazardFreezeManager::DebuffEndSignalReceived(Ref<TankBuff> tankbuff) {
  if (tankbuff.As<TankBuffFreeze>()) EndBurn();
}

void HazardFreezeManager::EndBurn() {
  for (const Ref<HazardFreeze>& block : std::exchange(activeFreeze, {}))
    if (block) block->GetDamaged(999);
  removingBuffAction();
  Logger::Log("freeze finished");
}

}  // namespace gearlock

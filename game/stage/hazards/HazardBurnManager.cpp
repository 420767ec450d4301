#include "game/stage/hazards/HazardBurnManager.h"

#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuffKinds.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/hazards/HazardBurn.h"

namespace gearlock {

using Grid = ItemGridPositionManager;

DESCRIBE(HazardBurnManager) {
  description.Field("template", template_);
  FIELDS(startBurnCountPerPlayer, burnCountIncrement);
  OPERATIONS(StartBurn, BurnTickEffect, RepositionBurn, DebuffEndSignalReceived, EndBurn);
}

void HazardBurnManager::StartBurn(int stack) {
  if (Role::IsClient()) return;
  const int missing = CountForCrew(startBurnCountPerPlayer) + burnCountIncrement * stack - activeBurns.Count();
  for (const Vector3& place :
       Grid::GetRandomEmptyTilePosition(missing, {.allowOnGrabable = true, .exceptions = TroubledCells()}))
    Kindle(place);
}

void HazardBurnManager::Kindle(const Vector3& place) {
  const Ref<HazardBurn> burn = PlaceShared(template_, &GetObject(), place);
  if (!burn) return;
  burn->SetPosition(Grid::GetIntGridPositionAt(place));
  burn->SetOnExtinguished({this, &Self::OnFlameExtenguished});
  activeBurns.Add(burn);
}

void HazardBurnManager::BurnTickEffect(int burnStack) {
  for (int i = 0; i < std::min(2 * burnStack, activeBurns.Count()); ++i)
    if (activeBurns[i]) activeBurns[i]->Explode();
}

void HazardBurnManager::RepositionBurn(Ref<HazardBurn> burn) {
  Vector3 place;
  if (!Grid::GetRandomEmptyTilePosition(place, {.allowOnGrabable = true, .exceptions = TroubledCells()}) ||
      !activeBurns.Remove(burn))
    return;
  Destroy(&burn->GetObject());
  Kindle(place);
}

void HazardBurnManager::OnFlameExtenguished() {
  activeBurns.RemoveWhere([](const Ref<HazardBurn>& burn) { return !burn || !burn->IsBurning(); });
  if (activeBurns.IsEmpty()) EndBurn();
}

void HazardBurnManager::DebuffEndSignalReceived(Ref<TankBuff> tankbuff) {
  if (tankbuff.As<TankBuffBurn>()) EndBurn();
}

void HazardBurnManager::EndBurn() {
  for (const Ref<HazardBurn>& burn : std::exchange(activeBurns, {}))
    if (burn) Destroy(&burn->GetObject());
  removingBuffAction();
}

}  // namespace gearlock

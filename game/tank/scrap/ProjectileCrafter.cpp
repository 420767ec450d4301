#include "game/tank/scrap/ProjectileCrafter.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkAnimator.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

DESCRIBE(ProjectileCrafter) {
  FIELDS(projectileScrapTemplate, heavyProjectileScrapTemplate, animator, scrapSpawnPosition, delayBetweenSpawn,
         scrapTossDistance, defaultMaximumScrapOnFloor, activeScrapSet, forceSpawnListeners);
  OPERATIONS(Begin, OnPunched, SetMaximumSpawn, SetSpawnActive, SpawnScrap, ForceSpawnScrap, OnActiveScrapChange);
  OPERATIONS(CoordinateForceSpawnScrap, ForceSpawnRightScrap, ForceScrapFromTargetColor, ForceSpawnWrongScrap);
  REMOTE(RPCSetCooldownState, Host, Clients);
  REMOTE(RPCSetSpawnScrapToClient, Host, Clients);
  REMOTE(RPCPunched, Host, Everyone);
}

namespace {

using Grid = ItemGridPositionManager;

constexpr int kPurpleScrap = 3;

Ref<ProjectileBlueprintItemSet> BlueprintQueue() { return ProjectileBlueprintController::blueprintOnQueueSet(); }

}  // namespace

void ProjectileCrafter::OnEnabled() {
  WhileEnabled(activeScrapSet->onValueChange, {this, &Self::OnActiveScrapChange});
  maximumScrapOnFloor = defaultMaximumScrapOnFloor + ModifierExtension::GetWholeSum("Scrap Max Capacity Addition");
  isUseHeavy = ModifierExtension::GetValueSum("Scrap Heavy") > 0;
  isForcePurpleOnly = ModifierExtension::GetValueSum("Scrap Purple Only") > 0;
  _activeProjectileCrafter->Add(this);
  if (!_forceSpawnCoordinator) _forceSpawnCoordinator = this;
  if (forceSpawnListeners) forceSpawnListeners->SetActive(_forceSpawnCoordinator == this);
}

void ProjectileCrafter::OnDisabled() {
  _activeProjectileCrafter->Remove(this);
  if (_forceSpawnCoordinator == this) _forceSpawnCoordinator = nullptr;
}

// When a piece is due.

void ProjectileCrafter::Begin() {
  if (!Role::IsConnected() && !TutorialExtension::GetPlayingTutorial().empty()) {
    _spawnActive = false;
    OnActiveScrapChange();
  }
  if (_spawning.IsDone()) _spawning = StartRoutine(SpawnOverTime());
}

Routine ProjectileCrafter::SpawnOverTime() {
  for (;;) {
    const double delay = delayBetweenSpawn + ModifierExtension::GetValueSum("Scrap Autospawn Delay Addition");
    const double speedUp = ModifierExtension::GetValueSum("Scrap Autospawn Speed Addition Percentage");
    if (_spawnActive && _spawnCounterTime >= delay)
      SpawnScrap();
    else
      _spawnCounterTime += Time::Delta() * std::max(0.0, 1 + speedUp);
    co_await NextFrame();
  }
}

void ProjectileCrafter::OnPunched() {
  if (Role::IsClient()) return;
  bool hasSpawned = false;
  for (int left = 1 + ModifierExtension::GetWholeSum("Scrap Spawn Addition On Hit"); left > 0 && SpawnScrap(); --left)
    hasSpawned = true;
  if (hasSpawned) RPCPunched();
}

void ProjectileCrafter::RPCPunched() {
  REMOTE_CALL(RPCPunched);
  RaiseIfSet(VariableGetter::GetObjectHitEvent());
}

bool ProjectileCrafter::IsFloorFull() const { return activeScrapSet->ScrapCount() >= maximumScrapOnFloor; }

bool ProjectileCrafter::SpawnScrap() {
  if (!_spawnActive) return false;
  _spawnCounterTime = 0;
  if (IsFloorFull()) return false;
  ForceSpawnScrap(isForcePurpleOnly ? kPurpleScrap : -1);
  return true;
}

// Making it.

void ProjectileCrafter::ForceSpawnScrap(int scrapType) {
  if (Role::IsClient()) return;
  if (const Ref<NetworkAnimator> mirror = Find<NetworkAnimator>(); mirror && IsSpawned())
    mirror->SetTrigger("action");
  else
    animator->SetTrigger("action");
  const auto scrapTemplate = isUseHeavy ? heavyProjectileScrapTemplate : projectileScrapTemplate;
  if (const auto piece = ProjectileScrapController::Spawn(scrapTemplate, scrapSpawnPosition->Position(), scrapType,
                                                          GetObject().Parent()))
    TossProjectile(BattleEffectVariable::Get()->GetBoolValue("Scrap Auto Aim Spawner"), piece);
}

void ProjectileCrafter::SendDataSpawnScrap(int type, Vector3 pos) {
  if (HasStateAuthority()) RPCSetSpawnScrapToClient(type, pos);
}

void ProjectileCrafter::RPCSetSpawnScrapToClient(int type, Vector3 pos) {
  REMOTE_CALL(RPCSetSpawnScrapToClient, type, pos);
  ForceSpawnScrap(type);
}

void ProjectileCrafter::TossProjectile(bool autoTossToRecycler, Ref<ProjectileScrapController> newScrap) {
  const Ref<GrabableComponent> item = newScrap->compGrabable();
  if (const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber(Position());
      recycler && autoTossToRecycler)
    return item->TossToPosition(recycler->Position());

  const Vector2Int own = Grid::GetIntGridPositionAt(Position());
  Grid::Cells around = Grid::GetAllEmptyTilePositions({.exceptions = {own}});
  around.RemoveWhere(
      [&](const Vector2Int& cell) { return std::abs(cell.x - own.x) > 1 || std::abs(cell.y - own.y) > 1; });
  if (around.IsEmpty())
    item->TossToRandomPositon({own}, scrapTossDistance);
  else
    item->TossToPosition(Grid::GetWorldPositionByGrid(RandomItem(around)));
}

// Resting while the floor is full.

void ProjectileCrafter::SetMaximumSpawn(int count) {
  maximumScrapOnFloor = count;
  OnActiveScrapChange();
}

void ProjectileCrafter::OnActiveScrapChange() {
  if (Role::IsClient()) return;
  const bool isOnCooldown = IsFloorFull() || !_spawnActive;
  if (HasStateAuthority()) RPCSetCooldownState(isOnCooldown);
  SetCooldDown(isOnCooldown);
}

void ProjectileCrafter::RPCSetCooldownState(bool isOnCooldown) {
  REMOTE_CALL(RPCSetCooldownState, isOnCooldown);
  SetCooldDown(isOnCooldown);
}

void ProjectileCrafter::SetCooldDown(bool isOnCooldown) {
  if (animator) animator->SetBool("cooldown", isOnCooldown);
  if (const Ref<DamageableComponent> target = Find<DamageableComponent>()) target->SetEnabled(!isOnCooldown);
}

// For tutorials.

void ProjectileCrafter::CoordinateForceSpawnScrap(int scrapType) {
  if (const Ref<ProjectileCrafter> spawner = members::PickOne(*_activeProjectileCrafter))
    spawner->ForceSpawnScrap(scrapType);
}

void ProjectileCrafter::SpawnAllRecipes(List<int> colors) {
  for (const int color : colors) ForceSpawnScrap(color);
}

void ProjectileCrafter::ForceSpawnRightScrap() {
  if (!BlueprintQueue()->Items().IsEmpty()) SpawnAllRecipes(BlueprintQueue()->Items().First()->recipe);
}

void ProjectileCrafter::ForceScrapFromTargetColor(Ref<ItemResourceColor> color) {
  for (const Shared<ProjectileBluprintItem>& blueprint : BlueprintQueue()->Items())
    if (blueprint->projectileInstance->initialData->GetColor() == color->TintColor)
      return SpawnAllRecipes(blueprint->recipe);
}

void ProjectileCrafter::ForceSpawnWrongScrap() {
  if (BlueprintQueue()->Items().IsEmpty()) return;
  List<int> useless{0, 1, 2, 3};
  for (const int color : BlueprintQueue()->AllColors()) useless.Remove(color);
  if (!useless.IsEmpty()) ForceSpawnScrap(RandomItem(useless));
}

}  // namespace gearlock

#include "game/tank/cannon/ItemResourceConsumer.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/cannon/SkidMark.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(ItemResourceConsumer) {
  FIELDS(animator, tankNozzle, _isDirectionInveresed, skidMark, _muzzleEffectPrefab, eventAllyTankShoot);
  OPERATIONS(AnimShoot, SetNewDirection);
}

namespace {

constexpr float kScrapTossDistance = 9;

}  // namespace

void ItemResourceConsumer::OnEnabled() { Follow(TankAimUpVariable()->OnValueChange(), {this, &Self::OnAimChange}); }

void ItemResourceConsumer::OnStart() {
  if (_muzzleEffectPrefab)
    for (const Ref<SceneObject>& muzzle : tankNozzle)
      muzzleEffectInstance.Add(
          Copy(_muzzleEffectPrefab, {.parent = muzzle, .position = muzzle->Position(), .rotation = Quaternion()}));
  if (Role::IsHostOrOffline()) SetNewDirection();
}

// Aiming.

Ref<BoolVariable> ItemResourceConsumer::TankAimUpVariable() { return TankData::GetTankIsAimUp(false); }
bool ItemResourceConsumer::IsCurrentlyAimingUp() const { return TankAimUpVariable()->Value() != _isDirectionInveresed; }
int ItemResourceConsumer::GetAimDirectionInt() const {
  return animator ? animator->GetInteger("direction") : Direction();
}

void ItemResourceConsumer::SetAimDirection(int direction) {
  if (animator) animator->SetInteger("direction", direction);
}

void ItemResourceConsumer::OnAimChange() {
  if (Role::IsClient()) return;
  SetNewDirection();
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SendDirectionCannon();
}

void ItemResourceConsumer::FollowHostAim(int direction) {
  SetAimDirection(direction);
  if (direction != Direction()) TankAimUpVariable()->SetValue(!TankAimUpVariable()->Value());
}

// Firing.

void ItemResourceConsumer::OnTriggerEntered(Collider& other) {
  if (const Ref<ItemResourceView> item = other.Find<ItemResourceView>()) AddItemResources(item);
}

void ItemResourceConsumer::AddItemResources(Ref<ItemResourceView> item) {
  if (item->GetData() && !item->IsBeingSwallowed()) StartRoutine(Swallow(item));
}

Routine ItemResourceConsumer::Swallow(Ref<ItemResourceView> item) {
  item->RemoveCurrentHandler();
  item->ShrinkAnimation();
  const GlobalConstant& rules = *GlobalConstant::instance();
  const Vector3 start = item->Position();
  const Vector3 breech = Position() + Vector3(rules.gridSize / 2, BeltSystemManagerSetting::Instance()->beltHeight, 0);
  for (float share = 0; share < 1 && item; share += Time::Delta() / rules.itemResourceFallDuration) {
    item->SetPosition(Lerp(start, breech, share));
    co_await NextFrame();
  }
  co_await NextFrame();
  if (item && item->IsActiveAndEnabled() && item->IsBeingSwallowed()) Shoot(item);
}

void ItemResourceConsumer::Shoot(Ref<ItemResourceView> item) {
  AnimShoot();
  const auto shot = Make<ItemResourceInstanceData>(item->GetData()->currentData);
  shot->SetInitialAirShotDirection(Direction());
  if (CrewSize() >= 2 && !VariableGetter::GetCurrentMission()->IsOnTutorialMission())
    SpawnScrapAfterShooting(item->GetData());
  RaiseIfSet(eventAllyTankShoot, shot);
  item->Consume();
}

void ItemResourceConsumer::AnimShoot() {
  for (int i = 0; i < tankNozzle.Count(); ++i) {
    if (!tankNozzle[i]->IsActiveInHierarchy()) continue;
    SpecialEffects::ShockWave(tankNozzle[i]->Position());
    if (i < muzzleEffectInstance.Count()) muzzleEffectInstance[i]->Play();
  }
  if (skidMark && GetAimDirectionInt() != 0) skidMark->StartAnimation();
  if (animator) animator->SetTrigger("shoot");
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCSendCanonShoot(Position());
}

void ItemResourceConsumer::SpawnScrapAfterShooting(Shared<ItemResourceInstanceData> instance) {
  if (const auto scrap = ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Position())) {
    scrap->Init(instance);
    scrap->SpawnToRandomPos(kScrapTossDistance);
  }
  instance->ResetToInitialData();
}

}  // namespace gearlock

#include "game/tank/devices/ModifierObjectAutoCannonController.h"

#include "engine/net/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/props/TankThrowableHazzard.h"
#include "game/replication/MachineControllerNetwork.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ModifierObjectAutoCannonController) {
  FIELDS(shootTimeWindup, shootCooldown, projectileData, testCharge, testShoot, eventTankShoot, hazardPrefab,
         _spawnActive);
  REQUIRED(projectileData, testCharge, testShoot, eventTankShoot, hazardPrefab);
  OPERATIONS(Begin, SetSpawnActive, EventGameOver);
}

void ModifierObjectAutoCannonController::Begin() {
  if (!Role::IsConnected() && !TutorialExtension::GetPlayingTutorial().empty()) _spawnActive = false;
  if (Role::IsHostOrOffline()) StartRoutine(KeepShooting());
}

void ModifierObjectAutoCannonController::EventGameOver() {
  StopAllRoutines();
  testCharge->SetActive(false);
  testShoot->SetActive(false);
}

Routine ModifierObjectAutoCannonController::KeepShooting() {
  while (true) {
    co_await Until([this] { return _spawnActive; });
    float waited = 0;
    do {
      co_await NextFrame();
      waited += Time::Delta();
    } while (waited < ScaledCooldown(shootCooldown));
    Attack(Random::Current().Range(0, 2), GetTossRandomPositon(100));
  }
}

Vector3 ModifierObjectAutoCannonController::GetTossRandomPositon(float idealDistance) const {
  Vector3 cell;
  return ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(cell, Position(), idealDistance,
                                                                  {.allowOnGrabable = true})
             ? cell
             : Vector3::Zero();
}

Routine ModifierObjectAutoCannonController::SetAttackCorout(int direction, Vector3 tossTarget) {
  if (Role::IsHost() && MachineControllerNetwork::instance)
    MachineControllerNetwork::instance->RPCModifier_Object_AutoCannon(direction, tossTarget);
  testCharge->SetActive(true);
  testShoot->SetActive(false);
  co_await Seconds(shootTimeWindup);

  if (Role::IsHostOrOffline()) {
    const auto shot = Make<ItemResourceInstanceData>(projectileData);
    shot->SetInitialAirShotDirection(direction);
    eventTankShoot->Raise(shot);
  }
  Copy(hazardPrefab, {.parent = &GetObject(), .position = Position(), .rotation = Quaternion(), .active = true})
      ->GetGrabable()
      ->ForceTossToPosition(tossTarget);
  testCharge->SetActive(false);
  testShoot->SetActive(true);
}

}  // namespace gearlock

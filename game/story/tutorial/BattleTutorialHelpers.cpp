/*
 * Sets tasks in battle tutorials and raises events once the players have done them. Calls from
 * outside start a task or report a step. Where no such report exists, the helpers watch for
 * themselves, in OnUpdate or in a routine that polls. Flags and cleared lists keep one-time events
 * from being raised twice, whereas the conveyor's events repeat on purpose. The helpers share no
 * state with each other; they work through global variables, event channels and scene lookups.
 */
#include "game/story/tutorial/BattleTutorialHelpers.h"

#include "engine/object/Describe.h"
#include "game/battle/ai/TankAIController.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleExtension.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/scrap/ProjectileCrafter.h"

namespace gearlock {

DESCRIBE(TutorialBasicHelper) {
  FIELDS(_runningDistance, _rotateCount);
  OPERATIONS(StartDetectMove, Connection_End, StartDetectRotate, OnBeltRotated, StartScrap, StartEnemy, PatchUpTank,
             PatchUpEnemy);
}

// Clearing first makes a second call start again from zero, with the present positions as the
// baseline.
void TutorialBasicHelper::StartDetectMove() {
  _runners.Clear();
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    _runners.Add({hero, hero->Position()});
}

void TutorialBasicHelper::OnUpdate() {
  // Adds up the path frame by frame, not the distance from the start: 3 units out and 2 back make
  // 5. A hero that is gone adds nothing more.
  for (Runner& runner : _runners)
    if (runner.hero)
      runner.distance += Distance(std::exchange(runner.lastPosition, runner.hero->Position()), runner.hero->Position());
  if (!_runners.Any([this](const Runner& runner) { return runner.distance >= _runningDistance; })) return;
  // Emptied before raising, so the trigger comes once per start, and a listener that starts a new
  // detection keeps its fresh list. While the list is empty, the test above fails.
  _runners.Clear();
  TutorialExtension::GetMoveSuccessTrigger()->Raise();
}

void TutorialBasicHelper::StartDetectRotate() {
  _onDetectRotate = true;
  _beltRotated = 0;
}

void TutorialBasicHelper::OnBeltRotated() {
  // Turns made while no detection runs are not counted. With a _rotateCount of 2, the first turn
  // returns here and the second goes on to raise the trigger.
  if (!_onDetectRotate || ++_beltRotated < _rotateCount) return;
  _onDetectRotate = false;
  TutorialExtension::GetRotateSuccessTrigger()->Raise();
}

void TutorialBasicHelper::StartScrap() {
  for (const Ref<ProjectileCrafter>& spawner : SceneManager::FindAll<ProjectileCrafter>())
    spawner->SetSpawnActive(true);
}

void TutorialBasicHelper::StartEnemy() {
  // Just the first call can open fire, even if it finds no enemy or one whose health is used up.
  if (std::exchange(_hasStartedEnemy, true)) return;
  const Ref<TankAIController> enemy = SceneManager::FindFirst<TankAIController>();
  if (!enemy || TankData::GetTankHealth(true)->Value() <= 0) return;
  enemy->OpenFire();
}

void TutorialBasicHelper::PatchUp(bool isEnemy) {
  IntVariable& health = *TankData::GetTankHealth(isEnemy);
  // Lifts health, never lowers it: with a maximum of 100, 30 becomes 50 and 70 stays. The half is
  // rounded down, so a maximum of 101 also gives 50.
  health.SetValue(std::max(health.Value(), TankData::GetTankMaxHealth(isEnemy)->Value() / 2));
}

DESCRIBE(ConveyorTutorialController) {
  FIELDS(_gapPosition, _landingPosition, _beltTakenEvent, _lineWholeEvent, _arrows);
  OPERATIONS(OpenGap);
}

// One power source joined to a consumer is enough. The call needs line and status as arguments,
// but their contents are not used here.
static bool IsLineWhole() {
  ConnectibleObject::Line line;
  ConnectibleConnectionStatus status;
  return ConnectibleSet::ActiveSet()->Items().Any([&](const Ref<ConnectibleObject>& piece) {
    return piece && piece->isPowerSource && piece->CheckSourceAndConsumerConnected(line, status);
  });
}

static bool IsBeltCarried() {
  return VariableGetter::GetActiveGameCharacterSet()->items.Any([](const Ref<CharacterView>& hero) {
    return hero && hero->IsHoldingItem() && hero->itemGrabber()->HeldItem()->Find<ConnectibleObject>();
  });
}

void ConveyorTutorialController::OpenGap() {
  Ref<ConnectibleObject> nearest;
  const auto wayTo = [this](const Ref<ConnectibleObject>& piece) { return Distance(piece->Position(), _gapPosition); };
  // Pieces without a GrabableComponent are passed over, as they could not be tossed.
  for (const Ref<ConnectibleObject>& piece : ConnectibleSet::ActiveSet()->Items())
    if (piece && piece->Find<GrabableComponent>() && (!nearest || wayTo(piece) < wayTo(nearest))) nearest = piece;
  // The line has to be tested before the toss, which is meant to break it.
  if (nearest && IsLineWhole()) {
    const Ref<GrabableComponent> belt = nearest->Find<GrabableComponent>();
    belt->ForceTossToPosition(_landingPosition);
    if (_arrows) _arrows->SetActive(true);
    for (int turn = 0; turn < 2; ++turn) belt->Rotate(1);  // the two turns to be tried put it right again
  }
  // Also runs when nothing was thrown, so a gap that the players made themselves is watched just
  // the same.
  StartRoutine(WatchLine());
}

// Loops without an end of its own, looking every 0.3 seconds. While the line is broken it keeps
// releasing the input lock; once the line is whole, it leaves the lock alone.
Routine ConveyorTutorialController::WatchLine() {
  constexpr float kInterval = 0.3f;  // seconds
  zuEventMonitor::ReleaseInputLock();
  // From here on OnUpdate stops releasing the lock each frame; otherwise it would undo a lock that
  // is meant to hold once the line is whole.
  _isWatching = true;
  for (;;) {
    co_await Seconds(kInterval);
    if (IsBeltCarried()) RaiseIfSet(_beltTakenEvent);
    if (IsLineWhole())
      RaiseIfSet(_lineWholeEvent);
    else
      zuEventMonitor::ReleaseInputLock();
  }
}

void ConveyorTutorialController::OnUpdate() {
  if (!_isWatching) zuEventMonitor::ReleaseInputLock();
}

DESCRIBE(TutorialProjectileWeaknessHelper) {
  FIELDS(_walldAmmo);
  OPERATIONS(ProjectileWeaknessStart, ShowProjectileWeaknessHint, SpawnWall, OnProjectileCollide, OnWeakerHitProjectile,
             OnNormalHitProjectile, OnStrongerHitProjectile, RequestSpawnNewScraps);
}

static void RaiseLessonChannel(const std::string& name) {
  RaiseIfSet(LoadData<GameEvent>("EventTrigger/Tutorial/Tutorial 3 Trigger/" + name));
}

// The hint is hidden for the lesson until ShowProjectileWeaknessHint is called; OnDisabled turns
// it on again, so the setting doesn't stay off afterwards.
void TutorialProjectileWeaknessHelper::OnEnabled() { TankUIBattleExtension::SetIsShowWeaknessHint(false); }
void TutorialProjectileWeaknessHelper::ShowProjectileWeaknessHint() {
  TankUIBattleExtension::SetIsShowWeaknessHint(true);
}

void TutorialProjectileWeaknessHelper::RaiseWhileActive(const std::string& channelName) {
  // Reports that come before ProjectileWeaknessStart are dropped, not kept for later.
  if (_isStateActive) RaiseLessonChannel(channelName);
}

void TutorialProjectileWeaknessHelper::OnProjectileCollide() {
  // The state is tested first, so a collision before the lesson's start doesn't use up the one
  // report.
  if (_isStateActive && !std::exchange(_hasFirstCollide, true))
    RaiseLessonChannel("Trigger_Tutorial_ProjWeakness_Collide");
}

void TutorialProjectileWeaknessHelper::SpawnWall() {
  for (const std::string& id : _walldAmmo)
    for (const int direction : {0, 1}) {
      // A new instance for each shot, as each carries its own direction. Two ids make four shots.
      const auto shot = Make<ItemResourceInstanceData>(VariableGetter::GetProjectileDatabase()->Get(id));
      shot->SetInitialAirShotDirection(direction);
      VariableGetter::GetEventEnemyShoot()->Raise(shot);
    }
  // Collects the enemy shots in the air at this moment, including earlier ones that are still
  // flying. It therefore has to follow the raising above.
  for (const Ref<TankProjectileMidAirView>& shot : VariableGetter::GetOnAirProjectiles()->projectiles()) {
    if (!shot->isFromEnemy) continue;
    _wallProjectiles.Add(shot);
    shot->onDeadCallback += {this, [this, shot] { _wallProjectiles.Remove(shot); }};
  }
  StartRoutine(WatchWall());
}

// A shot stops counting when its onDeadCallback removes it or when its reference becomes empty.
// With no shots collected, the end is raised after one frame.
Routine TutorialProjectileWeaknessHelper::WatchWall() {
  do co_await NextFrame();
  while (_wallProjectiles.Any([](const Ref<TankProjectileMidAirView>& shot) { return static_cast<bool>(shot); }));
  RaiseLessonChannel("Trigger_Tutorial_ProjWeakness_End");
}

DESCRIBE(TutorialTrampolineHelper) {
  FIELDS(_triggerScrapSpawnerStart, _triggerForceDispenseBlueprint, _trampolineTestPositionIndicator);
  REQUIRED(_trampolineTestPositionIndicator);
  OPERATIONS(OnTutorialStart, OnTrampolineInPosisiton, OnBounceItem);
}

void TutorialTrampolineHelper::OnTutorialStart() {
  const Ref<ItemDispenserView> dispenser = ItemDispenserView::GetRandomActiveDispenser();
  // Without an active dispenser there is no cell to mark, and the indicator stays as it is.
  if (!dispenser) return;
  const Vector3 cell =
      ItemGridPositionManager::GetWorldPositionByGrid(dispenser->GetNextEmptyGridPositionAfterStatics());
  _trampolineTestPositionIndicator->SetPosition(cell + Vector3(0, 0.1f, 0));
  _trampolineTestPositionIndicator->SetActive(true);
}

void TutorialTrampolineHelper::OnTrampolineInPosisiton() {
  // Can ask for another shot each time the trampoline is put in place, until an item has bounced.
  if (!_isItemBounced) RaiseIfSet(_triggerForceDispenseBlueprint, 0);
}

void TutorialTrampolineHelper::OnBounceItem() {
  // Just the first bounce hides the marker and starts the scrap; later ones change nothing.
  if (std::exchange(_isItemBounced, true)) return;
  _trampolineTestPositionIndicator->SetActive(false);
  RaiseIfSet(_triggerScrapSpawnerStart);
}

DESCRIBE(TutorialFinalHelper) { OPERATIONS(GameEnd, LeadHome); }

void TutorialFinalHelper::GameEnd() {
  SaveGameExtension::GetCompletedTutorial()->Unlock(TutorialExtension::GetFirstTutorialCompleteName(), false);
}

void TutorialFinalHelper::LeadHome() {
  // Only sets the target and loads nothing itself, so it must be called before the scene change
  // reads the variable. Outside the first tutorial the target stays as it was.
  if (TutorialExtension::IsInFirstTutorial())
    TransitionExtension::GetSceneLoadTargetVariable()->SetValue("MainMenuScene");
}

DESCRIBE(TutorialNoEnemyDeactivator) {}

// Checked at each enabling, so an object switched on again goes off again while the enemy tank is
// missing its variable or the variable is empty.
void TutorialNoEnemyDeactivator::OnEnabled() {
  const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable();
  if (!enemy || enemy->IsEmpty()) SetActive(false);
}

}  // namespace gearlock

/*
 * Drives a boss who changes his spot when his time there is up or he has taken enough damage.
 * OnUpdate feeds the phase timer and the damage tally, and PhaseTransition clears them after the
 * leap. The trigger adds up the time heroes spend close to him, which GroundSlamCoroutine waits
 * for. A transition breaks off that wait, so he doesn't begin a slam in mid-leap. The reference
 * holder supplies the arena, spots and spawners, and must do so before it activates the arena.
 */
#include "game/enemy/bosses/EnemyKothBehaviour.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/battle/camera/LockedAreaCamera.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/spawn/EnemySpawner.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(EnemyKothBehaviour) {
  FIELDS(phaseDuration, damageTakenThreshold, _groundSlamTimer, groundSlamDamage, transitionSpeed, eventBossStart,
         bossDefeatedEvent, spots, spawners, arena);
}

namespace {

constexpr float LEAP_ANIMATION_TIME = 0.583f, BASE_CUSTOM_GRAVITY = 50, BASE_JUMP_VELOCITY = 80;
constexpr float kChaseReminder = 5;  // seconds

}  // namespace

void EnemyKothBehaviour::OnStart() {
  if (!IsFighting()) return;
  _proxyHP = _main->health->GetHealth();
  BindArena();
  // Entering idle restarts the count, so the reminder to chase comes a full 5 seconds later.
  _main->SetFsmMethod("OnEnterIdle", {this, [this] { fallbackTimer = 0; }});
}

void EnemyKothBehaviour::BindArena() {
  // Both OnStart and the reference holder call this, so an arena that is already bound is skipped.
  if (arena && std::exchange(_boundArena, arena) != arena)
    arena->SetOnActivate({this, [this] { RaiseIfSet(eventBossStart); }});
}

void EnemyKothBehaviour::EncounterStart() {
  // The cutscene ends in the callback, which is after he has landed and has been told to chase.
  if (!spots.IsEmpty() && Distance(_main->Position(), spots.First()->Position()) > 5 && !_inTransition)
    StartRoutine(PhaseTransition({this, [this] { _main->ExitCutscene(); }}));
}

void EnemyKothBehaviour::OnUpdate() {
  if (!IsFighting() || isDead) return;
  WatchHealth();
  // WatchHealth may just have felled him, and a new transition must not start after Fall has
  // stopped the routines.
  if (isDead) return;
  WatchTarget();
  if (!_inTransition && _hasTarget) {
    _phaseTimer += Time::Delta();
    // By default 10 seconds or 40 points of damage, whichever comes first.
    if (_phaseTimer >= phaseDuration || _damageTaken >= damageTakenThreshold) StartRoutine(PhaseTransition({}));
  }
  fallbackTimer += Time::Delta();
  if (fallbackTimer < kChaseReminder) return;
  fallbackTimer = 0;
  _main->Chase();
}

void EnemyKothBehaviour::WatchHealth() {
  // Healing doesn't lower the tally: from 100 to 70 adds 30, and back up to 80 adds 0.
  _damageTaken += std::max(0, _proxyHP - _main->health->GetHealth());
  _proxyHP = _main->health->GetHealth();
  if (_proxyHP < 1) Fall();
}

void EnemyKothBehaviour::WatchTarget() {
  const bool hasTarget = static_cast<bool>(_main->GetTarget());
  // Goes on only when a target is gained or lost, so the resets below don't hold the timer at 0.
  if (std::exchange(_hasTarget, hasTarget) == hasTarget) return;
  _phaseTimer = 0;
  _damageTaken = 0;
  // He may notice somebody before his room has handed over its spawners.
  if (!spawners.IsEmpty() && !std::exchange(_areSpawnersActivated, true)) ToggleSpawners(hasTarget);
}

void EnemyKothBehaviour::ToggleSpawners(bool toggle) {
  for (const Ref<EnemySpawner>& spawner : spawners) {
    if (!spawner) continue;
    if (toggle) {
      spawner->SetActive(true);
      spawner->Spawn(false);
    }
    spawner->isActivelySpawning = toggle;
  }
}

// Changing spots.

Routine EnemyKothBehaviour::PhaseTransition(Callback<void()> onComplete) {
  Activity change(*this);
  change.Set(this, &Self::_inTransition, true);
  // Counted up first: with three spots he visits 1, 2, 0 and so on. The loop below asks again each
  // frame until his states accept "Phase".
  ++_spotIdx;
  while (!_main->Transition("Phase")) co_await NextFrame();
  change.AtEnd({_main.Get(), [this] { _main->Transition("Land"); }});
  _main->SetAnimatorBool("isAttack", false);
  _main->SetAnimatorBool("isTossing", false);
  if (!spots.IsEmpty()) co_await LeapTo(spots[_spotIdx % spots.Count()]->Position());

  // Time that heroes spent near him at the old spot doesn't count towards a slam at the new one.
  _phaseTimer = _groundSlamTimerCnt = 0;
  _damageTaken = 0;
  // Ends before the chase, so that "Land" is sent first and "Chase" is not overtaken by it.
  change.End();
  _main->Chase();
  onComplete();
}

/// Without physics, so that he can't come to rest on a hero's head.
Routine EnemyKothBehaviour::LeapTo(Vector3 destination) {
  Activity leap(*this);
  _main->movement->TakeOff(leap);
  // The fall stops at or a little below the destination, and this puts him exactly on it.
  leap.AtEnd({_main.Get(), [=, this] {
                _main->SetPosition(destination);
                _main->SetAnimatorBool("isLeaping", false);
              }});
  leap.Set(_main->movement.Get(), &EnemyMovement::isAirborneDetectionEnabled, false);
  _main->SetAnimatorBool("isLeaping", true);
  co_await Seconds(LEAP_ANIMATION_TIME);

  // The rise comes to about 80 units at any speed: at 2 it lasts half a second at 160 a second.
  // transitionSpeed must be above 0.
  for (float time = 0; time < 1 / transitionSpeed; time += Time::Delta()) {
    _main->SetPosition(_main->Position() + Vector3::Up() * (transitionSpeed * BASE_JUMP_VELOCITY * Time::Delta()));
    co_await NextFrame();
  }
  // He comes down straight above the destination, since x and z are set at once while he is high
  // up.
  for (float height = _main->Position().y, speed = 0; height > destination.y; height -= speed * Time::Delta()) {
    _main->SetPosition({destination.x, height, destination.z});
    co_await NextFrame();
    speed += transitionSpeed * BASE_CUSTOM_GRAVITY * Time::Delta();
  }
  leap.End();
}

// The slam.

void EnemyKothBehaviour::OnTriggerInside(Collider& other) {
  if (!IsFighting() || isDead || !other.Find<CharacterView>()) return;
  if (!isSlamRunning) StartRoutine(GroundSlamCoroutine());
  // Added for each hero's collider at each physics step, so two heroes reach 3 seconds in about
  // 1.5.
  _groundSlamTimerCnt += Time::kPhysicsStep;
}

Routine EnemyKothBehaviour::GroundSlamCoroutine() {
  Activity slam(*this);
  slam.Set(this, &Self::isSlamRunning, true);
  while (!_inTransition && (_groundSlamTimerCnt < _groundSlamTimer || !_main->Transition("Slam"))) co_await NextFrame();
  // The wait also ends when a transition begins, and then there is no blow.
  if (!_inTransition) {
    Activity blow(*this);
    blow.AtEnd({_main.Get(), [this] { _main->Transition("Stop"); }});
    co_await Seconds(0.5f);
    Slam(groundSlamDamage, 4, 3);
    co_await Seconds(0.1f);
    blow.End();
    // isSlamRunning stays set during this rest, so a new slam can't start at once.
    co_await Seconds(0.4f);
  }
  _groundSlamTimerCnt = 0;
}

/// He leaves the floor before the arena opens, so the battle's root keeps the time.
void EnemyKothBehaviour::Fall() {
  // Set first, as OnUpdate and the trigger both stop at this flag.
  isDead = true;
  StopAllRoutines();
  ToggleSpawners(false);
  for (const Ref<EnemySpawner>& spawner : spawners)
    if (spawner) spawner->MassKill();
  GameplayManager::Instance()->CallLater(2, {this, [this] {
                                               if (arena) arena->DeactivateArena(false);
                                               RaiseIfSet(bossDefeatedEvent);
                                             }});
}

// His room.

DESCRIBE(EnemyKothReferenceHolder) {
  FIELDS(arena, spots, spawners);
  REQUIRED(arena);
}

void EnemyKothReferenceHolder::InstallReference() {
  const Ref<SceneObject> stage = GameStageManager::ActiveStageObject();
  const Ref<EnemyKothBehaviour> koth = stage ? stage->FindBelow<EnemyKothBehaviour>(true) : nullptr;
  const Ref<EnemyBehaviour> enemy = koth ? koth->FindAbove<EnemyBehaviour>(true) : nullptr;
  if (!enemy) return;
  enemy->ToggleCustomBehaviours(true);
  koth->spawners = spawners;
  koth->spots = spots;
  koth->arena = arena;
  // Comes before ActivateArena, so that the start event has its handler when the arena goes
  // active.
  koth->BindArena();
  arena->ActivateArena();
  if (koth->IsActiveAndEnabled()) koth->EncounterStart();
}

}  // namespace gearlock

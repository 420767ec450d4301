#pragma once
#include "game/enemy/bosses/BossScript.h"
#include "game/stage/IReferenceHolder.h"

namespace gearlock {

class EnemySpawner;
class GameEvent;
class LockedAreaCamera;

/// Koth leaps from spot to spot, slams the ground when heroes stay close, and has spawners send help.
/// His states answer the signals "Phase", "Land", "Slam" and "Stop".
class EnemyKothBehaviour : public BossScript {
  ENGINE_CLASS(EnemyKothBehaviour, BossScript)

 public:
  void BindArena();
  /// An opening leap, if he stands away from the first spot.
  void EncounterStart();

  List<Ref<SceneObject>> spots;  // visited in turn, from the second on
  List<Ref<EnemySpawner>> spawners;
  Ref<LockedAreaCamera> arena;

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerInside(Collider& other) override;
  void WatchHealth();
  void WatchTarget();
  void ToggleSpawners(bool toggle);
  Routine PhaseTransition(Callback<void()> onComplete);
  Routine LeapTo(Vector3 destination);
  Routine GroundSlamCoroutine();
  void Fall();

  float phaseDuration = 10;       // seconds on one spot
  int damageTakenThreshold = 40;  // drives him off it sooner
  float _groundSlamTimer = 3;     // seconds that heroes spend in his trigger, added up
  int groundSlamDamage = 0;
  float transitionSpeed = 1;
  Ref<GameEvent> eventBossStart, bossDefeatedEvent;

  Ref<LockedAreaCamera> _boundArena;
  int _damageTaken = 0, _proxyHP = 0, _spotIdx = 0;
  bool _inTransition = false, _hasTarget = false, isDead = false, isSlamRunning = false, _areSpawnersActivated = false;
  float _phaseTimer = 0, _groundSlamTimerCnt = 0, fallbackTimer = 0;
};

/// In Koth's room: hands him its arena, spots and spawners, and begins the fight.
class EnemyKothReferenceHolder : public Component, public IReferenceHolder {
  ENGINE_CLASS(EnemyKothReferenceHolder, Component)

 public:
  void InstallReference() override;

 private:
  Ref<LockedAreaCamera> arena;
  List<Ref<SceneObject>> spots;
  List<Ref<EnemySpawner>> spawners;
};

}  // namespace gearlock

#pragma once
#include "game/core/AssetPath.h"
#include "game/core/Core.h"

namespace gearlock {

// What the templates of battle tutorials use to set a task, and to tell by a channel that it has been done.

class CharacterView;
class GameEvent;
class GameEventInt;
class TankProjectileMidAirView;

/// Running, turning belts, and what tutorials hold back: the scrap and the enemy.
class TutorialBasicHelper : public Component {
  ENGINE_CLASS(TutorialBasicHelper, Component)

 public:
  /// One player alone has to run the whole distance.
  void StartDetectMove();
  void Connection_End() { _runners.Clear(); }
  void StartDetectRotate();
  void OnBeltRotated();
  void StartScrap();
  void StartEnemy();
  /// After a hit: keeps the learners' tank, or what they shoot at, at half its health or more.
  void PatchUpTank() { PatchUp(false); }
  void PatchUpEnemy() { PatchUp(true); }

 private:
  struct Runner {
    Ref<CharacterView> hero;
    Vector3 lastPosition;
    float distance = 0;
  };

  void OnUpdate() override;
  static void PatchUp(bool isEnemy);

  float _runningDistance = 5;
  int _rotateCount = 2;

  List<Runner> _runners;
  bool _onDetectRotate = false, _hasStartedEnemy = false;
  int _beltRotated = 0;
};

/// Takes a belt out of the line, and tells when the line is whole again. At other times a line that closes locks
/// nobody's hands.
class ConveyorTutorialController : public Component {
  ENGINE_CLASS(ConveyorTutorialController, Component)

 public:
  /// Throws the belt nearest to the gap's place to the landing place, unless the players have made a gap themselves.
  void OpenGap();

 private:
  void OnUpdate() override;
  Routine WatchLine();

  Vector3 _gapPosition, _landingPosition;
  Ref<SceneObject> _arrows;  // to both; only where they are right
  // Raised again and again while it is so, which ends a task whenever it is set.
  Ref<GameEvent> _beltTakenEvent, _lineWholeEvent;

  bool _isWatching = false;
};

/// The lesson about shots that meet in the air.
class TutorialProjectileWeaknessHelper : public Component {
  ENGINE_CLASS(TutorialProjectileWeaknessHelper, Component)

 public:
  void ProjectileWeaknessStart() { _isStateActive = true; }
  void ShowProjectileWeaknessHint();
  /// The enemy fires each kind on both lanes. The lesson's end is raised when all of its shots are gone.
  void SpawnWall();
  void OnProjectileCollide();
  void OnWeakerHitProjectile() { RaiseWhileActive("Trigger_Tutorial_Hit_Weaker"); }
  void OnNormalHitProjectile() { RaiseWhileActive("Trigger_Tutorial_Hit_Normal"); }
  void OnStrongerHitProjectile() { RaiseWhileActive("Trigger_Tutorial_Hit_Stronger"); }
  void RequestSpawnNewScraps() { RaiseWhileActive("Trigger_Tutorial_ProjWeakness_SpawnScrapRequest"); }

 private:
  void OnEnabled() override;
  void OnDisabled() override { ShowProjectileWeaknessHint(); }
  void RaiseWhileActive(const std::string& channelName);
  Routine WatchWall();

  List<std::string> _walldAmmo;  // ids of projectiles

  bool _isStateActive = false, _hasFirstCollide = false;
  List<Ref<TankProjectileMidAirView>> _wallProjectiles;
};

/// Marks the cell on which a trampoline catches the dispenser's shots, and sends a shot when it stands there.
class TutorialTrampolineHelper : public Component {
  ENGINE_CLASS(TutorialTrampolineHelper, Component)

 public:
  void OnTutorialStart();
  void OnTrampolineInPosisiton();
  void OnBounceItem();

 private:
  Ref<GameEvent> _triggerScrapSpawnerStart;
  Ref<GameEventInt> _triggerForceDispenseBlueprint;
  Ref<SceneObject> _trampolineTestPositionIndicator;

  bool _isItemBounced = false;
};

class TutorialFinalHelper : public Component {
  ENGINE_CLASS(TutorialFinalHelper, Component)

 public:
  /// Notes the whole opening as done, from the next reading of the saved game on.
  void GameEnd();
  /// Makes the scene change after a lesson lead to the menu: there is no map to go back to.
  void LeadHome();
};

/// Hides its object in a battle without an enemy.
class TutorialNoEnemyDeactivator : public Component {
  ENGINE_CLASS(TutorialNoEnemyDeactivator, Component)

  void OnEnabled() override;
};

}  // namespace gearlock

#pragma once
#include "engine/object/LayerMask.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Tween.h"
#include "game/enemy/bosses/EnemyBossBehaviour.h"

namespace engine {
class AnimationClip;
class BoxCollider;
class Image;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class GrabableComponent;
class LockedAreaCamera;

struct TrisPhaseParams {
  int grPoundCount = 0, rockThrowSlamCount = 0;  // in one cycle
  int rocksToThrow = 0;                          // at least, in one throw
  ENGINE_STRUCT(TrisPhaseParams, grPoundCount, rockThrowSlamCount, rocksToThrow)
};

/// Tris throws rocks, pounds the ground and rests, in turn. With each new phase she spins after a hero until a pillow
/// stops her. Her states answer the signals "RockThrow", "GroundPound", "Fatigue", "Spin" and "Stagger".
class EnemyTrisBehaviour : public EnemyBossBehaviour {
  ENGINE_CLASS(EnemyTrisBehaviour, EnemyBossBehaviour)

 public:
  /// For the health thresholds. She spins even when there is no such phase.
  void ChangePhaseParams(int paramIdx);
  Ref<GrabableComponent> GenerateRock();

 private:
  // The places in `replacementAnimations` and `fillerImg`.
  enum Clip { kIdle, kPoundJump, kPoundWindUp, kThrow, kStagger, kRest, kSpin, kSpinWindUp, kClipCount };
  enum Gauge { kNoGauge, kThrowGauge, kFatigueGauge, kRecoveryGauge, kSpinGauge, kGaugeCount };

  void CheckContent(ContentFaults& faults) const override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override;

  Routine RockThrow();
  List<Vector3> RockTargets() const;
  void ThrowRockAt(const Vector3& target);
  Routine GroundPound();
  Routine Fatigue();
  Routine PrepareSpin();
  Routine Spin();
  Routine Recovery();
  Routine Rest(Gauge gauge, float seconds);
  void CleanUp();

  void ShowPose(const BossPose& before) override;
  void ShowClip(const std::string& slot, int clip);
  void SetClip(int BossPose::*slot, Clip clip);
  void Act(Activity& act, Clip clip);
  Routine ActOut(Clip clip);
  void Fill(Gauge gauge, float seconds);
  Vector3 RandomPointIn(const BoxCollider& area) const;

  // Times are seconds.
  List<TrisPhaseParams> phaseParams;
  float fatigueDuration = 0, recoveryDuration = 0, spinPrepDuration = 0;
  List<Ref<Image>> fillerImg;
  Ref<SpriteRenderer> spinningSwirl;
  List<Ref<AnimationClip>> replacementAnimations;

  int pulseDamage = 0;
  float pulseKnockback = 0, pulseMaxSize = 0, pulseExpandDuration = 0;
  LayerMask layerMask;
  float postPoundDelay = 0, groundPoundAnticipation = 0, groundPoundOvershoot = 0;
  Ref<SceneObject> grPoundPulsePref;

  int rockSlamDamage = 0;
  Ref<GrabableComponent> rockPref;
  Ref<SceneObject> rockMarkerPref;
  float postThrowDelay = 0, rockThrowAnticipation = 0, rockThrowOvershoot = 0;

  // From her room.
  Ref<LockedAreaCamera> arena;
  Ref<SceneObject> creationsParent;  // of rocks, markers and rings; it goes when she dies
  Ref<BoxCollider> grPoundArea, rockThrowArea;

  TrisPhaseParams currentPhaseParams;
  bool isRunning = false;     // a throw or a pound
  bool isActivated = false;   // by the developer's key
  bool spinningFlag = false;  // a spin is due or under way
  Tween _jump, _filling;
};

}  // namespace gearlock

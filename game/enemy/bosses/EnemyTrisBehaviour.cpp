/*
 * Runs a boss through rock throws, ground pounds, rests and a spin. Each entry hook of her state
 * machine starts one routine, which sends the signal for the next state when it is done.
 * ChangePhaseParams raises spinningFlag; the attacks look at it between rounds and then turn to
 * the spin, which lasts until a PillowMonster touches her. What she shows goes through the pose:
 * SetClip and Fill change it, and ShowPose swaps clips and fills gauges, so that a mirror can show
 * the same from the pose alone.
 */
#include "game/enemy/bosses/EnemyTrisBehaviour.h"

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/battle/camera/LockedAreaCamera.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/util/GlobalFunction.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/attacks/PulseSpawner.h"
#include "game/enemy/movement/EnemyMovement.h"
#include "game/gameplay/damage/ItemDamageable.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/stage/objects/PillowMonster.h"

namespace gearlock {

DESCRIBE(EnemyTrisBehaviour) {
  REQUIRES(SphereCollider);
  FIELDS(phaseParams, fatigueDuration, recoveryDuration, spinPrepDuration, fillerImg, spinningSwirl,
         replacementAnimations);
  FIELDS(pulseDamage, pulseKnockback, pulseMaxSize, pulseExpandDuration, layerMask, postPoundDelay,
         groundPoundAnticipation, groundPoundOvershoot, grPoundPulsePref);
  FIELDS(rockSlamDamage, rockPref, rockMarkerPref, postThrowDelay, rockThrowAnticipation, rockThrowOvershoot);
  FIELDS(arena, creationsParent, grPoundArea, rockThrowArea);
  REQUIRED(spinningSwirl, grPoundPulsePref, rockPref, rockMarkerPref);
  OPERATIONS(ChangePhaseParams);
}

namespace {

constexpr float PULSE_ATTACK_HEIGHT = 2;

/// For something that lies flat.
Tween TurnForEver(const Ref<SceneObject>& object, float secondsATurn) {
  // The tween runs on a plain number and writes the whole rotation, so the pitch stays at 90 while
  // the yaw goes round.
  return Tween::To(
             object, [] { return 0.0f; },
             [object](float yaw) {
               object->SetEulerAngles({90, yaw, 0});
             },
             360, secondsATurn)
      .SetEase(Ease::Linear)
      .SetLoops(Tween::Endless);
}

}  // namespace

void EnemyTrisBehaviour::CheckContent(ContentFaults& faults) const {
  // The code below indexes these lists without testing, so their sizes must hold.
  if (phaseParams.IsEmpty()) faults.Add("she needs a phase");
  if (replacementAnimations.Count() != kClipCount) faults.Add("she needs 8 replacementAnimations");
  if (fillerImg.Count() != kGaugeCount) faults.Add("she needs 5 fillerImg, of which the first is not used");
}

/// A cutscene switches her off, and with her what she was at: she begins that anew.
void EnemyTrisBehaviour::OnEnabled() {
  // The first time, OnStart has not yet set the hooks. Later, entering the same state again starts
  // its routine anew.
  if (HasStarted() && IsFighting()) _main->ChangeStateTo(_main->currentState, true);
}

void EnemyTrisBehaviour::OnStart() {
  // Comes before the mirror is turned away, because it needs the idle clips too.
  for (const char* slot : {"c_idle_f", "c_idle_fs", "c_idle_b"})
    _main->OverrideAnimatorClip(slot, replacementAnimations[kIdle]);
  if (!IsFighting()) return;
  currentPhaseParams = phaseParams.First();
  for (const auto& [hook, routine] : {std::pair{"OnEnterRockThrowing", &Self::RockThrow},
                                      {"OnEnterGroundPounding", &Self::GroundPound},
                                      {"OnEnterIdle", &Self::Fatigue},
                                      {"OnEnterSpinPreparing", &Self::PrepareSpin},
                                      {"OnEnterChasing", &Self::Spin},
                                      {"OnEnterRecovering", &Self::Recovery}})
    _main->SetFsmMethod(hook, {this, [this, routine] { StartRoutine((this->*routine)()); }});
  _main->SetFsmMethod("OnEnterDead", {this, &Self::CleanUp});
  if (arena) arena->SetOnActivate({this, [this] { _main->Transition("RockThrow"); }});
}

void EnemyTrisBehaviour::OnUpdate() {
  EnemyBossBehaviour::OnUpdate();
  if (Application::Current().isDebugBuild && Input::Current().GetKeyDown(KeyCode::X)) isActivated = true;
  // The flag is taken only when she is free, so a request made during an attack waits for its end.
  if (IsFighting() && !isRunning && std::exchange(isActivated, false)) _main->Transition("RockThrow");
}

void EnemyTrisBehaviour::ChangePhaseParams(int paramIdx) {
  // An index outside the list keeps the present parameters, but the spin still follows.
  if (paramIdx >= 0 && paramIdx < phaseParams.Count()) currentPhaseParams = phaseParams[paramIdx];
  spinningFlag = true;
}

// Rocks.

Routine EnemyTrisBehaviour::RockThrow() {
  Activity attack(*this);
  attack.Set(this, &Self::isRunning, true);
  // The flag is read between rounds, so a throw that has begun is carried through.
  for (int count = 0; count < currentPhaseParams.rockThrowSlamCount && !spinningFlag; ++count) {
    Activity act(*this);
    Act(act, kThrow);
    _main->attacks->ShowWarning();
    co_await Seconds(rockThrowAnticipation);
    Slam(rockSlamDamage, 6, 4);
    for (const Vector3& target : RockTargets()) ThrowRockAt(target);
    Fill(kThrowGauge, postThrowDelay);
    co_await Seconds(rockThrowOvershoot);
    act.End();
    co_await Seconds(postThrowDelay);
  }
  attack.End();
  _main->Transition(spinningFlag ? "Spin" : "GroundPound");
}

List<Vector3> EnemyTrisBehaviour::RockTargets() const {
  const int rocks = currentPhaseParams.rocksToThrow;
  // With 3 rocks the draw runs from 1 to 3, so she aims at all heroes about half the time; with 1
  // rock, at a single hero. The count is a minimum: four heroes aimed at with 3 rocks get four.
  const bool aimsAtAll = Random::Current().Range(1.0f, static_cast<float>(rocks)) >= 2;
  List<Vector3> targets;
  for (const Ref<CharacterView>& hero :
       aimsAtAll ? Crew() : List<Ref<CharacterView>>{EnemyBehaviour::GetRandomPlayerCharacter()})
    if (hero) targets.Add({hero->Position().x, Position().y, hero->Position().z});
  while (targets.Count() < rocks) targets.Add(RandomPointIn(*rockThrowArea));
  return targets;
}

Ref<GrabableComponent> EnemyTrisBehaviour::GenerateRock() {
  return Copy(rockPref, {.parent = creationsParent, .position = _main->Position(), .rotation = Quaternion()});
}

void EnemyTrisBehaviour::ThrowRockAt(const Vector3& target) {
  const Ref<GrabableComponent> rock = GenerateRock();
  AirborneComponent::ApplyTargetedToss(rock->GetTransform(), target, false);  // so that it ends on its marker
  const Ref<SceneObject> marker = Copy(rockMarkerPref, {.parent = creationsParent, .position = target});
  TurnForEver(marker, 1);

  const Ref<ItemDamageable> stone = rock->Find<ItemDamageable>();
  if (!stone) return;
  rock->Find<AirborneComponent>()->SetOnComplete([stone] {
    // A rock that lands whole breaks itself. One that was broken in the air is left alone.
    if (stone && !stone->IsDead()) stone->TryGetDamaged(std::numeric_limits<int>::max());
  });
  // The marker goes at the first damage to the rock, whether from landing or from a hit before
  // that.
  stone->onDamage += [marker] {
    if (marker) Destroy(marker);
  };
}

// Pounds.

Routine EnemyTrisBehaviour::GroundPound() {
  Activity attack(*this);
  attack.Set(this, &Self::isRunning, true);
  for (int count = 0; count < currentPhaseParams.grPoundCount && !spinningFlag; ++count) {
    _main->attacks->ShowWarning();
    co_await ActOut(kPoundWindUp);
    // ActOut has just lowered "csAction". One frame lets the animator see that before the jump
    // raises it again.
    co_await NextFrame();

    Activity jump(*this);
    _main->movement->TakeOff(jump);
    // The tween lasts as long as the clip, which may be longer than the waits below, so the end of
    // the jump completes it. The lambda reads _jump only then, after it has been assigned.
    jump.AtEnd({this, [this] { _jump.Complete(); }});
    _jump = Tween::Position(_main, RandomPointIn(*grPoundArea), replacementAnimations[kPoundJump]->Length())
                .SetEase(Ease::OutExpo);
    Activity act(*this);
    Act(act, kPoundJump);
    co_await Seconds(groundPoundAnticipation);
    // The ring hangs below creationsParent and not below her, so it stays where it was released
    // when she moves on.
    Pulse{grPoundPulsePref, pulseDamage, pulseKnockback, layerMask, pulseMaxSize, pulseExpandDuration, Ease::Linear}
        .Release(creationsParent, _main->Position() + Vector3::Up() * PULSE_ATTACK_HEIGHT);
    co_await Seconds(groundPoundOvershoot);

    act.End();
    co_await Seconds(postPoundDelay);
  }
  attack.End();
  _main->Transition(spinningFlag ? "Spin" : "Fatigue");
}

// Rests.

Routine EnemyTrisBehaviour::Fatigue() {
  co_await Rest(kFatigueGauge, fatigueDuration);
  _main->Transition(spinningFlag ? "Spin" : "RockThrow");
}

Routine EnemyTrisBehaviour::Recovery() {
  co_await Rest(kRecoveryGauge, recoveryDuration);
  _main->Transition("RockThrow");
}

Routine EnemyTrisBehaviour::Rest(Gauge gauge, float seconds) {
  Fill(gauge, seconds);
  // Set before the pose is struck, so that the loop starts with the resting clip.
  SetClip(&BossPose::loop, kRest);
  _main->Pose("csActionLoop");
  co_await Seconds(seconds);
}

// The spin.

Routine EnemyTrisBehaviour::PrepareSpin() {
  Fill(kSpinGauge, spinPrepDuration);
  _main->attacks->ShowWarning();
  // The wait is the clip's length; spinPrepDuration times only the gauge.
  co_await ActOut(kSpinWindUp);
  _main->Transition("Spin");
}

Routine EnemyTrisBehaviour::Spin() {
  SetClip(&BossPose::loop, kSpin);
  _main->Pose("csActionLoop");
  Activity spin(*this);
  spin.Switch(Find<Collider>(), &Collider::SetEnabled, true);
  spin.Switch(spinningSwirl, &SpriteRenderer::SetActive, true);
  const Tween swirl = TurnForEver(&spinningSwirl->GetObject(), 0.5f);
  // The turning has no end of its own, so it must be killed with the spin.
  spin.AtEnd({this, [swirl] { swirl.Kill(); }});
  // OnTriggerEntered clears the flag; no timer ends the spin.
  co_await While([this] { return spinningFlag; });
  spin.End();
  _main->Transition("Stagger");
  SetClip(&BossPose::loop, kRest);
  co_await ActOut(kStagger);
}

void EnemyTrisBehaviour::OnTriggerEntered(Collider& other) {
  if (!other.Find<PillowMonster>()) return;
  spinningFlag = false;
  // The knockback takes the monster's object, so it must come before Destroy.
  GlobalFunction::ApplyKnockback(_main, &other.GetObject(), 15);
  Destroy(&other.GetObject());
}

void EnemyTrisBehaviour::CleanUp() {
  for (const Ref<CharacterView>& hero : Crew())
    if (hero->IsOwnedHere()) hero->isInputEnabled = true;
  // Rocks, markers and rings are made below this parent, so they go with it.
  if (creationsParent) Destroy(creationsParent);
  StopAllRoutines();
}

// Showing.

void EnemyTrisBehaviour::ShowPose(const BossPose& before) {
  EnemyBossBehaviour::ShowPose(before);
  if (_pose.action != before.action) ShowClip("c_cs_action", _pose.action);
  if (_pose.loop != before.loop) ShowClip("c_cs_action_loop", _pose.loop);
  // The return skips the gauges only, so anything else to show belongs above it.
  if (_pose.gauge == before.gauge) return;
  _filling.Kill();
  for (int gauge = kThrowGauge; gauge < kGaugeCount; ++gauge) {
    // All gauges are emptied and at most one fills; kNoGauge leaves them all empty.
    fillerImg[gauge]->SetFillAmount(0);
    if (gauge == _pose.gauge) _filling = Tween::Fill(fillerImg[gauge], 1, _pose.gaugeSeconds);
  }
}

/// A mirror may not hear of the one frame between two acts, so a slot that is playing begins again.
void EnemyTrisBehaviour::ShowClip(const std::string& slot, int clip) {
  // The number may come from a host's pose, so it is tested before it is used as an index.
  if (clip < 0 || clip >= kClipCount) return;
  _main->OverrideAnimatorClip(slot, replacementAnimations[clip]);
  if (const auto animator = _main->FindBelow<Animator>(); animator && animator->StateName() == slot)
    animator->Play(slot);
}

void EnemyTrisBehaviour::SetClip(int BossPose::*slot, Clip clip) {
  BossPose pose = _pose;
  pose.*slot = clip;
  // Goes through SetPose, because writing to _pose directly would not call ShowPose.
  SetPose(pose);
}

void EnemyTrisBehaviour::Act(Activity& act, Clip clip) {
  SetClip(&BossPose::action, clip);
  // Raised after the clip is in its slot, or the act could start with the one before.
  _main->SetAnimatorBool("csAction", true);
  act.AtEnd({_main.Get(), [this] { _main->SetAnimatorBool("csAction", false); }});
}

Routine EnemyTrisBehaviour::ActOut(Clip clip) {
  Activity act(*this);
  Act(act, clip);
  // The activity ends with this routine, which lowers "csAction" again.
  co_await Seconds(replacementAnimations[clip]->Length());
}

void EnemyTrisBehaviour::Fill(Gauge gauge, float seconds) {
  BossPose pose = _pose;
  pose.gauge = gauge;
  pose.gaugeSeconds = seconds;
  SetPose(pose);
  // SetPose has just started the tween in ShowPose, so the handler is attached to the new one.
  // Going back to kNoGauge lets the same gauge fill twice in a row, since ShowPose reacts only to
  // a change of gauge.
  if (gauge != kNoGauge) _filling.OnEnd({this, [this] { Fill(kNoGauge, 0); }});
}

Vector3 EnemyTrisBehaviour::RandomPointIn(const BoxCollider& area) const {
  const Bounds bounds = area.GetBounds();
  const float x = Random::Current().Range(-1.0f, 1.0f), z = Random::Current().Range(-1.0f, 1.0f);
  // A centre of 10, an extent of 4 and a draw of 0.5 give 12. The height is her own, so the point
  // lies level with her.
  return {bounds.center.x + x * bounds.extents.x, Position().y, bounds.center.z + z * bounds.extents.z};
}

}  // namespace gearlock

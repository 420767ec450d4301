/*
 * Runs an enemy from its waking until its object is switched off for reuse. In each update the
 * current state acts and may move on, and signals sent through Transition can move it too.
 * ChangeStateTo leaves the old state, enters the new one and calls the hooks, on which
 * OnStateEntered starts the built-in work. What is registered with _inState ends with the state,
 * while _exclusiveRoutine holds the one thing the enemy is busy with. Death ends by deactivating
 * the object, and OnDisabled then restores the template's values. On a mirror the update,
 * Transition and Die do nothing.
 */
#include "game/enemy/EnemyBehaviour.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioTriggers.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/NetworkObject.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/CopyName.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/hud/UIEnemyHealthController.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BasicProjectile.h"
#include "game/character/combat/SuperArmor.h"
#include "game/character/combat/Weapon.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/ICustomEnemyBehaviour.h"
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/EnemyNetworkMgr.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(EnemyBehaviour) {
  // OnWake uses the agent without a check, so the object must have one.
  REQUIRES(NavMeshAgent);
  FIELDS(defaultState, maxHealth, isBoss_, bossChangeInfo, walkSpeed, wanderingExtent, detectionRange, attackRange,
         _offsetChasePosition, minVelocityReduction, attackVariationData, randomizedAttackPatern,
         isTargetingConveyorBelt, isColliderDamaging, isDebuging);
  FIELDS(minStaggerDuration, staggerRecoveryDuration, spawnAnimationDuration, deathAnimationDuration,
         interAttackDuration, interAttackVariance, chaseFatigueTimer, fatigueAggroDecay, floatValues);
  FIELDS(_charAnimator, animatorOverrideController, _charVisual, _isVisualFlippable, rotatedTransform, spriteRecolor,
         _voice);
  OPERATIONS(Transition, CallFsmMethod, ExitCurrentState, SetAsBoss, SetOnCutscene, ExitCutscene, Chase, Die);
}

namespace {

/// A rig has only the parameters that it has poses for.
bool Plays(const Ref<Animator>& animator, const std::string& parameter) {
  return animator && animator->HasParameter(parameter);
}

// Does nothing while no set is assigned. A dying enemy is taken out as soon as Dying starts, and
// OnDisabled asks for it again, which also covers an enemy that is switched off without dying.
void NoteAboard(EnemyBehaviour& enemy, bool isAboard) {
  const Ref<EnemySet> aboard = GlobalConstant::instance()->activeEnemySet;
  if (aboard && isAboard) aboard->Add(&enemy);
  if (aboard && !isAboard) aboard->Remove(&enemy);
}

}  // namespace

// Defined here, where the types that the header only declares are complete.
EnemyBehaviour::EnemyBehaviour() = default;
EnemyBehaviour::~EnemyBehaviour() = default;

// A life.

void EnemyBehaviour::OnWake() {
  // Comes first because the callbacks that follow ask it whether to simulate at all.
  _isMirror = static_cast<bool>(Find<NetworkObject>());
  agent = Find<NavMeshAgent>();
  // The agent only finds the way; UpdateFacing decides where the enemy looks.
  agent->SetUpdateRotation(false);
  _weapon = FindBelow<Weapon>(true);
  if (_weapon) _weapon->SetOwner(&GetObject());
  if (!spriteRecolor) spriteRecolor = FindBelow<SpriteRecolor>(true);
  if (!_charAnimator) _charAnimator = FindBelow<Animator>(true);
  if (bossChangeInfo.displayedTransform.IsEmpty() && spriteRecolor)
    if (const Ref<SceneObject> crown = spriteRecolor->GetObject().FindChild("Picture/Rig/Trunk/Body/Crown"))
      bossChangeInfo.displayedTransform.Add(crown);
  if (_charAnimator && animatorOverrideController) _charAnimator->SetController(animatorOverrideController);
  // Taken before anything can scale the two values, because OnDisabled puts them back from here
  // for the next life.
  _ownMaxHealth = maxHealth;
  _ownWalkSpeed = walkSpeed;
  health->InitializeHealth();
}

void EnemyBehaviour::OnEnabled() {
  if (_isMirror) return;
  movement->SetSpeed(walkSpeed);
  // Forced, because OnDisabled has already left a reused enemy in its default state. Without the
  // force, ChangeStateTo would see no change and return before Enter and the hooks.
  ChangeStateTo(defaultState, true);
  SetColliderEnabled(true);
  GetReady();
  NoteAboard(*this, true);
  EnemyBehaviourManager::NoteEnemySetPerKind(GetEnemyName(), true, this);
}

void EnemyBehaviour::OnStart() {
  // Whoever spawned the enemy may have called InitializeEnemy already; isAlive keeps it from being
  // subscribed and given a health display twice.
  if (!_isMirror && !isAlive) InitializeEnemy();
  if (isBoss_) SetAsBoss(true);
}

void EnemyBehaviour::InitializeEnemy() {
  health->InitializeHealth();
  // An enemy with an IBossBehaviour below it gets no health display from here.
  if (!FindBelow<IBossBehaviour>(true)) UIEnemyHealthView_ = UIEnemyHealthController::AddHealthUI(this);
  EnemyBehaviourManager::SubscribeEnemy(this);
  if (_weapon) _weapon->isWielderMoving = true;
  GetReady();
  isAlive = true;
  if (EnemyNetworkMgr::Instance) EnemyNetworkMgr::Instance->SpawnEnemy(GetEnemyName(), &GetObject());
}

void EnemyBehaviour::CheckContent(ContentFaults& faults) const {
  if (!EnemyNetworkMgr::HasMirror(GetEnemyName()))
    faults.Add("guests would see another kind: name it like its template in \"Enemy\"");
}

// Called at each enabling and again by InitializeEnemy. An enemy that finds no valid target after
// its first aggro starts to wander; one on a cutscene is left in its state.
void EnemyBehaviour::GetReady() {
  if (!isOnCutscene) {
    senses->SetupInitialAgro();
    if (!currentTarget.IsTargetValid()) Transition("Wander");
  }
  if (EnemyCollider()) movement->colliderWidth = EnemyCollider()->GetBounds().extents.x;
  movement->SetAirborneEnabled(true);
}

Routine EnemyBehaviour::SpawnAnimation() {
  SetAnimatorBool("isSpawning", true);
  co_await Seconds(spawnAnimationDuration);
  // Raised only after the wait, so listeners hear of the enemy when its spawn animation is over.
  RaiseIfSet(GlobalConstant::instance()->eventEnemySpawned, GetGameObject());
  SetAnimatorBool("isSpawning", false);
}

void EnemyBehaviour::SetEnemyItem(Shared<ItemResourceInstanceData> item) {
  _enemyItemProjectile = item;
  item->TransormIntoEnemy();
}

void EnemyBehaviour::OnUpdate() {
  if (_isMirror) return;
  // Heroes can neither run nor hit back then.
  const bool rests = !isOnCutscene && CutsceneExtension::IsCutscenePlaying();
  // Set in every update and not just when a cutscene begins, so the agent is released by itself
  // once the cutscene is over. An enemy that takes part in the cutscene is never held here.
  agent->SetIsStopped(rests);
  if (rests) return movement->UpdateFacing();
  if (currentState) {
    currentState->ManageAction(*this);
    // In "Idle" a cutscene enemy makes no decisions of its own and stays until a signal moves it.
    // In other states it still decides, so that an action it was sent into can end.
    const bool awaitsDirections = isOnCutscene && currentState->Name() == "Idle";
    if (!awaitsDirections) currentState->ManageTransitions(*this);
    // Counted after the transitions. A state entered in this update was reset to 0 and so begins
    // its first own update with one frame on the clock, say 0.02 seconds at 50 frames per second.
    timeElapsedOnState += Time::Delta();
  } else {
    Logger::Log("ENEMY STATE NULL");
  }
  movement->UpdateFacing();
}

void EnemyBehaviour::OnLateUpdate() { movement->ApplyVelocity(); }

void EnemyBehaviour::Die() {
  // Occupy and not StartStateCoroutine, which would stop the dying as soon as the state is left.
  if (!_isMirror) Occupy(Dying());
}

// The enemy stops fighting and leaves the set before the wait, so during the death animation it no
// longer counts as aboard. The rest of the world hears of the end only in LeaveFloor.
Routine EnemyBehaviour::Dying() {
  CleanScript();
  NoteAboard(*this, false);
  RaiseIfSet(VariableGetter::GetMonsterDieEvent(), Ref(this));
  co_await Seconds(deathAnimationDuration);
  LeaveFloor();
}

void EnemyBehaviour::CleanScript() {
  if (_weapon) _weapon->Stop();
  movement->BackOnFeet();
  agent->ResetPath();
  SetColliderEnabled(false);
  BasicProjectile::StopHomingOn(&GetObject());
}

// Place and item are read at the start, because the listeners called below may change the enemy
// before the scrap is made.
void EnemyBehaviour::LeaveFloor() {
  const Ref<SceneObject> body = &GetObject();
  const Vector3 place = Position();
  const Shared<ItemResourceInstanceData> item = _enemyItemProjectile;  // the pool wipes what it takes back
  RaiseIfSet(GlobalConstant::instance()->eventEnemyDead, body);
  if (const Ref<ParticleSystem> poof = GlobalConstant::instance()->enemyDeadPoofVFX)
    Copy(poof, {.parent = body->Parent(), .position = place});
  // Cleared before the callbacks, so that those who ask in them find the enemy dead.
  isAlive = false;
  onKilled();
  OnDie(this);
  if (const auto scrap =
          item ? ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place) : nullptr) {
    scrap->Init(item);
    scrap->SpawnToRandomPos(2);
  }
  // Tested anew, since the callbacks ran in between. Deactivation brings on OnDisabled, which
  // wipes the item and stops the exclusive routine, Dying included, so it has to stay the last
  // step.
  if (body) body->SetActive(false);
}

// Undoes what a life has changed. The bookkeeping at the top also applies to an enemy that is
// being destroyed; the reset below is only of use to one that will be enabled again.
void EnemyBehaviour::OnDisabled() {
  if (_isMirror) return;
  NoteAboard(*this, false);
  EnemyBehaviourManager::NoteEnemySetPerKind(GetEnemyName(), false, this);
  if (IsBeingDestroyed()) return;

  // Leaves the last state in the regular way, so its poses and routines are taken back.
  // OnStateEntered ignores the entry that follows, because the object is inactive.
  ChangeStateTo(defaultState);
  if (_weapon) _weapon->Stop();
  StopStateCoroutine();
  maxHealth = _ownMaxHealth;
  walkSpeed = _ownWalkSpeed;
  health->InitializeHealth();
  currentTarget.ClearTarget();
  _enemyItemProjectile = {};
  if (spriteRecolor) spriteRecolor->Blink(Color::White(), 0);
  UIEnemyHealthController::ResetHealthUI(this);
  onColliderDisabled();
}

void EnemyBehaviour::OnDestroyed() {
  EnemyBehaviourManager::UnsubscribeEnemy(this);
  // The set was made for this enemy alone by OverrideAnimatorClip, so it goes with it.
  if (_ownOverrides) AssetStore::Destroy(_ownOverrides);
}

std::string EnemyBehaviour::GetEnemyName() const { return OriginalName(Name()); }

// States.

bool EnemyBehaviour::Transition(const std::string& eventName) {
  // Without a current state there is nobody to answer. This is also the case halfway through
  // ChangeStateTo, so a signal sent from an exit hook is dropped.
  if (_isMirror || !currentState) return false;
  // Noted before the state is asked, since the answer may already change currentState. A signal
  // that leads nowhere is noted as well.
  MethodName_ = eventName;
  CurrentState = currentState->Name();
  return currentState->ManageTransitionsBySignal(*this, eventName);
}

// Puts the given state in place directly, without Exit, Enter or hooks, and then lets it answer
// the signal. Unlike Transition it also works on a mirror, and it returns false for a null state.
bool EnemyBehaviour::TransitionRPC(const std::string& eventName, Ref<EnemyState> enemyState) {
  currentState = enemyState;
  MethodName_ = eventName;
  return currentState && currentState->ManageTransitionsBySignal(*this, eventName);
}

void EnemyBehaviour::ExitCurrentState() {
  if (currentState) currentState->ManageTransitionsBySignal(*this, "ExitState");
}

// From "Chasing" to "Attacking" the order is: Exit of the old state, "OnExitChasing", the clock to
// 0, Enter of the new state, "OnEnterAttacking". A null target changes nothing, and neither does
// the present state unless forced. A mirror only notes the state and runs none of this.
void EnemyBehaviour::ChangeStateTo(Ref<EnemyState> targetState, bool isForceTransition) {
  if (!targetState || (targetState == currentState && !isForceTransition)) return;
  if (_isMirror) {
    currentState = targetState;
    return;
  }
  // Without a state while it changes, so that no signal from what ends now leads elsewhere.
  if (const Ref<EnemyState> old = std::exchange(currentState, {})) {
    if (isDebuging) Logger::Log(Name() + "=" + old->Name() + "->" + targetState->Name());
    old->Exit(*this);
    CallFsmMethod("OnExit" + old->Name());
  }
  currentState = targetState;
  timeElapsedOnState = 0;
  targetState->Enter(*this);
  if (currentState == targetState) CallFsmMethod("OnEnter" + targetState->Name());  // an action may have led on
}

bool EnemyBehaviour::IsInState(std::string_view name) const { return currentState && currentState->Name() == name; }

// The built-in work comes before the actions that were added under the name. "OnEnterChasing"
// loses its first 7 characters and reaches OnStateEntered as "Chasing"; a name starting with
// "OnExit" ends everything in _inState, whichever state it names.
void EnemyBehaviour::CallFsmMethod(const std::string& methodName) {
  const std::string_view hook = methodName, enter = "OnEnter";
  if (hook.starts_with(enter)) OnStateEntered(hook.substr(enter.size()));
  if (hook.starts_with("OnExit")) _inState.End();
  customFsmEvents.Get(methodName)();
}

void EnemyBehaviour::SetFsmMethod(const std::string& methodName, Callback<void()> fsmAction) {
  // Adds to the actions already under that name and replaces none.
  customFsmEvents.GetOrAdd(methodName) += std::move(fsmAction);
}

void EnemyBehaviour::OnStateEntered(std::string_view state) {
  if (!GetObject().IsActiveInHierarchy()) return;  // in the pool
  if (state == "Idle" || state == "Wandering" || state == "Chasing" || state == "Recovering") Pose("isGroundMovement");

  if (state == "Idle") {
    movement->ToggleWalkmapAgent(true);
    agent->ResetPath();
    _inState.Run(senses->LostTargetCoroutine());
  } else if (state == "Chasing") {
    movement->ToggleWalkmapAgent(true);
    // The fatigue of one chase must not carry over into the next.
    _inState.AtEnd({this, [this] { fatigueTimer = 0; }});
    if (isTargetingConveyorBelt) StartStateCoroutine(raid->ChasingConveyorCorout());
  } else if (state == "Attacking") {
    if (spriteRecolor) spriteRecolor->Blink({3, 3, 3, 1}, 0.5f);
    attacks->Swing(DamageSourceType::Normal);
  } else if (state.starts_with("SpecialAttacking")) {
    Pose("isAttack");
    attacks->SpecialAttack();
  } else if (state == "Staggered") {
    Pose("isDamaged");
    Stagger();
  } else if (state == "Recovering") {
    Recovery();
  } else if (state == "Leaping") {
    StartStateCoroutine(attacks->Leap());
  } else if (state == "Dead") {
    Pose("isDead");
    Die();
  }
}

// The flag is taken by value and copied into the callback, which runs long after the caller's
// string may be gone.
void EnemyBehaviour::Pose(std::string flag) {
  SetAnimatorBool(flag, true);
  _inState.AtEnd({this, [this, flag] { SetAnimatorBool(flag, false); }});
}

void EnemyBehaviour::StartStateCoroutine(Routine routine) {
  AddStateCoroutine(routine);  // first: it may lead to another state at once
  Occupy(routine);
}

void EnemyBehaviour::AddStateCoroutine(Routine routine) {
  _inState.AtEnd([routine] { routine.Stop(); });
}

// Stores the routine before starting it. The start may call Occupy again at once, and storing
// afterwards would overwrite the newer routine with the older one.
void EnemyBehaviour::Occupy(Routine routine) {
  StopStateCoroutine();
  _exclusiveRoutine = routine;
  StartRoutine(routine);
}

// The names in the table win over an entry of the same name in floatValues, which is asked last.
// "AttackTotalTime" is a sum: 0.3 of anticipation, 0.2 of action and 0.1 of overshoot give 0.6.
// Without a weapon the attack times are those of a default WeaponSwing.
float EnemyBehaviour::GetFloatValue(const std::string& name) {
  const WeaponSwing swing = _weapon ? _weapon->static1 : WeaponSwing();
  const std::pair<std::string_view, float> values[] = {
      {"SpawnAnimationDuration", spawnAnimationDuration},
      {"DeathAnimationDuration", deathAnimationDuration},
      {"StaggerRecoveryDuration", staggerRecoveryDuration},
      {"InterAttackDuration", interAttackDuration},
      {"InterAttackVariance", interAttackVariance},
      {"ChaseFatigueTimer", chaseFatigueTimer},
      {"FatigueAggroDecay", fatigueAggroDecay},
      {"AttackAnticipation", swing.tAnticipation},
      {"AttackAction", swing.tAction},
      {"AttackOvershoot", swing.tOvershoot},
      {"AttackTotalTime", swing.tAnticipation + swing.tAction + swing.tOvershoot},
      {"AttackRange", attackRange},
      {"DetectionRange", detectionRange},
      {"WalkSpeed", walkSpeed}};
  for (const auto& [key, value] : values)
    if (key == name) return value;
  return floatValues.GetValue(name);
}

void EnemyBehaviour::SetAsBoss(bool isBoss) {
  isBoss_ = isBoss;
  GetObject().SetLocalScale(Vector3::One() * (isBoss ? 1.2f : 1));
  // The armor shows that the enemy has been a boss. An enemy that never was one keeps its own
  // colors when isBoss is false; a former boss gets the default ones.
  if (spriteRecolor && (isBoss || bossSuperArmor)) {
    const EnemyBossChangeInfo colors = isBoss ? bossChangeInfo : EnemyBossChangeInfo();
    spriteRecolor->SetColor(colors.colorR, "_ColorR");
    spriteRecolor->SetColor(colors.colorG, "_ColorG");
    spriteRecolor->SetColor(colors.colorB, "_ColorB");
  }
  for (const Ref<SceneObject>& ornament : bossChangeInfo.displayedTransform) ornament->SetActive(isBoss);

  // Adds the armor only once, however often this is called with true.
  if (isBoss && !bossSuperArmor) {
    bossSuperArmor = GetObject().Add<SuperArmor>();
    bossSuperArmor->damageReduction = 0.3f;
  } else if (!isBoss && bossSuperArmor) {
    Destroy(bossSuperArmor);
  }
}

void EnemyBehaviour::SetOnCutscene() {
  // Set before the signal, so that the update already holds the enemy if "Stop" brings it to
  // "Idle".
  isOnCutscene = true;
  Transition("Stop");
}

void EnemyBehaviour::ExitCutscene() {
  // Cleared first, so that an enemy without a valid target, for which Chase does nothing, goes
  // back to deciding for itself.
  isOnCutscene = false;
  Chase();
}

void EnemyBehaviour::ToggleCustomBehaviours(bool isOn) {
  for (const auto& species : GetObject().FindAllBelow<ICustomEnemyBehaviour>(true))
    species->GetGameObject()->SetActive(isOn);
}

// Targets and blows.

void EnemyBehaviour::Chase() {
  // The pause between two attacks is left to run out; a chase signal would cut it short.
  if (currentTarget.IsTargetValid() && !attacks->IsBetweenAttacks()) Transition("Chase");
}

Ref<CharacterView> EnemyBehaviour::GetRandomPlayerCharacter() {
  return VariableGetter::GetActiveGameCharacterSet()->GetRandomCharacter();
}

void EnemyBehaviour::OverrideAttackingSuperArmor(Ref<SuperArmor> armor) { _weapon->OverrideSuperArmor(armor); }

DamageSourceType EnemyBehaviour::GetSourceType() {
  return _weapon ? _weapon->GetDamageType() : DamageSourceType::Normal;
}

void EnemyBehaviour::OnCollisionBegan(const Collision& collision) {
  // A mirror deals no damage, so a touch counts only where the enemy is simulated.
  if (!isColliderDamaging || _isMirror || !collision.other) return;
  if (const Ref<IDamageable> victim = collision.other->Find<IDamageable>()) victim->TryGetDamaged(1);
}

// Being hit.

bool EnemyBehaviour::GetHealed(int heal) {
  health->Heal(heal);
  return true;
}

void EnemyBehaviour::HitSound() { RaiseIfSet(VariableGetter::GetMonsterHitEvent()); }

void EnemyBehaviour::GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) {
  if (_isMirror) return;
  // Without a known attacker the push arrives in full, since the reduction depends on the type of
  // the source.
  movement->Knockback(attacker ? health->GetReducedKnockback(attacker->GetSourceType(), speed) : speed);
}

Routine EnemyBehaviour::Reel() {
  onStaggered();
  agent->ResetPath();
  if (_weapon) _weapon->Stop();
  // Lasts for the longer of the two. With a minimum of 0.2 seconds, a push that is over after 0.1
  // still gives 0.2, and one of 0.5 gives about 0.5.
  for (float time = 0; time < minStaggerDuration || movement->IsKnockedBack(); time += Time::Delta()) {
    SetAnimatorFloat("staggerRemaining", agent->Velocity().Length());
    co_await NextFrame();
  }
  // Death is decided only here, after the reeling, so a staggered enemy with no health left is
  // still thrown back before it dies.
  Transition(health->GetHealth() > 0 ? "Recover" : "Die");
}

Routine EnemyBehaviour::Recover() {
  co_await Seconds(staggerRecoveryDuration);
  // The target is checked after the wait, as it may have been lost in the meantime.
  Transition(currentTarget.IsTargetValid() ? "Chase" : "Stop");
}

// Body and look.

Ref<Collider> EnemyBehaviour::EnemyCollider() const { return Find<Collider>(); }

void EnemyBehaviour::SetColliderEnabled(bool isEnabled) {
  if (const Ref<Collider> collider = EnemyCollider()) collider->SetEnabled(isEnabled);
}

bool EnemyBehaviour::GetAnimatorBool(const std::string& name) const {
  return Plays(_charAnimator, name) && _charAnimator->GetBool(name);
}

void EnemyBehaviour::SetAnimatorBool(const std::string& name, bool value) {
  // A parameter that the rig lacks is passed over, so states can set their flags on every kind of
  // enemy.
  if (Plays(_charAnimator, name)) _charAnimator->SetBool(name, value);
}

void EnemyBehaviour::SetAnimatorFloat(const std::string& name, float value) {
  if (Plays(_charAnimator, name)) _charAnimator->SetFloat(name, value);
}

void EnemyBehaviour::OverrideAnimatorClip(const std::string& existingAnimation, Ref<AnimationClip> replacement) {
  if (!_charAnimator) return;
  if (!_ownOverrides) {  // the template's set is shared by all of its kind
    // Made at the first replacement, on top of the controller in use, and kept for the later ones,
    // so replacements of different clips add up.
    _ownOverrides = AnimationOverrides::Over(_charAnimator->GetController());
    _charAnimator->SetController(_ownOverrides);
  }
  _ownOverrides->SetClip(existingAnimation, replacement);
}

}  // namespace gearlock

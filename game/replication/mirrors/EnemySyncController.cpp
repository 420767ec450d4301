/*
 * Repeats an enemy of the host on the clients, whose copy neither steers itself nor fights. Sync
 * handles the place first, then parts, pose, animator and drone, and the fight last; for place and
 * fight the host runs a Read method and a client the matching Show method. Entrances, deaths and
 * warnings are not sent as events: ShowFight derives them from what changed since its previous
 * look. Absorbing is the exception and goes out as a remote call.
 */
#include "game/replication/mirrors/EnemySyncController.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Image.h"
#include "game/battle/drones/SpecialAttackDroneController.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/hud/UIEnemyHealthController.h"
#include "game/character/combat/SuperArmor.h"
#include "game/character/combat/Weapon.h"
#include "game/data/definitions/TankData.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/ICustomEnemyBehaviour.h"
#include "game/enemy/species/EnemyScrapCarrier.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/mirrors/MirroredLook.h"

namespace gearlock {

DESCRIBE(EnemySyncController) {
  // The fight methods and HasEnded use the behaviour without a null check, so it has to be there.
  REQUIRES(EnemyBehaviour);
  FIELDS(_appearSound, _deathSound);
  SOUND_IDS(_appearSound, _deathSound);
  REPLICATED(HostPosition, HostScale, HostRotation, HostVisualScale, HostVisualScale2, HostParts, State, HostTint);
  REPLICATED(HostHealth, HostMaxHealth, HostWarnings, HostArmors, HostIsBoss, HostIsInReach, HostIsInTheWay,
             HostRepelsPunches, ImageFillDroneValue, HostDroneShot, HostPose);
  REMOTE(Rpc_BroadcastAbsorbing, Host, Clients);
}

namespace {

// A name's index is its bit in the flags, so host and client need the same order. isRunning at
// index 1 gives 2 and isAirborne at index 3 gives 8; both together make 10. The 17 names fit into
// an int.
const std::string kFlags[] = {"isCarry",    "isRunning", "isGroundMovement", "isAirborne", "isAttack",
                              "isGrabbing", "isThrow",   "isStomping",       "isDamaged",  "isDead",
                              "isSpawning", "csAction",  "csActionLoop",     "thrown",     "isBurrowed",
                              "isStomped",  "isLeaping"};

// The shift binds before the mask: for bits 10 and index 3, 10 >> 3 is 1, so the bit is set; for
// index 2 the result is 2, whose lowest bit is 0.
bool HasBit(int bits, int index) { return (bits >> index & 1) != 0; }

}  // namespace

/// Only the host's enemy hurts and is hurt. The body stays, so that a client's punch has something to land on.
void EnemySyncController::OnWake() {
  GetObject().SetTag("");
  // An active agent would move the object itself and compete with the position that ShowPlace
  // sets.
  Find<NavMeshAgent>()->SetEnabled(false);
  if (const auto drone = Find<SpecialAttackDroneController>()) drone->SetEnabled(false);  // or it would count as one
  const Ref<Collider> body = Find<Collider>();
  for (const Ref<Collider>& collider : GetObject().FindAllBelow<Collider>(true)) {
    // All colliders start disabled. The body's and those beside a weapon hit box are kept, the
    // others are destroyed; ShowFight later decides whether the enemy can be reached.
    collider->SetEnabled(false);
    if (collider != body && !collider->Find<WeaponHitBox>()) Destroy(collider);
  }
}

void EnemySyncController::CacheComponents(SceneObject& view) {
  enemyBehaviour = view.Find<EnemyBehaviour>();
  animator = view.FindBelow<Animator>(true);
  _boss = view.FindBelow<BossScript>(true);
  _drone = view.Find<SpecialAttackDroneController>();
  if (_drone) {
    _droneBar = _drone->SpecialCounterUIBar();
    if (!HasStateAuthority()) _drone->Wear(SpecialAttackDroneController::BodyOf(*TankData::GetEnemyTank()));
  }
  // Parts have no name on the network. Their index in this list identifies them, so both peers
  // must find the same parts in the same order.
  for (const Ref<MirroredPart>& part : view.FindAllBelow<MirroredPart>(true)) _parts.Add(&part->GetObject());
  _armors = view.FindAll<SuperArmor>();
  // An armour's index after this filter is its bit in HostArmors; filtering differently on one
  // peer would shift the bits.
  _armors.RemoveWhere([](const Ref<SuperArmor>& armor) { return !armor->isStaggerAttacker; });
}

// The mirror ends with the enemy's life, even if the dead enemy's object still exists.
bool EnemySyncController::HasEnded(const SceneObject& listened) const {
  return !listened.Find<EnemyBehaviour>()->isAlive;
}

void EnemySyncController::Sync(SceneObject& view) {
  if (HasStateAuthority())
    ReadPlace(view);
  else
    ShowPlace(view);
  SyncParts(view);
  Mirror(HostPose, _boss, Aspect{&BossScript::Pose, &BossScript::SetPose});
  if (animator) SyncAnimator();
  Mirror(ImageFillDroneValue, _droneBar, Aspect{&Image::FillAmount, &Image::SetFillAmount});
  Mirror(HostDroneShot, _drone, Aspect{&SpecialAttackDroneController::Shot, &SpecialAttackDroneController::ShowShot});
  if (HasStateAuthority())
    ReadFight();
  else
    ShowFight();
}

void EnemySyncController::ReadPlace(const SceneObject& view) {
  const bool isAboard = view.IsActiveInHierarchy();
  // A zero scale doubles as the sign for "not aboard", which ShowFight reads. An enemy that is
  // aboard must therefore never be scaled to zero as a whole.
  const Vector3 place = isAboard ? view.Position() : Vector3(), scale = isAboard ? view.WorldScale() : Vector3();
  if (scale != *HostScale) HostScale = scale;
  if (place != *HostPosition) HostPosition = place;
}

void EnemySyncController::ShowPlace(SceneObject& view) {
  if (view.LocalScale() != *HostScale) view.SetLocalScale(HostScale);
  if (view.Position() != *HostPosition) view.SetPosition(HostPosition);
}

void EnemySyncController::SyncParts(SceneObject& view) {
  // The children are taken by position, so a template with fewer than two skips rotation and
  // picture scale, though its marked parts are still mirrored.
  if (view.ChildCount() >= 2) {
    const Ref<SceneObject> visual = view.Child(1);
    Mirror(HostRotation, view.Child(0), aspect::LocalAngles);
    Mirror(HostVisualScale, visual, aspect::Scale);
    if (visual->ChildCount() > 0) Mirror(HostVisualScale2, visual->Child(0), aspect::Scale);
  }
  if (_parts.IsEmpty()) return;
  MirrorRecord(HostParts, [&](List<NetworkEnemyPart>& parts) {
    if (HasStateAuthority()) parts.Resize(_parts.Count());
    // Only the host sizes the list. A client stops at the shorter one: with three parts of its own
    // and an empty list before the first data, it touches none.
    for (int i = 0; i < std::min(parts.Count(), _parts.Count()); ++i) {
      Mirror(parts[i].isActive, _parts[i], aspect::Active);
      Mirror(parts[i].position, _parts[i], aspect::LocalPosition);
      Mirror(parts[i].scale, _parts[i], aspect::Scale);
    }
  });
}

void EnemySyncController::SyncAnimator() {
  MirrorRecord(State, [&](NetworkEnemyAnimatorState& state) {
    for (const auto& [name, value] : {std::pair{"xDirAbs", &state.xDirAbs},
                                      {"zDir", &state.zDir},
                                      {"ySpeed", &state.ySpeed},
                                      {"staggerRemaining", &state.staggerRemaining}}) {
      // Species differ in their animators, so a parameter that this one lacks is passed over.
      if (!animator->HasParameter(name)) continue;
      // The host compares with the last shared value, not the last frame. From 1.0 a step to
      // 1.00005 is held back, but slow drift still gets through once it adds up to 0.0001.
      if (!HasStateAuthority())
        animator->SetFloat(name, *value);
      else if (std::abs(animator->GetFloat(name) - *value) >= 0.0001f)
        *value = animator->GetFloat(name);
    }
    // The loop below can only set bits, so without this a bool that turned false would stay true
    // on the clients.
    if (HasStateAuthority()) state.flags = 0;
    for (int i = 0; i < std::ssize(kFlags); ++i) {
      if (HasStateAuthority())
        state.flags |= enemyBehaviour->GetAnimatorBool(kFlags[i]) << i;
      else
        enemyBehaviour->SetAnimatorBool(kFlags[i], HasBit(state.flags, i));
    }
  });
  // A boss may spin while it runs.
  if (!HasStateAuthority() && !_boss && animator->GetBool("isRunning")) animator->SetBool("csActionLoop", false);
}

void EnemySyncController::ReadFight() {
  // Assigns only on a difference, so unchanged values are not written again on every sync.
  const auto share = [](auto& shared, const auto& value) {
    if (*shared != value) shared = value;
  };
  EnemyBehaviour& enemy = *enemyBehaviour;
  share(HostHealth, enemy.health->GetHealth());
  share(HostMaxHealth, enemy.health->GetMaxHealth());
  share(HostIsBoss, enemy.isBoss_);
  share(HostWarnings, enemy.attacks->WarningCount());
  share(HostIsInReach, enemy.EnemyCollider() && enemy.EnemyCollider()->IsEnabled());
  share(HostIsInTheWay, enemy.movement->IsBlockingTile());
  share(HostRepelsPunches, enemy.health->RepelsPunches());
  if (enemy.spriteRecolor) share(HostTint, enemy.spriteRecolor->GetBaseColor());
  int armors = 0;
  // An armour that is gone counts as inactive but keeps its place, so the later bits do not move.
  // With the first and third active the result is 1 + 4 = 5.
  for (int i = 0; i < _armors.Count(); ++i) armors |= (_armors[i] && _armors[i]->isArmorActive) << i;
  share(HostArmors, armors);
  // The exchange clears the flag as it reads it, so one absorption sends one call instead of one
  // per sync.
  if (const auto carrier = enemy.Find<EnemyScrapCarrier>(); carrier && std::exchange(carrier->absorbing, false))
    Rpc_BroadcastAbsorbing();
}

void EnemySyncController::ShowFight() {
  EnemyBehaviour& enemy = *enemyBehaviour;
  // Stores the new state and returns the old one, so the entrance below runs once, on the change
  // from absent to aboard.
  const bool isAboard = *HostScale != Vector3(), wasAboard = std::exchange(_isAboard, isAboard);
  // Must be read before FollowHost overwrites it; otherwise the drop to zero that triggers the
  // death sound could not be seen.
  const int healthBefore = enemy.health->GetHealth();
  const bool isFirstLook = !_shownWarnings;  // what has happened before is no news
  enemy.health->FollowHost(HostHealth, HostMaxHealth, HostRepelsPunches);
  // All three must hold: an enemy that is still on its way or already dead cannot be punched,
  // whatever the host's collider says.
  enemy.SetColliderEnabled(isAboard && HostIsInReach && HostHealth > 0);
  if (enemy.movement->IsBlockingTile() != HostIsInTheWay) enemy.movement->SetTileBlockade(HostIsInTheWay);
  if (isAboard && !wasAboard) {
    // Enemies with a boss behaviour get no health view here.
    if (!enemy.FindBelow<IBossBehaviour>(true)) enemy.UIEnemyHealthView_ = UIEnemyHealthController::AddHealthUI(&enemy);
    if (!isFirstLook) {
      SpecialEffects::Poof(Position(), 1);
      Audio::Current().Play(_appearSound);
    }
  }
  // A hit needs no sound from here: the punch that lands on the mirror makes it.
  if (wasAboard && healthBefore > 0 && HostHealth <= 0) Audio::Current().Play(_deathSound);
  // Compares counts, so a warning is noticed even if it began and ended between two looks. A jump
  // from 2 to 4 still shows just one.
  if (isAboard && !isFirstLook && *_shownWarnings != *HostWarnings) enemy.attacks->ShowWarning();
  // Also ends the first look, so it has to stay below the checks of isFirstLook and of the old
  // count.
  _shownWarnings = *HostWarnings;
  if (enemy.isBoss_ != HostIsBoss) enemy.SetAsBoss(HostIsBoss);
  // Its animations flush it here too.
  if (enemy.spriteRecolor && enemy.spriteRecolor->GetBaseColor() != *HostTint) enemy.spriteRecolor->SetColor(HostTint);
  for (int i = 0; i < _armors.Count(); ++i) _armors[i]->isArmorActive = HasBit(HostArmors, i);
}

void EnemySyncController::Rpc_BroadcastAbsorbing() {
  REMOTE_CALL(Rpc_BroadcastAbsorbing);
  if (const Ref<EnemyScrapCarrier> carrier = Find<EnemyScrapCarrier>())
    carrier->StartRoutine(carrier->AbsorbCoroutine({}));
}

}  // namespace gearlock

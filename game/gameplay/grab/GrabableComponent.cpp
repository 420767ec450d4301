#include "game/gameplay/grab/GrabableComponent.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterParameterData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/damage/KnockbackComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/AuthorityHandler.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(GrabableComponent) {
  FIELDS(weight, _grabableType, isHarmful, knockbackVFX, onGrabbed, onCarried, onDropped, onDestroy, onAbsorbed,
         _onRotate);
  OPERATIONS(Drop, Rotate, Absorbed, SetHarmful);
  OVERLOAD(TossToRandomPositon, void(float));
  REMOTE(RPC_RequestAbsorb, Anyone, Host);
  REMOTE(RPC_BroadcastAbsorb, Host, Everyone);
}

using Grid = ItemGridPositionManager;

void GrabableComponent::OnWake() {
  rb = Find<Rigidbody>();
  _agent = Find<NavMeshAgent>();
}

void GrabableComponent::OnEnabled() {
  GlobalConstant::instance()->grabableActiveSet->Add(this);
  if (HasStarted()) GrabableComponent::OnStart();
}

void GrabableComponent::OnStart() {
  if (!isInteracted && !airborne()) SetOnFloor(true);
}

void GrabableComponent::OnUpdate() {
  // Only a push along the floor moves an item by its agent.
  if (_agent && _agent->IsEnabled() && (airborne() || !Find<KnockbackComponent>())) StopAgent();
  // Bumped over the edge of the floor, it would fall for ever.
  constexpr float kLostDepth = -5;
  if (rb && !rb->IsKinematic() && Position().y < kLostDepth) TossToRandomPositon(0);
}

void GrabableComponent::OnDisabled() {
  GlobalConstant::instance()->grabableActiveSet->Remove(this);
  SetOnFloor(false);
}

void GrabableComponent::OnDestroyed() {
  if (knockbackVFX) Destroy(knockbackVFX);
  onDestroy();
}

void GrabableComponent::OnCollisionBegan(const Collision& collision) {
  if (!rb || !collision.other || collision.other->GetObject().Layer() == LayerByName("Ground")) return;
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  const Vector2 away = (Position() - collision.other->Position()).XZ().Normalized() * constant->itemCorrectingHVelocity;
  rb->SetVelocity({away.x, constant->itemCorrectingVVelocity, away.y});
}

bool GrabableComponent::airborne() const {
  const Ref<AirborneComponent> flight = Find<AirborneComponent>();
  return flight && flight->IsEnabled();
}

Vector3 GrabableComponent::GetVelocity() const {
  if (_agent && _agent->IsEnabled()) return _agent->Velocity();
  return rb ? rb->Velocity() : Vector3();
}

void GrabableComponent::SetOnFloor(bool isOnFloor) {
  const Ref<GrabableSet> floor = GlobalConstant::instance()->grabableOnGroudSet;
  if (isOnFloor && IsActiveAndEnabled())
    floor->Add(this);
  else
    floor->Remove(this);
}

void GrabableComponent::SetColliders(bool enabled) {
  for (const Ref<Collider>& collider : GetObject().FindAll<Collider>()) collider->SetEnabled(enabled);
}

void GrabableComponent::StopAgent() {
  if (_agent) _agent->SetEnabled(false);
}

// In somebody's hands.

void GrabableComponent::Grab(Ref<ItemGrabber> grabber) {
  StopAgent();
  if (const Ref<AirborneComponent> flight = Find<AirborneComponent>()) flight->StopCurrentAirborneCorout();
  // On a client, the hero who had it before may not have let go yet.
  if (_lastGrabber && _lastGrabber != grabber && _lastGrabber->HeldItem() == this) _lastGrabber->SetHeldItem({});
  _lastGrabber = grabber;
  if (rb) {
    rb->SetIsKinematic(true);
    rb->SetUseGravity(false);
  }
  SetColliders(false);
  isInteracted = true;
  SetOnFloor(false);
  onGrabbed();
}

void GrabableComponent::Drop() {
  StopAgent();
  isInteracted = false;
  if (Role::IsConnected()) {
    if (authorityHandler()) authorityHandler()->RequestReleaseAuthority();
    GetObject().SetParent(nullptr);
  } else {
    GetObject().SetParent(GameStageManager::ActiveStageObject());
    GetObject().SetLocalScale(Vector3::One());  // whoever is in a portal is small just now
  }
  SetColliders(true);
  SetOnFloor(true);
  onDropped();
}

void GrabableComponent::GetCarried(Ref<SceneObject>) {
  StopAgent();
  rb->SetIsKinematic(false);
  rb->SetUseGravity(true);
  rb->SetVelocity(Vector3::Up() * CharacterParameterData::instance()->helpingHandEnteringBounceVSpeed);
  onCarried();
}

// Tosses.

/// What a client has for itself alone, no host would toss.
bool GrabableComponent::IsAllowToToss() const { return Role::IsHostOrOffline() || !Find<NetworkObject>(); }

void GrabableComponent::TossToPosition(Vector3 target) {
  if (IsAllowToToss()) ForceTossToPosition(target);
}

void GrabableComponent::ForceTossToPosition(Vector3 target) {
  AirborneComponent::ApplyTargetedToss(&GetObject(), target, false);
}

void GrabableComponent::TossForward(Vector2 direction) {
  constexpr float kReach = 10;
  Vector3 target;
  if (Grid::GetRandomEmptyTileWithEpicenter(target, Position() + Vector3(direction.x, 0, direction.y) * kReach, 0,
                                            {.allowOnGrabable = true}))
    TossToPosition(target);
}

Vector3 GrabableComponent::TossToRandomPositon2(const List<Vector2Int>& exception, float optimumMaxDistance) {
  Vector3 target;
  if (!Grid::GetRandomEmptyTileWithEpicenter(target, Position(), optimumMaxDistance,
                                             {.allowOnGrabable = true, .exceptions = exception}))
    return {};
  TossToPosition(target);
  return target;
}

// Coming down.

List<Ref<GrabableComponent>> GrabableComponent::GetGrabablesOnPosition(const Vector3& position,
                                                                       const Ref<GrabableComponent>& exception) {
  List<Ref<GrabableComponent>> items;
  for (const Ref<Collider>& collider : Grid::OverlapCell(position, Grid::OccupyingLayers())) {
    const Ref<GrabableComponent> item = collider->Find<GrabableComponent>();
    if (item && item != exception && !item->airborne() && !items.Contains(item)) items.Add(item);
  }
  return items;
}

template <class Target>
List<Ref<Target>> GrabableComponent::TargetsOfLanding(const Vector3& position) const {
  const Ref<SceneObject> thrower = _lastGrabber && _lastGrabber->owner ? _lastGrabber->owner->GetTransform() : nullptr;
  List<Ref<SceneObject>> spared{GetTransform(), thrower};
  const float half = (GlobalConstant::instance()->gridSize - 0.1f) / 2;
  List<Ref<Target>> targets;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position + Vector3::Up() * 0.5f, {half, 0.5f, half})) {
    const Ref<Target> target = collider->Find<Target>();
    if (!target || thrower == &collider->GetObject() || spared.Contains(target->GetTransform())) continue;
    spared.Add(target->GetTransform());
    targets.Add(target);
  }
  return targets;
}

bool GrabableComponent::IsDamagingOnLanding(const Vector3& position, const Ref<IDamageSource>& source) {
  return TargetsOfLanding<DamageableComponent>(position).Any([&](const Ref<DamageableComponent>& target) {
    return target->CheckDamageHitInfo(source) == DamageHitInfo::success;
  });
}

void GrabableComponent::ObjectDamageOnLanding(const Vector3& position, int damageDealt,
                                              const Ref<IDamageSource>& source) {
  bool hasHit = false;
  for (const Ref<IDamageable>& target : TargetsOfLanding<IDamageable>(position))
    if (target && target->TryGetDamaged(damageDealt, source) == DamageHitInfo::success) hasHit = true;
  if (hasHit) SpecialEffects::ShowAll(&SpecialEffects::Impact, position, 1);
}

// Into a machine.

void GrabableComponent::Absorbed() {
  if (IsSpawned()) return RPC_RequestAbsorb();
  onAbsorbed();
  SetActive(false);
}

void GrabableComponent::RPC_RequestAbsorb() {
  REMOTE_CALL(RPC_RequestAbsorb);
  // A client may give away only what its own hero has had in hand, to a machine there that takes it.
  const Ref<CharacterPosSynch> hero = _lastGrabber ? _lastGrabber->PosSync() : nullptr;
  const Ref<GrabableAbsorber> absorber = GrabableAbsorber::GetAbsorberOnPosition(Position());
  const bool isWanted = absorber && absorber->isAccepting(_grabableType);
  const bool mayAsk =
      RemoteSender() == Runner()->LocalPlayer() || (isWanted && hero && hero->Authority == RemoteSender().id);
  if (mayAsk && !isAbsorbed) RPC_BroadcastAbsorb(true);
}

void GrabableComponent::RPC_BroadcastAbsorb(bool isAbsorbed_) {
  REMOTE_CALL(RPC_BroadcastAbsorb, isAbsorbed_);
  isAbsorbed = isAbsorbed_;
  if (!isAbsorbed) return;
  onAbsorbed();
  if (HasStateAuthority())
    Runner()->Despawn(Network());
  else
    SetActive(false);  // the despawn follows, but leaves alone what stands in the scene
  isAbsorbed = false;
}

}  // namespace gearlock

#include "game/battle/flight/TankProjectileMidAirView.h"

#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody2D.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileAction.h"
#include "game/battle/flight/TankProjectileState.h"
#include "game/battle/flight/areas/TankProjectileAoEController.h"
#include "game/battle/flight/collisions/ShieldingCollisions.h"
#include "game/battle/parry/TankUIParryView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/VFXSpawner.h"

namespace gearlock {

DESCRIBE(TankProjectileMidAirView) { OPERATIONS(CheckTransitionByEvent, GetSpeedInfo); }

// The launch.

void TankProjectileMidAirView::Init(Shared<IBaseModel> model, Callback<void()> onDeathCallback) {
  SetBaseModel(model);
  _onDeathCallback = std::move(onDeathCallback);
}

void TankProjectileMidAirView::Invalidate() {
  if (Model()) Initialize(*Model());
  BaseView::Invalidate();
}

void TankProjectileMidAirView::Initialize(const TankProjectileMidAirModel& model) {
  isFromEnemy = model.IsFromEnemy;
  isOnTopTrajectory = model.IsOnTopTrajectory;
  data = model.Data;
  isCurrentlyOnTie = false;
  currenState = data->currentData->defaultState;
  GetObject().SetLocalScale({isFromEnemy ? -1.0f : 1.0f, 1, 1});
  AddBody();
  SetVelocity(SignedSpeed(), 0);
  ShowLaunchLook();
  TankProjectileAction::ActAll(data->currentData->onStartActions, this);
  for (const Ref<TankProjectileMidAirSet>& set : Sets()) set->projectiles.Add(this);
  ListenToItem();
}

void TankProjectileMidAirView::AddBody() {
  boxCol = Find<BoxCollider2D>();
  if (!boxCol) boxCol = GetObject().Add<BoxCollider2D>();
  boxCol->SetIsTrigger(true);
  boxCol->SetSize({0.45f, 0.45f});
  if (!rigidBody) rigidBody = GetObject().Add<Rigidbody2D>();
  rigidBody->SetGravityScale(0);
}

void TankProjectileMidAirView::ListenToItem() {
  data->SetupAirEvent({this, &Self::OnEffectAdded});
  data->OnForceDestroyCalled += {this, [this] { SetAsDead(true); }};
  data->onDurabilityChanged = Callback<void()>(this, &Self::OnDurabilityChange);
  data->onDamageChanged = Callback<void()>(this, &Self::OnDamageChange);
  OnDurabilityChange();
  OnDamageChange();

  data->RegisterOnAddingProjectileAction({this, &Self::ExecuteProjectileActionOnInstanceData});
  data->RegisterOnAddingVFXSpawner({this, &Self::ExecuteVFXSpawnerOnInstanceData});
  ExecuteProjectileActionOnInstanceData();  // what was queued before the launch
}

void TankProjectileMidAirView::ExecuteProjectileActionOnInstanceData() {
  TankProjectileAction::ActAll(data->TakeDelayedProjectileActions(), this);
}

void TankProjectileMidAirView::ExecuteVFXSpawnerOnInstanceData() {
  const Ref<VFXSpawner> spawner = Find<VFXSpawner>();
  for (const Shared<VFXSpawnerData>& order : data->TakeDelayedVFXSpawn())
    if (spawner) spawner->ExecuteSpawnerData(order);
}

List<Ref<TankProjectileMidAirSet>> TankProjectileMidAirView::Sets() const {
  const GlobalConstant& rules = *GlobalConstant::instance();
  return {rules.tpMidAirSet, isFromEnemy ? rules.tpMidAirEnemySet : rules.tpMidAirAllySet};
}

// Flight.

void TankProjectileMidAirView::Step() {
  if (!data || _isAlreadyDead) return;
  currenState->ManageAction(*this);
  currenState->ManageTransitions(*this);
  elapsedTimeOnState += SideTimeFactor() * Time::Delta();
  UpdateTie();

  const Rect area = Area();
  xOffsetPosition = (GetObject().LocalPosition().x - area.x) / area.width;
  if (!_isAlreadyDead && (xOffsetPosition > 1 || xOffsetPosition < 0)) CollideWithTank();
}

Rect TankProjectileMidAirView::Area(const Ref<RectVariable>& area) {
  return (area ? area : VariableGetter::GetTankProjectileArea())->Value();
}

float TankProjectileMidAirView::Progress(const Ref<RectVariable>& area) const {
  const Rect strip = Area(area);
  const float x = GetObject().LocalPosition().x;
  return isFromEnemy ? InverseLerp(strip.Max().x, strip.x, x) : InverseLerp(strip.x, strip.Max().x, x);
}

float TankProjectileMidAirView::SideTimeFactor() const {
  const GlobalConstant& rules = *GlobalConstant::instance();
  return isFromEnemy ? rules.EnemySpeedModifier : rules.AllySpeedModifier;
}

void TankProjectileMidAirView::SetVelocity(float vx, float vy) {
  const GlobalConstant& rules = *GlobalConstant::instance();
  const float difficulty = DifficultySettingExtension::CurrentSetting()->BulletMovementSpeedMultiplier;
  rigidBody->SetVelocity({vx / rules.distanceBetweenTank * difficulty, -vy / rules.maxTankProjectileHeight});
}

void TankProjectileMidAirView::ChangeStateTo(Ref<TankProjectileState> targetState) {
  currenState = targetState;
  elapsedTimeOnState = 0;
}

void TankProjectileMidAirView::CheckTransitionByEvent(const std::string& eventName) {
  currenState->ManageTransitionsEvent(*this, eventName);
}

void TankProjectileMidAirView::ChangeProjectileData(Ref<ItemResourceData> newData) {
  for (const auto& area : GetObject().FindAllBelow<TankProjectileAoEController>(true)) Destroy(&area->GetObject());
  data->currentData = newData->MakeWorkingCopy();
  ChangeStateTo(newData->defaultState);
  SetSprite(newData->MidAirSpriteName);
  data->OnDataChange();
  OnDurabilityChange();
  OnDamageChange();
}

void TankProjectileMidAirView::GetSpeedInfo() const {
  Logger::Log(fmt::format("data speed = {} {}", data->CurrentSpeed(), rigidBody->Velocity().x));
}

// What it carries.

void TankProjectileMidAirView::AddDebuff(Ref<TankBuff> buffAdded) {
  if (data->Debuffs.Contains(buffAdded)) return;
  data->Debuffs.Add(buffAdded);
  AddTrail(buffAdded->vfxTrailMidAir);
}

TankProjectileMidAirView::Effector TankProjectileMidAirView::MakeEffector(float addition, float multiplication) {
  return _ownEffectors.Add(StackableEffectorAdditionMultiplicationPair::Create(addition, multiplication, false));
}

void TankProjectileMidAirView::SetStealth(bool isOn) {
  if (isOn) {
    ASSET(SceneObject, Trail, "/VFX/Tank VFX/VFX_TrailMidAir_Stealth");
    if (!stealthEffect) stealthEffect = AttachEffect(Trail());
    data->SetIsCurrentlyStealth(true);
  } else {
    StartRoutine(EndStealth());
  }
  SetOpacity(isOn ? 0.5f : 1);
}

Routine TankProjectileMidAirView::EndStealth() {
  co_await NextFrame();
  Destroy(stealthEffect);
  data->SetIsCurrentlyStealth(false);
  _runtimeCollisions.RemoveWhere(
      [](const Ref<TankProjectileCollision>& added) { return bool(added.As<TPCStealth>()); });
}

void TankProjectileMidAirView::SetDivineShield(bool isOn) {
  if (isOn) {
    ASSET(SceneObject, Trail, "/VFX/Tank VFX/VFX_TrailMidAir_DivineShield");
    if (!divineShieldEffect) divineShieldEffect = AttachEffect(Trail());
    data->SetIsCurrentlyDivineShield(true);
  } else {
    StartRoutine(EndDivineShield());
  }
}

Routine TankProjectileMidAirView::EndDivineShield() {
  co_await NextFrame();
  Destroy(divineShieldEffect);
  data->SetIsCurrentlyDivineShield(false);
}

// Meetings. Both projectiles hear of one, and each runs its own behaviours against the other.

void TankProjectileMidAirView::OnTriggerEntered2D(Collider2D& other) {
  if (!data || _isAlreadyDead) return;
  if (const auto opposing = other.Find<TankProjectileMidAirView>(); opposing && !opposing->IsDead())
    ManageCollisions(*opposing);
  if (!other.GetObject().HasTag("Parry")) return;
  if (const auto parry = other.FindAbove<TankUIParryView>(); parry && parry->IsEnemy() != isFromEnemy) {
    VariableGetter::GetDodgeHit()->Raise();
    SetAsDead(true);
  }
}

void TankProjectileMidAirView::ManageCollisions(TankProjectileMidAirView& opposing) {
  bool hasHit = false;
  if (!data->GetIsInfoHidden() && !opposing.data->GetIsInfoHidden()) {
    for (const Ref<TankProjectileCollision>& behaviour : GetSortedCollisionBehavior()) {
      const CollisionOutcome outcome = behaviour->Collide(*this, opposing);
      hasHit |= outcome.counts;
      if (outcome.isExclusive) break;
    }
  }
  if (!hasHit) {
    if (!isCurrentlyOnTie) lastCollisionData.reset();  // a passer-by frees nobody
    return;
  }

  VariableGetter::GetProjectileCollideEvent()->Raise();
  const ItemResourceInstanceData& other = *opposing.data;
  lastCollisionData = {&opposing, other.GetMaxDurability(), other.CurrentDamage(), other.CurrentSpeed(),
                       opposing.Position()};
  CheckTransitionByEvent("collide");
  SpecialEffects::Impact((Position() + opposing.Position()) / 2 + Vector3(0, 0, -0.01f), 0.3f);
}

void TankProjectileMidAirView::AddOnProjectileCollision(Ref<TankProjectileCollision> collision) {
  if (!_runtimeCollisions.Contains(collision)) _runtimeCollisions.Add(collision);
}

List<Ref<TankProjectileCollision>> TankProjectileMidAirView::GetSortedCollisionBehavior() const {
  List<Ref<TankProjectileCollision>> behaviours = _runtimeCollisions;
  behaviours.AddRange(currenState->collisions);
  behaviours.RemoveWhere([](const auto& behaviour) { return !behaviour; });
  behaviours.Sort([](const auto& a, const auto& b) { return a->priority > b->priority; });
  return behaviours;
}

bool TankProjectileMidAirView::TryApplyDamage(int durabilityDamage, ProjectileCollisionResult collisionType) {
  bool counts = false;
  for (const Ref<TankProjectileCollision>& behaviour : GetSortedCollisionBehavior()) {
    const CollisionOutcome outcome = behaviour->OnGetDamagedByProjectile(*this, durabilityDamage, collisionType);
    counts |= outcome.counts;
    if (outcome.isExclusive) break;
  }
  if (durabilityDamage > 0 && counts) isCurrentlyDamaged = true;
  return counts;
}

void TankProjectileMidAirView::OnLateUpdate() {
  if (!data || _isAlreadyDead) return;
  if (std::exchange(isCurrentlyDamaged, false)) CheckTransitionByEvent("damaged");
  if (data->CurrentDurability() < 1) return SetAsDead(true);
  if (!lastCollisionData) return;
  Blink();
  if (isCurrentlyOnTie) return;
  if (!DoBothSurvive()) return lastCollisionData.reset();
  rigidBody->SetVelocity({});
  isCurrentlyOnTie = true;
  onTieCounter = 0;
}

bool TankProjectileMidAirView::DoBothSurvive() const {
  const auto opposing = lastCollisionData ? lastCollisionData->opposingProjectile : nullptr;
  return opposing && !opposing->IsDead() && opposing->data->CurrentDurability() >= 1 && data->CurrentDurability() >= 1;
}

void TankProjectileMidAirView::UpdateTie() {
  if (!isCurrentlyOnTie || !DoBothSurvive()) {
    isCurrentlyOnTie = false;
    onTieCounter = 0;
    return;
  }
  onTieCounter += Time::Delta();
  if (onTieCounter <= PROJECTILE_TIE_COLLISION_TICK_DURATION) return;
  const Ref<TankProjectileMidAirView> opposing = lastCollisionData->opposingProjectile;
  TieCollideWith(opposing);
  opposing->TieCollideWith(this);
}

void TankProjectileMidAirView::TieCollideWith(Ref<TankProjectileMidAirView> opposingProjectile) {
  onTieCounter = 0;
  opposingProjectile->OnTriggerEntered2D(*boxCol);
}

// Death.

void TankProjectileMidAirView::CollideWithTank() {
  PlayTankHitEffects();
  if (xOffsetPosition < 0.5f) {
    if (TankData::GetTankHealth(false)->Value() > 0) VariableGetter::GetEventTankAllyGetShot()->Raise(data);
  } else if (const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable(); enemy && !enemy->IsEmpty()) {
    if (TankData::GetTankHealth(true)->Value() > 0) VariableGetter::GetEventTankEnemyGetShot()->Raise(data);
  }
  SetAsDead(false);
}

void TankProjectileMidAirView::SetAsDead(bool isAnimating) {
  if (std::exchange(_isAlreadyDead, true)) return;
  ShowProjectileInfo(false);
  for (const Ref<Collider2D>& collider : GetObject().FindAllBelow<Collider2D>(true)) collider->SetEnabled(false);
  TankProjectileAction::ActAll(data->currentData->onDeadActions, this);
  TankProjectileAction::ActAll(runtimeOnProjectileDeadAction, this);
  onDeadCallback();
  if (isAnimating)
    PlayDeathAnimation();
  else
    Destroy(&GetObject());
}

void TankProjectileMidAirView::OnDisabled() {
  if (!data) return;
  for (const Ref<TankProjectileMidAirSet>& set : Sets())
    set->projectiles.RemoveWhere([&](const Ref<Self>& listed) { return !listed || listed == this; });
  data->UnregisterOnAddingProjectileAction({this, &Self::ExecuteProjectileActionOnInstanceData});
  data->UnregisterOnAddingVFXSpawner({this, &Self::ExecuteVFXSpawnerOnInstanceData});
}

void TankProjectileMidAirView::OnDestroyed() {
  for (const Effector& effector : _ownEffectors) AssetStore::Destroy(effector);
  if (_infoView) Destroy(&_infoView->GetObject());
}

}  // namespace gearlock

#include "game/battle/strip/TankUIBattleView.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Collider2D.h"
#include "engine/render/Camera.h"
#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleExtension.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(TankUIBattleView) {
  FIELDS(_model, Camera, _allyAnimator, _enemyAnimator, _middleAnimator, _allyCollider, _enemyCollider, _allyBackground,
         _enemyBackground);
  REQUIRED(_model);
  OPERATIONS(EnterUI, AnnouncerReady, AnnouncerFight, CloseUI, SetCollider, OpenProjectileManager,
             CloseProjectileManager, AllyTankFire, EnemyTankFire, OnEnemyTankStomp, CleanUp,
             ConvertAllFriendlyProjectileIntoGold, ShowAllProjectileInfo);
}

namespace {

ASSET(GameEvent, MoneyGainEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Money_Gain");

void Trigger(const Ref<Animator>& animator, const std::string& name) {
  if (animator) animator->SetTrigger(name);
}

List<Ref<TankProjectileMidAirView>>& InTheAir() { return VariableGetter::GetOnAirProjectiles()->projectiles(); }

}  // namespace

void TankUIBattleView::OnEnabled() {
  WhileEnabled(TankUIBattleExtension::IsShowWeaknessHintVariable()->OnValueChange(),
               {this, &Self::CheckIfWeaknessShouldBeShown});
}

void TankUIBattleView::Invalidate() {
  if (!Model()) return;
  InTheAir().Clear();
  for (const Ref<AtlasPicker>& background : {_allyBackground, _enemyBackground})
    if (background) background->ChangeSprite("ui_tank_bg_" + Model()->GetCurrentBackground());
  BaseView::Invalidate();
}

// The course of a battle.

void TankUIBattleView::EnterUI() {
  _uiShown = static_cast<bool>(TankData::GetEnemyTank()->TankVariable());
  if (!_uiShown) return;
  for (const Ref<Animator>& animator : {_allyAnimator, _enemyAnimator, _middleAnimator}) Trigger(animator, "Enter");
  CheckIfWeaknessShouldBeShown();
}

void TankUIBattleView::AnnouncerReady() { Trigger(_middleAnimator, "Ready"); }

void TankUIBattleView::AnnouncerFight() {
  Trigger(_middleAnimator, "Fight");
  _battleStarted = true;
  CheckIfWeaknessShouldBeShown();
}

void TankUIBattleView::CheckIfWeaknessShouldBeShown() {
  if (_middleAnimator)
    _middleAnimator->SetBool("ShowWeaknessHint",
                             TankUIBattleExtension::IsShowWeaknessHint() && _battleStarted && _uiShown);
}

void TankUIBattleView::CloseUI() {
  if (!std::exchange(_uiShown, false)) return;
  if (_model->IsAllyWin()) Trigger(_enemyAnimator, "Lose");
  if (_model->IsEnemyWin()) Trigger(_allyAnimator, "Lose");
  Trigger(_middleAnimator, "Lose");
  CheckIfWeaknessShouldBeShown();
}

void TankUIBattleView::SetCollider(bool active) {
  for (const Ref<Collider2D>& zone : {_allyCollider, _enemyCollider})
    if (zone) zone->SetEnabled(active);
}

void TankUIBattleView::OpenProjectileManager() {
  CleanUp();
  if (Camera) Camera->SetEnabled(true);
}

void TankUIBattleView::CloseProjectileManager() {
  if (Camera) Camera->SetEnabled(false);
}

// Firing.

TankUIBattleView::Projectile TankUIBattleView::GenericTankFire(Shot data, bool isFromEnemy) {
  if (Role::IsClient()) return nullptr;
  return CreateMidAirGameObject(isFromEnemy, data, Vector2(isFromEnemy ? 1 : 0, data->StartDirection == 0 ? 1 : 0), 0);
}

TankUIBattleView::Projectile TankUIBattleView::SpawnItem(Projectile spawnSource, Ref<ItemResourceData> spawnedItem,
                                                         bool isSpawnOnTheSameLane, int spawnPosition) {
  if (!Model()) return nullptr;
  const Rect area = Model()->ProjectileArea()->Value();
  const Vector3 source = spawnSource->GetObject().LocalPosition();
  const float x = Clamp(InverseLerp(area.x, area.Max().x, source.x), 0.0001f, 0.9999f);
  float y = InverseLerp(area.y, area.Max().y, source.y);
  if (!isSpawnOnTheSameLane) y = 1 - y;
  if (spawnPosition >= 0) y = static_cast<float>(spawnPosition);
  return CreateMidAirGameObject(spawnSource->isFromEnemy, Make<ItemResourceInstanceData>(spawnedItem), {x, y},
                                spawnSource->splitCount + 1);
}

TankUIBattleView::Projectile TankUIBattleView::DuplicateItem(Projectile duplicatedItem, bool isSpawnOnTheSameLane) {
  return SpawnItem(duplicatedItem, duplicatedItem->data->initialData, isSpawnOnTheSameLane, -1);
}

TankUIBattleView::Projectile TankUIBattleView::CreateMidAirGameObject(bool isFromEnemy, Shot data, Vector2 position,
                                                                      int splitCount) {
  if (!Model() || !_uiShown) return nullptr;
  const Ref<SceneObject> object = Copy(GlobalConstant::instance()->projectilePrefabOnMidAir, {.parent = &GetObject()});
  object->SetLocalPosition(GetProjectileLocalPosition(position, Model()->ProjectileArea()));
  const Projectile projectile = object->Add<TankProjectileMidAirView>();
  projectile->splitCount = splitCount;
  const bool isOnTop = position.y > 0.999f;  // the way through the world and back costs some precision
  projectile->Init(Make<TankProjectileMidAirModel>(isFromEnemy, isOnTop, data),
                   {this, [this, projectile] { DestroyMidAirItems(projectile); }});
  projectile->Step();

  (isFromEnemy ? VariableGetter::GetEventEnemyCreateProjectile() : VariableGetter::GetEventAllyCreateProjectile())
      ->Raise(data);
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SpawnProjectileNetwork(object);
  Model()->AddNewProjectile(projectile);
  return projectile;
}

Vector3 TankUIBattleView::GetProjectileLocalPosition(Vector2 dataPosition, const Ref<RectVariable>& projectileArea) {
  const Rect area = projectileArea->Value();
  return {area.x + Clamp01(dataPosition.x) * area.width, area.y + Clamp01(dataPosition.y) * area.height, 0.5f};
}

Vector3 TankUIBattleView::GetProjectileWorldPosition(Vector2 dataPosition,
                                                     const Ref<RectVariable>& projectileArea) const {
  return GetObject().TransformPoint(GetProjectileLocalPosition(dataPosition, projectileArea));
}

// Everything in the air.

void TankUIBattleView::ShowAllProjectileInfo(bool show) {
  for (const Projectile& projectile : InTheAir()) projectile->ShowProjectileInfo(show);
}

void TankUIBattleView::OnEnemyTankStomp() {
  for (const Projectile& projectile : InTheAir())
    if (projectile->GetObject().IsActiveInHierarchy()) projectile->AddDurability(-1000);
}

void TankUIBattleView::DestroyMidAirItems(Projectile tp) {
  if (!Model()) return;
  Model()->RemoveProjectile(tp);
  if (tp) Destroy(&tp->GetObject());
}

void TankUIBattleView::CleanUp() {
  if (!Model()) return;
  ConvertAllFriendlyProjectileIntoGold();
  for (const Projectile& projectile : Model()->MidAirItems()) DestroyMidAirItems(projectile);
  // Relics have paid during the battle, too.
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_SetWorldMapCoin(MoneyRegulator().Current());
}

void TankUIBattleView::ConvertAllFriendlyProjectileIntoGold() {
  if (!Model()) return;
  ASSET(SceneObject, Effect, "/VFX/Projectile VFX/Prefab_VFX_ConvertedToGold");
  const Ref<IntVariable> money = VariableGetter::GetCurrentMoneyVariable();
  for (const Projectile& projectile : Model()->MidAirItems()) {
    if (projectile->IsDead() || projectile->isFromEnemy || projectile->data->GetIsInfoHidden()) continue;
    FlightEffects::Beside(Effect(), projectile->GetObject());
    money->SetValue(money->Value() + GlobalConstant::instance()->BonusMoneyPerProjectileRemaining);
    MoneyGainEvent()->Raise();
    DestroyMidAirItems(projectile);
  }
}

}  // namespace gearlock

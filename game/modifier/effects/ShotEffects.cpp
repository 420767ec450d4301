#include "game/modifier/effects/ShotEffects.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/battle/flight/TankProjectileAction.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/effects/ValueSources.h"

namespace gearlock {

namespace {

constexpr int kBonusShotsAFrame = 30;  // of one modifier and effect; one more passes

GameLocal<Map<std::string, ItemResourceInstanceData::Effector>> effectors;

ItemResourceInstanceData::Effector EffectorOf(const EffectValue& addition, const EffectValue& multiplication,
                                              const Ref<ModifierController>& controller) {
  return ShotEffector(addition.GetValue(controller), multiplication.GetValue(controller));
}

void Fire(const ModifierController& controller, Ref<ItemResourceData> kind, int lane) {
  const auto shot = Make<ItemResourceInstanceData>(kind);
  shot->SetInitialAirShotDirection(lane);
  controller.EventOwnTankShoot()->Raise(shot);
}

}  // namespace

ItemResourceInstanceData::Effector ShotEffector(float addition, float multiplication) {
  auto& effector = effectors->GetOrAdd(ExactText(addition) + " " + ExactText(multiplication));
  if (!effector) effector = StackableEffectorAdditionMultiplicationPair::Create(addition, multiplication, true);
  return effector;
}

DESCRIBE(ModifierEffectOnProjectileDamageEffector) { FIELDS(_additionDamageGetter, _multiplyDamageGetter); }

void ModifierEffectOnProjectileDamageEffector::ExecuteEffectOnProjectile(Shot itemData, Data data,
                                                                         Controller controller) {
  itemData->AddDamageEffector(EffectorOf(_additionDamageGetter, _multiplyDamageGetter, controller));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectOnProjectileDurabilityEffector) { FIELDS(_additionDurabilityGetter, _multiplyDurabilityGetter); }

void ModifierEffectOnProjectileDurabilityEffector::ExecuteEffectOnProjectile(Shot itemData, Data data,
                                                                             Controller controller) {
  itemData->AddDurabilityEffector(EffectorOf(_additionDurabilityGetter, _multiplyDurabilityGetter, controller));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectOnProjectileSpeedEffector) { FIELDS(_additionSpeedGetter, _multiplySpeedGetter); }

void ModifierEffectOnProjectileSpeedEffector::ExecuteEffectOnProjectile(Shot itemData, Data data,
                                                                        Controller controller) {
  itemData->AddSpeedEffector(EffectorOf(_additionSpeedGetter, _multiplySpeedGetter, controller));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectOnProjectileApplyTPA) {
  FIELDS(_tankProjectileAction);
  REQUIRED(_tankProjectileAction);
}

void ModifierEffectOnProjectileApplyTPA::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  itemData->ApplyTankProjectileAction(_tankProjectileAction);
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectBonusShot) {
  FIELDS(isShotOnSameLane, isShotDirectionOverride, shotOnTopChance, overrideBonusShotProjectile);
}

void ModifierEffectBonusShot::ExecuteEffect(Data data, Controller controller) {
  if (!overrideBonusShotProjectile) return;
  int lane = RandomLane();
  if (controller->IsPlayer() && !isShotDirectionOverride) lane = TankData::GetTankAllyAimUpVar()->Value() ? 0 : 1;
  Fire(*controller, overrideBonusShotProjectile, lane);
  controller->OnModEffectActivated(data);
}

void ModifierEffectBonusShot::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  if (controller->IsEffectTooOften(data, this, kBonusShotsAFrame)) return Logger::Log(Name() + " too oftern!");
  controller->NotifyEffectActivated(data, this);
  int lane = itemData->StartDirection;
  if (isShotDirectionOverride)
    lane = RandomLane();
  else if (!isShotOnSameLane)
    lane = lane == 0 ? 1 : 0;
  controller->OnModEffectActivated(data);
  Fire(*controller, overrideBonusShotProjectile ? overrideBonusShotProjectile : itemData->initialData, lane);
}

int ModifierEffectBonusShot::RandomLane() const { return Random::Current().Unit() <= shotOnTopChance ? 1 : 0; }

DESCRIBE(ModifierEffectLimitShot) { FIELDS(_limit); }

void ModifierEffectLimitShot::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  if (CountShotsInFlight(*controller, controller->IsPlayer(), !controller->IsPlayer()) <= _limit) return;
  itemData->CallForceDestroy();
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectEmpowerTrashAmmo) { FIELDS(_multiplier, _addition, _hasMaxStack, _maxStackCount); }

void ModifierEffectEmpowerTrashAmmo::ExecuteEffectOnProjectile(Shot itemData, Data, Controller) {
  const std::string id = itemData->currentData->GetID();
  if (id != ModifierController::FailedItemIDOverrideVariable()->Value() &&
      id != ModifierController::FailedItemIDVariable()->Value())
    return;
  ++_stackCount;
  if (_hasMaxStack) _stackCount = Clamp(_stackCount, 0, _maxStackCount);
  const auto effector = ShotEffector(_addition, _multiplier);
  for (int i = 0; i < _stackCount; ++i) {
    itemData->AddDamageEffector(effector);
    itemData->AddDurabilityEffector(effector);
    itemData->AddSpeedEffector(effector);
  }
}

DESCRIBE(ModifierEffectShotAddDebuff) {}
DESCRIBE(ModifierEffectProjectileTypeAddDamage) {}

}  // namespace gearlock

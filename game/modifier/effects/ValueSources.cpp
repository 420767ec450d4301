/*
 * Sources of numbers for modifier effects, each read from the state of the battle when asked. They
 * keep no results, so two calls can differ as the battle goes on. Flags such as beltOnSelf or
 * isTargetSelf are relative to the controller that asks; IsPlayersSide turns them into the
 * players' side or the enemy's. Counts and whole values are returned as float, so that effects can
 * use all sources alike.
 */
#include "game/modifier/effects/ValueSources.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierController.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

// With both flags set every live, visible shot counts; with neither the result is 0. Dead shots
// are left out even while the list still holds them.
int CountShotsInFlight(const ModifierController& controller, bool own, bool opposing) {
  int count = 0;
  for (const Ref<TankProjectileMidAirView>& shot : VariableGetter::GetOnAirProjectiles()->projectiles()) {
    // Both sides are covered by one comparison: a shot is the controller's own if it is not from
    // the enemy and the controller is the player's, or if it is from the enemy and the controller
    // is not.
    const bool isOwn = shot->isFromEnemy != controller.IsPlayer();
    const bool isShot = !shot->IsDead() && !shot->data->GetIsInfoHidden();  // a tailwind is none
    if (isShot && (isOwn ? own : opposing)) ++count;
  }
  return count;
}

DESCRIBE(ModifierEffectFloatValueCraftComboCount) {}

float ModifierEffectFloatValueCraftComboCount::GetValue(Controller controller) const {
  return controller->IsPlayer() ? static_cast<float>(ComboExtension::GetComboCountVariable()->Value()) : 0;
}

DESCRIBE(ModifierEffectFloatValueMoneyOwned) {}

float ModifierEffectFloatValueMoneyOwned::GetValue(Controller controller) const {
  return controller->IsPlayer() ? static_cast<float>(MoneyRegulator::GetMoneyVariable()->Value()) : 100;
}

DESCRIBE(ModifierEffectFloatValueMonsterCount) {}

float ModifierEffectFloatValueMonsterCount::GetValue(Controller) const {
  return static_cast<float>(GlobalConstant::instance()->activeEnemySet->items.Count());
}

DESCRIBE(ModifierEffectFloatValueScrapCount) {}

float ModifierEffectFloatValueScrapCount::GetValue(Controller) const {
  return static_cast<float>(ProjectileScrapSet::Variable()->ScrapCount());
}

DESCRIBE(ModifierEffectFloatValueConveyorBeltCount) { FIELDS(beltOnSelf, countBroken, countWarning); }

float ModifierEffectFloatValueConveyorBeltCount::GetValue(Controller controller) const {
  // Only the players' belts are counted. An enemy controller therefore gets 0 with beltOnSelf, and
  // the players' belts without it.
  if (!controller->IsPlayersSide(beltOnSelf)) return 0;
  const Ref<ConveyorBeltSet> belts = VariableGetter::GetAllConveyorBeltSet();
  // countWarning matters only together with countBroken; the count of all belts ignores it.
  return static_cast<float>(countBroken ? belts->GetAllBrokenConveyor(countWarning).Count() : belts->Items().Count());
}

DESCRIBE(ModifierEffectFloatValueProjectileOnAirCount) { FIELDS(countOwnProjectile, countOpposingProjectiles); }

float ModifierEffectFloatValueProjectileOnAirCount::GetValue(Controller controller) const {
  return static_cast<float>(CountShotsInFlight(*controller, countOwnProjectile, countOpposingProjectiles));
}

DESCRIBE(ModifierEffectFloatValueTankArmor) { FIELDS(isGetOwnTankArmor); }

float ModifierEffectFloatValueTankArmor::GetValue(Controller controller) const {
  return static_cast<float>(controller->TankArmor(isGetOwnTankArmor)->Value());
}

DESCRIBE(ModifierEffectFloatValueTankHealth) { FIELDS(isGetOwnTankHealth, getAbsoluteValue, isCalculateMissing); }

float ModifierEffectFloatValueTankHealth::GetValue(Controller controller) const {
  const auto health = static_cast<float>(controller->TankHealth(isGetOwnTankHealth)->Value());
  const auto max = static_cast<float>(controller->TankMaxHealth(isGetOwnTankHealth)->Value());
  // With 30 of 120 health the absolute value is 30, or 90 if the missing part is wanted. As shares
  // these are 0.25 and 0.75.
  if (getAbsoluteValue) return isCalculateMissing ? max - health : health;
  // Keeps the division below from a maximum of 0. The missing share is 0 too in that case, not 1.
  if (max < 1) return 0;
  return isCalculateMissing ? 1 - health / max : health / max;
}

DESCRIBE(ModifierEffectTankAimDirectionGetter) {
  FIELDS(isUpEqual1, isTankAimUpVariable);
  // GetValue reads the variable without a null check, so the asset has to name one.
  REQUIRED(isTankAimUpVariable);
}

float ModifierEffectTankAimDirectionGetter::GetValue(Controller controller) const {
  // isUpEqual1 is the state that counts as 1: if it is false, the source gives 1 while the
  // variable is false. A controller that is not the player's gets 0 either way.
  return controller->IsPlayer() && isTankAimUpVariable->Value() == isUpEqual1 ? 1 : 0;
}

DESCRIBE(ModifierEffectTankHasDebuff) { FIELDS(isTargetSelf, tankBuffApplied); }

// The side is worked out for each call, so one asset can serve controllers of both sides.
float ModifierEffectTankHasDebuff::GetValue(Controller controller) const {
  return static_cast<float>(
      TankBuffController::IsBuffApplied(tankBuffApplied, controller->IsPlayersSide(isTargetSelf)));
}

DESCRIBE(ModifierEffectFloatValueBuffDebuff) { FIELDS(_isValueFromSelf, isValueMultiplied, _variableName); }

// Looks up the effects by a name that includes the side, then multiplies or adds up their values.
// The battle effects must exist by then; only InfoBox copes without them.
float ModifierEffectFloatValueBuffDebuff::GetValue(Ref<ModifierController> controller) const {
  const std::string name = EffectName(controller->IsPlayersSide(_isValueFromSelf));
  const Ref<BattleEffectVariable> effects = BattleEffectVariable::Get();
  return static_cast<float>(isValueMultiplied ? effects->GetValueProduct(name) : effects->GetValueSum(name));
}

// There is no controller to ask here, so the own side is taken to be the players'. For an enemy's
// modifier GetValue reads the other name.
std::string ModifierEffectFloatValueBuffDebuff::InfoBox() const {
  const Ref<BattleEffectVariable> effects = BattleEffectVariable::Get();
  return effects ? effects->GetInfo(EffectName(_isValueFromSelf)) : "info not available";
}

// A pattern of Damage{0} gives DamageAlly for the players and DamageEnemy for the enemy. Effects
// have to be registered under exactly these names to be found.
std::string ModifierEffectFloatValueBuffDebuff::EffectName(bool ofPlayers) const {
  return FormatPattern(_variableName, ofPlayers ? "Ally" : "Enemy");
}

}  // namespace gearlock

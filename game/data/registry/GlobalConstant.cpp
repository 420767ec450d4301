/*
 * Describes the game's shared tuning to the engine and derives a few values from it. The spawn
 * limit comes from a curve read at the current crew size, and the two prices come from the tier
 * lists. These are worked out anew at each call, so edits to the curve or the tiers take effect at
 * once.
 */
#include "game/data/registry/GlobalConstant.h"

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/rules/GameplayEventValueGetter.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/gameplay/grab/GrabableType.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/stage/GameStageData.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

namespace {

// Serves both the projectile and the modifier tiers. A tier type needs a DiscardCost of type int,
// since std::max takes two arguments of the same type.
template <class Tier>
int HighestDiscardCost(const List<Tier>& tiers) {
  // Starting from 0 makes an empty list cost 0. Costs of 5, 12 and 8 give 12, whatever their
  // order.
  int highest = 0;
  for (const Tier& tier : tiers) highest = std::max(highest, tier.DiscardCost);
  return highest;
}

}  // namespace

// The groups follow the sections of the header. A field that is renamed or removed there must be
// changed here as well.
DESCRIBE(GlobalConstant) {
  FIELDS(MaxPlayer, gridSize, isDiagonalGrid, targetGroupCharacterOffset);
  // The default knockbackAngleRoundTo of 45 degrees divides a full turn into 360 / 45 = 8
  // directions.
  FIELDS(grabableTypeScrap, grabableTypeConveyor, grabableOnGroudSet, grabableActiveSet, itemCorrectingHVelocity,
         itemCorrectingVVelocity, parabolicTossMaxHSpeed, delayedReflectionColliderEnable, knockbackDirectionRounded,
         knockbackAngleRoundTo, defaultKnockbackToActorPercentage, defaultKnockbackDamping,
         defaultKnockbackMinVelocityReduction);
  // The toss curve gives a share of itemResTossHeight, so at that field's default of 0 the curve
  // adds no height.
  FIELDS(projectilePrefabOnTank, projectileTrashData, trashCreatedEvent, itemResActiveSet, itemResInactiveSet,
         maxItemOnQueue, maxConcurrentSpawnedItem, itemResourceSpawnDuration, itemResourceFallDuration,
         itemResTossCurve, itemResAbsorbedCurve, itemResTossHeight);
  FIELDS(conveyorBeltSetAll, conveyorBeltSetAllGrounded, conveyorBeltSetGrabableGrounded, conveyorBeltSetStaticGrounded,
         tankEnvironmentSet, maxConcurrentConveyorBelt, portalBrokenDelay, portalBrokenDuration);
  // distanceBetweenTank and maxTankProjectileHeight are used as divisors, so neither may be set to
  // 0.
  FIELDS(projectilePrefabOnMidAir, midAirDefaultItemCollision, tpMidAirSet, tpMidAirEnemySet, tpMidAirAllySet,
         distanceBetweenTank, maxTankProjectileHeight, midAirReflectingSpeed, tankLowHealthPercentage,
         TankWeaknessBonusDamagePercentage, TankResistanceDamageMultiplier, BonusMoneyPerProjectileRemaining,
         TankAcceleration, TankMaxSpeed, DecelerationDistance);
  FIELDS(AllySpeedModifier, EnemySpeedModifier, AllyDamageModifier, EnemyDamageModifier);
  FIELDS(ModifierTiersData, ProjectileTierDatas, ProjectileDamageCurve, ProjectileSpeedCurve, ProjectileDurabilityCurve,
         ProjectileDamageValueMultiplier, ProjectileSpeedValueMultiplier, ProjectileDurabilityValueMultiplier,
         MultiplicationRatioDurabilityWithSpeed, MultiplicationRatioDamageWithDurabilityAndSpeed,
         FinalProjectileAttributeMultiplier);
  FIELDS(activeEnemySet, eventEnemySpawned, eventEnemyDead, enemySpawnParticleTrail, enemySpawnIndicator,
         enemyDeadPoofVFX, enemyMaximumSpawnedPerPlayer, enemyPoolSize, enemySpawningTime, enemySpawningDelayPerMonster,
         attackTicketRefreshTime, bossEnemyValueMultiplier, startingArenaWave, isEnemyStaggerable);
  FIELDS(stageDataActivated, stageDataDeactivated, stageActivated, stageDeactivated, StageModifierGetter,
         replacerAllSet, replacerInteractibleSet, replacerNonInteractibleSet, tileTypePossibleConvPos,
         LimiterOnNewModifier, stageCountBeforeBoss);
  FIELDS(WorldIntersectionLength, WorldIntersectionHalfWidth, WorldGetMissionItemRoadLength,
         WorldGetMissionAverageXOffset, WorldGetMissionItemEmptyLength, worldState, HardEnemyAura, mechanicEventName,
         CoinBonusForAngryTank);
  // The discount is the share that is left to pay: 0.8 turns a price of 100 into 80, and the
  // default of 0 would leave nothing to pay.
  FIELDS(MerchantDiscountPercentage, DiscardMinProjectile, HealPrice, HealPercentage, FreeHealPercentage);
  FIELDS(minAgentAirHorizontalSpeed, minObjectAirHorizontalSpeed, isPauseEnabled, commandStartCutsceneTrigger,
         projectileDraftEventName, projectileRadius, ParryTime, itemStartDetectionHeightOnFall, beltSpeedBoostDuration,
         beltSpeedBoostCooldown, parabolicTossMinDuration, enemyTankHealth, enemySpawnPoof, isMixerMandatory,
         VoteDefaultTime, VotingDefaultTime, ShowResultTime);
  FIELDS(WorldSectionLength, BadModifierChance, MerchantMarkupPercentage);
}

// The curve's value is the limit for the whole crew and isn't multiplied by its size. If the curve
// gives 2.6 for three players, the limit is 3 enemies.
int GlobalConstant::enemyMaximumSpawned() const {
  return RoundToInt(enemyMaximumSpawnedPerPlayer.Evaluate(CrewSize()));
}

// One flat price for every projectile: the tier of the discarded one plays no part.
int GlobalConstant::DiscardPrice() const { return HighestDiscardCost(ProjectileTierDatas); }

// Flat as well, but taken from the modifier tiers, so changing projectile tiers leaves it alone.
int GlobalConstant::RemoveCursePrice() const { return HighestDiscardCost(ModifierTiersData); }

}  // namespace gearlock

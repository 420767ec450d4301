#pragma once
#include "engine/math/Curve.h"
#include "game/core/AssetPath.h"
#include "game/data/definitions/ModifierTierData.h"
#include "game/data/definitions/ProjectileTierData.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

class ConveyorBeltSet;
class EnemySet;
class GameEvent;
class GameEventGameObject;
class GameEventStage;
class GameEventStageData;
class GameEventString;
class GameStageTileType;
class GameplayEventValueGetter;
class GrabableSet;
class GrabableType;
class ItemResourceData;
class ItemResourceSet;
class PrefabReplacerSet;
class TankEnvironmentSet;
class TankProjectileMidAirSet;

/// The tuning of the whole game, with the sets, channels and templates that everything shares. Times are in seconds,
/// "percentages" are shares of 1.
class GlobalConstant : public DataAsset {
  ENGINE_CLASS(GlobalConstant, DataAsset)

 public:
  ASSET(GlobalConstant, instance, "/GlobalConstant");

  static constexpr float LOADOUT_ADDING_ANIMATION_DURATION = 0.5f;
  static constexpr float LOADOUT_REMOVING_ANIMATION_DURATION = 0.5f;

  /// For the players who have joined.
  int enemyMaximumSpawned() const;
  /// The highest discard cost of any projectile tier.
  int DiscardPrice() const;
  /// The highest discard cost of any modifier tier.
  int RemoveCursePrice() const;

  // Players and the floor.
  int MaxPlayer = 4;
  float gridSize = 2;  // edge of a floor cell
  bool isDiagonalGrid = false;
  float targetGroupCharacterOffset = -7;

  // Grabbing, tossing and knockback.
  Ref<GrabableType> grabableTypeScrap, grabableTypeConveyor;
  Ref<GrabableSet> grabableOnGroudSet, grabableActiveSet;
  float itemCorrectingHVelocity = 10;
  float itemCorrectingVVelocity = 6;
  float parabolicTossMaxHSpeed = 10;
  float delayedReflectionColliderEnable = 0.4f;
  bool knockbackDirectionRounded = true;
  int knockbackAngleRoundTo = 45;  // degrees
  float defaultKnockbackToActorPercentage = 0.2f;
  float defaultKnockbackDamping = 0.1f;
  float defaultKnockbackMinVelocityReduction = 0.01f;

  // Projectiles inside the tank.
  Ref<SceneObject> projectilePrefabOnTank;
  Ref<ItemResourceData> projectileTrashData;  // dispensed when no recipe fits
  Ref<GameEvent> trashCreatedEvent;
  Ref<ItemResourceSet> itemResActiveSet, itemResInactiveSet;
  int maxItemOnQueue = 3;
  int maxConcurrentSpawnedItem = 10;
  float itemResourceSpawnDuration = 0.3f;
  float itemResourceFallDuration = 1;
  Curve itemResTossCurve;      // share of the height over the share of the way
  Curve itemResAbsorbedCurve;  // scale while it shrinks
  float itemResTossHeight = 0;

  // Belts and machines.
  Ref<ConveyorBeltSet> conveyorBeltSetAll, conveyorBeltSetAllGrounded;
  Ref<ConveyorBeltSet> conveyorBeltSetGrabableGrounded, conveyorBeltSetStaticGrounded;
  Ref<TankEnvironmentSet> tankEnvironmentSet;
  int maxConcurrentConveyorBelt = 20;
  float portalBrokenDelay = 20;
  float portalBrokenDuration = 20;

  // The battle between the tanks.
  Ref<SceneObject> projectilePrefabOnMidAir;
  Ref<SceneObject> midAirDefaultItemCollision;  // effect of a hit on a tank
  Ref<TankProjectileMidAirSet> tpMidAirSet, tpMidAirEnemySet, tpMidAirAllySet;
  float distanceBetweenTank = 3;      // divides a projectile's horizontal velocity
  float maxTankProjectileHeight = 2;  // divides its vertical one
  float midAirReflectingSpeed = 2;
  float tankLowHealthPercentage = 0.35f;
  float TankWeaknessBonusDamagePercentage = 1;
  float TankResistanceDamageMultiplier = 0.5f;
  int BonusMoneyPerProjectileRemaining = 2;
  float TankAcceleration = 10;
  float TankMaxSpeed = 40;
  float DecelerationDistance = 0.75f;

  // These four are written by the battle while it runs.
  float AllySpeedModifier = 1, EnemySpeedModifier = 1;
  float AllyDamageModifier = 1, EnemyDamageModifier = 1;

  // What projectiles and modifiers are worth.
  List<ModifierTierData> ModifierTiersData;
  List<ProjectileTierData> ProjectileTierDatas;
  Curve ProjectileDamageCurve, ProjectileSpeedCurve, ProjectileDurabilityCurve;
  float ProjectileDamageValueMultiplier = 0;
  float ProjectileSpeedValueMultiplier = 0;
  float ProjectileDurabilityValueMultiplier = 0;
  float MultiplicationRatioDurabilityWithSpeed = 0.5f;  // 0 adds the two scores, 1 multiplies them
  float MultiplicationRatioDamageWithDurabilityAndSpeed = 0.5f;
  float FinalProjectileAttributeMultiplier = 1;

  // Enemies aboard.
  Ref<EnemySet> activeEnemySet;
  Ref<GameEventGameObject> eventEnemySpawned, eventEnemyDead;
  Ref<SceneObject> enemySpawnParticleTrail, enemySpawnIndicator;
  Ref<ParticleSystem> enemyDeadPoofVFX;
  Curve enemyMaximumSpawnedPerPlayer;
  int enemyPoolSize = 5;  // of each kind
  float enemySpawningTime = 3;
  float enemySpawningDelayPerMonster = 0.3f;
  float attackTicketRefreshTime = 0.2f;
  float bossEnemyValueMultiplier = 0;
  int startingArenaWave = 0;
  bool isEnemyStaggerable = false;

  // Stages.
  Ref<GameEventStageData> stageDataActivated, stageDataDeactivated;
  Ref<GameEventStage> stageActivated, stageDeactivated;
  Ref<GameplayEventValueGetter> StageModifierGetter;
  Ref<PrefabReplacerSet> replacerAllSet, replacerInteractibleSet, replacerNonInteractibleSet;
  Ref<GameStageTileType> tileTypePossibleConvPos;  // where preset belts may be scattered
  int LimiterOnNewModifier = 3;                    // caps the played-stage counts when the layouts change
  int stageCountBeforeBoss = 5;

  // The world map; lengths in cells.
  int WorldIntersectionLength = 10;
  int WorldIntersectionHalfWidth = 5;
  int WorldGetMissionItemRoadLength = 5;
  int WorldGetMissionAverageXOffset = 2;
  int WorldGetMissionItemEmptyLength = 5;
  List<std::string> worldState;          // tags that rules and decorations ask for
  List<Ref<SceneObject>> HardEnemyAura;  // by level; the last serves all higher ones
  std::string mechanicEventName;         // cutscene after a visit to a mechanic
  int CoinBonusForAngryTank = 10;

  // The merchant.
  float MerchantDiscountPercentage = 0;  // what remains of a discounted price
  int DiscardMinProjectile = 4;
  int HealPrice = 20;
  float HealPercentage = 0.05f;
  float FreeHealPercentage = 0.3f;

  // No rule depends on these at present.
  float minAgentAirHorizontalSpeed = 0, minObjectAirHorizontalSpeed = 0;
  bool isPauseEnabled = true;
  Ref<GameEventString> commandStartCutsceneTrigger;
  std::string projectileDraftEventName;
  float projectileRadius = 0.1f;
  float ParryTime = 0.15f;
  float itemStartDetectionHeightOnFall = 1;
  float beltSpeedBoostDuration = 0, beltSpeedBoostCooldown = 0;
  float parabolicTossMinDuration = 1;
  int enemyTankHealth = 25;
  Ref<ParticleSystem> enemySpawnPoof;
  bool isMixerMandatory = false;
  float VoteDefaultTime = 10, VotingDefaultTime = 20, ShowResultTime = 3;
  int WorldSectionLength = 3;
  List<float> BadModifierChance;
  float MerchantMarkupPercentage = 0;
};

}  // namespace gearlock

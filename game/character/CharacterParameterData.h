#pragma once
#include "engine/asset/Asset.h"
#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

namespace engine {
class PhysicsMaterial;
}

namespace gearlock {

class CharacterSet;
class GameEvent;

/// How heroes handle, and how everything that they throw flies. Times are seconds, speeds units a second.
class CharacterParameterData : public engine::DataAsset {
  ENGINE_CLASS(CharacterParameterData, engine::DataAsset)

 public:
  static engine::Ref<CharacterParameterData> instance();

  float jumpCustomGravity() const {
    const float half = jumpSuspendedDuration / 2;
    return (maxJumpHeight - maxGravitatedJumpHeight) * 2 / (half * half);
  }

  engine::Ref<CharacterSet> characterSet;

  // Health and mana.
  int maxCharacterHealth = 5, characterHealthOnRevive = 1;
  int characterHealthValue = 4;  // damage that takes one point of health
  bool isSkillPreppingFillMana = false;

  // Idling and channelling.
  float idleTimeBeforeDance = 3, channelingCompleteDuration = 0.59f;

  // Movement.
  float moveVelocity = 7, moveVelocityLimping = 2.5f;
  float moveAcceleration = 40, slipperyAcceleration = 15;
  float firstStepAngleTolerance = 0.1f, velocityHardLimit = 20, moveStartDuration = 0.35f;
  float ignoredInput = 0.8f;  // the stick's dead zone, on each axis
  bool isSkiddingShown = true;
  engine::Ref<engine::PhysicsMaterial> defaultCharPhysicMaterial;

  // Added to what the camera sees, for how far two heroes may part.
  float cameraCharacterBoundOffsetY = 24.5f, cameraCharacterBoundOffsetX = -4;

  // Dodge.
  float dodgeVelocity = 25;

  // Slam and stomp.
  bool isStompBouncing = true;
  float stompBounceSpeed = 10;
  float stompGroundCheckYAdd = 0.8f, stompGroundCheckYDown = 0.3f;
  float stompBounceHVelocityMultiplier = 0.3f;
  int stompDamage = 6;
  float stompKnockback = 20, stompRadius = 3;

  // Jump and drop.
  float jumpVSpeed = 30, jumpHSpeed = 20;
  float maxJumpHeight = 5, jumpTotalDuration = 0.9f;
  float maxGravitatedJumpHeight = 3.5f, jumpSuspendedDuration = 1;
  engine::Curve jumpCurve;
  float landingDuration = 0.5f;

  // Helping hand.
  float helpingHandEnteringBounceVSpeed = 10;
  float helpingHandAnticipationDuration = 0.166f;

  // Carry, drop and throw.
  float snapDropDistance = 1.2f;
  float dropItemHorizontalSpeed = 4, dropItemVerticalSpeed = 2, dropItemFailDuration = 0.483f;
  float itemDroppingDuration = 0.3f, itemDroppingRecoveryDuration = 0.3f;
  float grabbingActionDuration = 0.3f, grabbingAnticipationDuration = 0.2f, grabbingRecoveryDuration = 0.3f;
  float itemLiftingDuration = 0.3f;
  float itemThrowAnticipationDuration = 0.067f, itemThrowRecoveryDuration = 0.35f;
  int thrownItemDamage = 20;
  float thrownItemKnockback = 1, thrownItemYPosition = 2;
  int defaultThrowDistance = 6;  // cells

  // Half sizes of the boxes in which a hero looks for things.
  engine::Vector3 frontColliderBounds{0.68f, 3, 0.35f}, nearbyColliderBounds{0.9f, 0.9f, 0.35f};

  float fireballHomingMaximumAngle = 10, fireballHomingMaximumDistance = 30;

  // Combat.
  float staggerDuration = 0.5f, reviveTimer = 10;
  float iFrameAttackedDuration = 1.3f, iFrameBlinkAnimationSpeed = 2, iFramePostRevive = 0.5f, hitstopDuration = 0.08f;
  engine::Ref<GameEvent> eventPlayerDead;

  // Knockback.
  float knockbackDamagingMinSpeed = 1.5f, knockbackDamageCheckDelay = 0.1f, knockbackDamping = 0.5f;
  float knockbackVelocityMinimum = 0.1f;

  // No rule depends on these at present.
  int maxCharacterManaSlot = 3, characterManaOnRevive = 0, manaPerSlot = 10, thrownItemSelfDamage = 1;
  float skillPrepManaRegen = 10, checkPointHealthRegenSpeed = 0.1f, checkPointManaRegenSpeed = 0.05f,
        moveVelocityCombat = 5, weaponAttackMovementDecayRate = 0.1f, charColliderRadius = 0.35f,
        iFrameDodgeDuration = 0.05f, dodgeDuration = 0.3f, dodgeRecoverDuration = 0.1f, dodgeChainTimeWindow = 0.1f,
        ledgeDodgeVelocityThreshold = 6, slamSpeed = 30, slamActionTime = 0.1f, stompSpeed = 30, maximumStompSpeed = 60,
        stompAnticipationTime = 0.1f, stompAfterShotTime = 0.3f, minHeightToStomp = 4, airborneCastCheckDistance = 0.2f,
        midAirTurnRate = 0.1f, maxDropHeight = 0.5f, dropTotalDuration = 0.1f, ledgeJumpVSpeed = 20,
        ledgeJumpDelay = 0.3f, ledgeDisplacementTolerance = 0.1f, bounceFromObjectVSpeed = 10,
        bounceFromObjectHSpeed = 30, helpingHandThrowDuration = 0.3f, helpingHandCancelDuration = 0.2f,
        throwMaxDistance = 10, itemLiftinPosTweenDuration = 0.1f, throwSpeed = 7, outOfCombatTimer = 3,
        defaultActionTime = 0.3f, reflectedAttackKnockback = 3, oneJoyHeavyChargeTime = 2,
        oneJoyDodgeInputWindow = 0.3f;
  bool isStompEnabled = true, isJumpOnSlam = true, oneJoystickInputStyle = false;
  engine::Vector3 carryingPositionOffset{0, 4, 0};
};

}  // namespace gearlock

#include "game/character/CharacterParameterData.h"

#include "engine/physics/Collider.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/CharacterSet.h"

namespace gearlock {

DESCRIBE(CharacterParameterData) {
  FIELDS(characterSet, maxCharacterHealth, maxCharacterManaSlot, characterHealthOnRevive, characterManaOnRevive,
         manaPerSlot, characterHealthValue, isSkillPreppingFillMana, skillPrepManaRegen, checkPointHealthRegenSpeed,
         checkPointManaRegenSpeed, idleTimeBeforeDance, channelingCompleteDuration);
  FIELDS(moveVelocity, moveVelocityCombat, moveVelocityLimping, moveAcceleration, slipperyAcceleration,
         firstStepAngleTolerance, velocityHardLimit, moveStartDuration, weaponAttackMovementDecayRate, ignoredInput,
         isSkiddingShown, charColliderRadius, defaultCharPhysicMaterial, cameraCharacterBoundOffsetY,
         cameraCharacterBoundOffsetX);
  FIELDS(iFrameDodgeDuration, dodgeVelocity, dodgeDuration, dodgeRecoverDuration, dodgeChainTimeWindow,
         ledgeDodgeVelocityThreshold);
  FIELDS(slamSpeed, slamActionTime, isStompEnabled, isStompBouncing, stompSpeed, stompBounceSpeed, maximumStompSpeed,
         stompGroundCheckYAdd, stompGroundCheckYDown, stompAnticipationTime, stompAfterShotTime, minHeightToStomp,
         stompBounceHVelocityMultiplier, stompDamage, stompKnockback, stompRadius);
  FIELDS(jumpVSpeed, jumpHSpeed, airborneCastCheckDistance, midAirTurnRate, maxJumpHeight, jumpTotalDuration,
         maxDropHeight, dropTotalDuration, maxGravitatedJumpHeight, jumpSuspendedDuration, jumpCurve, landingDuration,
         isJumpOnSlam, ledgeJumpVSpeed, ledgeJumpDelay, ledgeDisplacementTolerance, bounceFromObjectVSpeed,
         bounceFromObjectHSpeed);
  FIELDS(helpingHandEnteringBounceVSpeed, helpingHandThrowDuration, helpingHandAnticipationDuration,
         helpingHandCancelDuration);
  FIELDS(snapDropDistance, throwMaxDistance, dropItemHorizontalSpeed, dropItemVerticalSpeed, dropItemFailDuration,
         carryingPositionOffset, itemDroppingDuration, itemDroppingRecoveryDuration, grabbingActionDuration,
         grabbingAnticipationDuration, grabbingRecoveryDuration, itemLiftingDuration, itemLiftinPosTweenDuration,
         itemThrowAnticipationDuration, itemThrowRecoveryDuration, thrownItemSelfDamage, thrownItemDamage,
         thrownItemKnockback, thrownItemYPosition, defaultThrowDistance, throwSpeed);
  FIELDS(frontColliderBounds, nearbyColliderBounds, fireballHomingMaximumAngle, fireballHomingMaximumDistance);
  FIELDS(outOfCombatTimer, defaultActionTime, staggerDuration, reviveTimer, iFrameAttackedDuration,
         iFrameBlinkAnimationSpeed, iFramePostRevive, hitstopDuration, eventPlayerDead);
  FIELDS(knockbackDamagingMinSpeed, knockbackDamageCheckDelay, knockbackDamping, knockbackVelocityMinimum,
         reflectedAttackKnockback, oneJoystickInputStyle, oneJoyHeavyChargeTime, oneJoyDodgeInputWindow);
}

namespace {
ASSET(CharacterParameterData, Tuning, "/CharParamsMainChar");
}

Ref<CharacterParameterData> CharacterParameterData::instance() { return Tuning(); }

}  // namespace gearlock

/*
 * Deals landing damage through the item's GrabableComponent, naming itself as the source, and
 * swaps between two shadows.
 */
#include "game/gameplay/props/ThrowWeapon.h"

#include "game/gameplay/grab/GrabableComponent.h"
#include "game/presentation/effects/ObjectMaterialController.h"

namespace gearlock {

DESCRIBE(ThrowWeapon) {
  FIELDS(damage, damageType, objMaterialController, blobShadow);
  OPERATIONS(Damage, OnCarried, OnMidairStarted, OnDropped, OnMidairEnded, SetShadowOnGround);
}

void ThrowWeapon::Damage() { Find<GrabableComponent>()->ObjectDamageOnLanding(Position(), damage, this); }

// Exactly one shadow is meant at a time: the cast one when grounded, the blob otherwise. Either
// may be unset.
void ThrowWeapon::SetShadowOnGround(bool isGrounded) {
  if (objMaterialController) objMaterialController->SetShadowCasting(isGrounded);
  if (blobShadow) blobShadow->SetActive(!isGrounded);
}

}  // namespace gearlock

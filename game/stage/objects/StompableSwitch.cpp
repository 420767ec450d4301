/*
 * Keeps a button's height in step with isStompable, which is true while it is up. Damage from an
 * attacker with a stomp component and a direct stomp both end in Press, which fires onStomp once
 * for each time the button was up.
 */
#include "game/stage/objects/StompableSwitch.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "game/gameplay/damage/StompComponent.h"

namespace gearlock {

DESCRIBE(StompableSwitch) {
  FIELDS(button, onStomp, isStompable);
  REQUIRED(button);
  OPERATIONS(Press, PopOut);
}

void StompableSwitch::OnStart() {
  const Vector3 place = button->LocalPosition();
  button->SetLocalPosition({place.x, isStompable ? emergedPos : submergedPos, place.z});
}

DamageHitInfo StompableSwitch::TryGetDamaged(int, Ref<IDamageSource> attacker) {
  if (!isStompable || !attacker || !attacker->GetGameObject()->Find<StompComponent>()) return DamageHitInfo::ignored;
  return GetStomped({});
}

DamageHitInfo StompableSwitch::GetStomped(Ref<StompComponent>) {
  Press();
  return DamageHitInfo::success;
}

void StompableSwitch::Press() {
  // The flag is cleared before onStomp runs, so a listener that presses again changes nothing.
  if (!std::exchange(isStompable, false)) return;
  Tween::LocalPositionY(button, submergedPos, popDuration);
  onStomp();
}

void StompableSwitch::PopOut() {
  if (!std::exchange(isStompable, true)) Tween::LocalPositionY(button, emergedPos, popDuration);
}

}  // namespace gearlock

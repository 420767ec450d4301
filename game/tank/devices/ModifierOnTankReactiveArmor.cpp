/*
 * Flies a piece of debris to the armour, adds half the hit's damage to a shared armour variable on
 * arrival, and ends with a short pulse. Both entry points run the same routine and differ only in
 * the damage they pass.
 */
#include "game/tank/devices/ModifierOnTankReactiveArmor.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ModifierOnTankReactiveArmor) {
  FIELDS(absorbTime, absorbTransform, debriInitialPos, visual, debriParticle, allyTankArmorVariable);
  REQUIRED(absorbTransform, debriInitialPos, visual, debriParticle, allyTankArmorVariable);
  OPERATIONS(GenerateArmor, CatchDebris);
}

void ModifierOnTankReactiveArmor::GenerateArmor(Shared<ItemResourceInstanceData> itemHitting) {
  if (IsActiveAndEnabled()) StartRoutine(Absorb(itemHitting->CurrentDamage()));
}

void ModifierOnTankReactiveArmor::CatchDebris() {
  // No damage means no gain, so only the show remains.
  if (IsActiveAndEnabled()) StartRoutine(Absorb(0));
}

Routine ModifierOnTankReactiveArmor::Absorb(int damage) {
  const Ref<SceneObject> debris = Copy(debriParticle, {.parent = debriInitialPos, .active = true});
  for (float t = 0; t < 1; t += Time::Delta() / absorbTime) {
    const Vector3 from = debriInitialPos->Position();
    debris->SetPosition(from + (absorbTransform->Position() - from) * t);
    debris->SetLocalEulerAngles({0, 0, t * 180});
    co_await NextFrame();
  }
  Destroy(debris);
  // The value is read on arrival, so debris of several hits in flight adds up. The half is rounded
  // down: 5 damage gives 2, and 1 gives none.
  allyTankArmorVariable->SetValue(allyTankArmorVariable->Value() + damage / 2);

  // From 1.2 down at 2 a second, the pulse takes about 0.1 seconds.
  for (float scale = 1.2f; scale > 1; scale -= 2 * Time::Delta()) {
    visual->SetLocalScale({scale, scale, 1});
    co_await NextFrame();
  }
  visual->SetLocalScale(Vector3::One());
}

}  // namespace gearlock

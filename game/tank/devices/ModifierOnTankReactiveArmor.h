#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IntVariable;
class ItemResourceInstanceData;

/// Catches the debris of each hit on the players' tank, and turns half the damage into armour.
class ModifierOnTankReactiveArmor : public Component {
  ENGINE_CLASS(ModifierOnTankReactiveArmor, Component)

 public:
  void GenerateArmor(Shared<ItemResourceInstanceData> itemHitting);
  /// For show, on a client: the host turns it into armour.
  void CatchDebris();

 private:
  Routine Absorb(int damage);

  float absorbTime = 1;  // seconds
  Ref<SceneObject> absorbTransform, debriInitialPos;
  Ref<SceneObject> visual;  // pulses
  Ref<SceneObject> debriParticle;
  Ref<IntVariable> allyTankArmorVariable;
};

}  // namespace gearlock

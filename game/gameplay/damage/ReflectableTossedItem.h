#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PortableDamagingBody;

/// Makes an item dangerous while it falls. A helping hand sends it back to who threw it; it shatters when it lands.
class ReflectableTossedItem : public Component {
  ENGINE_CLASS(ReflectableTossedItem, Component)

 private:
  void OnStart() override;
  void Arm();
  void TossBack();
  Routine ChangeSides();
  void Shatter();

  int damage = 0;
  float knockback = 0;
  Ref<PortableDamagingBody> damagerPref;

  Ref<PortableDamagingBody> damager;
  bool _isTurningBack = false;
};

}  // namespace gearlock

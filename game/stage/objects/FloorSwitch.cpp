#include "game/stage/objects/FloorSwitch.h"

#include "engine/object/Describe.h"
#include "engine/object/LayerMask.h"
#include "engine/physics/Collider.h"
#include "game/battle/effects/SpecialEffects.h"

namespace gearlock {

DESCRIBE(FloorSwitch) { FIELDS(weaponLayers, onEnter, onExit); }

void FloorSwitch::OnTriggerEntered(Collider& other) {
  if (weaponLayers.Contains(std::string(LayerName(other.GetObject().Layer()))) || _occupants.Contains(&other)) return;
  _occupants.Add(&other);
  if (_occupants.Count() == 1) onEnter();
}

void FloorSwitch::OnTriggerLeft(Collider& other) {
  if (_occupants.Remove(&other) && _occupants.IsEmpty()) onExit();
}

/// What is picked up or destroyed on the plate never reports that it has left.
void FloorSwitch::OnUpdate() {
  const int gone =
      _occupants.RemoveWhere([](const Ref<Collider>& each) { return !each || !each->IsActiveAndEnabled(); });
  if (gone > 0 && _occupants.IsEmpty()) onExit();
}

DESCRIBE(FloorButtonAssembler) {
  REQUIRES(FloorSwitch);
  FIELDS(objButton, offLocalPos, onLocalPos);
  REQUIRED(objButton);
}

void FloorButtonAssembler::OnStart() {
  Find<FloorSwitch>()->SetOnToggleOn({this, [this] { Show(true); }});
  Find<FloorSwitch>()->SetOnToggleOff({this, [this] { Show(false); }});
}

void FloorButtonAssembler::Show(bool isPressed) {
  SpecialEffects::Pulse(Position() + Vector3::Up() * 0.3f);
  if (isPressed) SpecialEffects::Reflected(Position());
  objButton->SetLocalPosition(isPressed ? onLocalPos : offLocalPos);
}

}  // namespace gearlock

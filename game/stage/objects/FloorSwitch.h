#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A pressure plate. It reports the first who steps on it, and the last who leaves.
class FloorSwitch : public Component {
  ENGINE_CLASS(FloorSwitch, Component)

 public:
  void SetOnToggleOn(Callback<void()> action) { onEnter.AddOnce(action); }
  void SetOnToggleOff(Callback<void()> action) { onExit.AddOnce(action); }

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
  void OnUpdate() override;

  List<std::string> weaponLayers{"EnemyWeapon", "PlayerWeapon", "Default"};  // these never press it
  WiredEvent<> onEnter, onExit;

  List<Ref<Collider>> _occupants;
};

/// Moves the button of the plate beside it.
class FloorButtonAssembler : public Component {
  ENGINE_CLASS(FloorButtonAssembler, Component)

  void OnStart() override;
  void Show(bool isPressed);

  Ref<SceneObject> objButton;
  Vector3 offLocalPos, onLocalPos;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"
#include "game/gameplay/grab/IRepairable.h"

namespace engine {
class Material;
}

namespace gearlock {

class ChannelableComponent;
class GameEvent;
class TankEnvironmentObject;

/// Rust on the fitting where it stands. It does no harm of its own, and comes off by repair.
class HazardRust : public Component, public IRepairable {
  ENGINE_CLASS(HazardRust, Component)

 public:
  void AttachToEnvironmentObject(Ref<TankEnvironmentObject> fitting);
  bool IsRusting() const { return isRustActive; }

  void OnFixed(Callback<void()> onFixFinished);
  void Extenguish();
  void FinishRepair() override { Extenguish(); }
  void OnPlayerEnterFixArea(Ref<SceneObject> player);
  void OnPlayerLeaveFixArea(Ref<SceneObject> player);
  void SetOnExtinguished(Callback<void()> listener) { onExtinguished += listener; }

 private:
  void OnWake() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void SetCoat(bool isOn);

  std::string _debuffID = "Rust";
  Ref<SceneObject> effectOnExtinguished;
  Ref<Material> rustMaterialOnObject;
  Ref<GameEvent> _onFixingFinished;
  float repairTime = 1;  // seconds, whatever the difficulty
  Ref<SceneObject> _soundFixingGO;

  Ref<ChannelableComponent> channelable;
  Ref<TankEnvironmentObject> attachedObject;
  bool isRustActive = true;
  Chain<void()> onExtinguished;
};

}  // namespace gearlock

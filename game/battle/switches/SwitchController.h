#pragma once
#include "game/battle/switches/SwitchView.h"
#include "game/tank/devices/Device.h"

namespace gearlock {

/// A machine that players set off for a short advantage: ready, at work, resting, ready. It only keeps the time and
/// raises its channels, on every peer; what they do to the battle is wired in the scene.
class SwitchController : public Device {
  ENGINE_CLASS(SwitchController, Device)

 public:
  /// Also while it works.
  bool IsOnCooldown() const { return _phase != Phase::ready; }

 protected:
  /// False on a client, and while it isn't ready.
  bool TryTrigger();
  /// From the two variables of that name; either may be missing.
  static SwitchModel TimesOf(const std::string& machineName);
  static SwitchModel ScaledTimesOf(const std::string& machineName);

  virtual SwitchModel Times() const = 0;
  virtual void OnTriggered() = 0;
  virtual void OnDurationFinished() {}
  virtual void OnCooldownFinished() {}

 private:
  enum class Phase { ready, working, resting };

  void Rpc_Trigger(float duration, float cooldown);
  void FinishDuration();
  void FinishCooldown();
  /// What it has switched on doesn't outlast it.
  void OnDisabled() override { FinishCooldown(); }

  Ref<SwitchView> _view;

  Phase _phase = Phase::ready;
};

}  // namespace gearlock

#pragma once
#include "game/core/Core.h"
#include "game/gameplay/grab/IRepairable.h"

namespace gearlock {

class ChannelableComponent;

/// Active while its portal is broken. The repair goes on by itself, and much faster under a player's hands.
class PortalFixer : public Component, public IRepairable {
  ENGINE_CLASS(PortalFixer, Component)

 public:
  void Init(Callback<void()> onRepairCompleted) { _onRepairCompleted = std::move(onRepairCompleted); }
  void OnChanelling(Callback<void()> onComplete);
  /// A client's call does nothing.
  void SetRepairComplete();
  void FinishRepair() override { SetRepairComplete(); }
  void OnPlayerEnterFixArea(Ref<SceneObject> player);
  void OnPlayerLeaveFixArea(Ref<SceneObject> player);

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void Spend(float seconds);

  float fixTimeRequired = 1.5f;  // seconds, by hand

  Ref<ChannelableComponent> channelable;
  float remainingFixDuration = 1;
  bool isChanneled = false;  // from then on the progress shows
  Callback<void()> _onRepairCompleted;
};

}  // namespace gearlock

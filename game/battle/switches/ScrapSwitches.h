/*
 * Switches that players feed with scrap. Both take it only when TryTrigger accepts, and both rely
 * on the base class to call OnCooldownFinished, which opens the absorber again.
 */
#pragma once
#include "game/battle/switches/SwitchController.h"
#include "game/core/AssetPath.h"

namespace gearlock {

class FloatVariable;
class GameEvent;
class GrabableAbsorber;
class GrabableComponent;

/// Keeps a piece of scrap for its whole round, then throws it out again.
class BeltSpeedSwitchController : public SwitchController {
  ENGINE_CLASS(BeltSpeedSwitchController, SwitchController)

 public:
  void AbsorbScrap(Ref<GrabableComponent> grabable);

 private:
  // Sent after the round has started, so that peers hide the same piece.
  void Rpc_BroadcastAbsorbScrap(Ref<GrabableComponent> absorbed);
  void Rpc_ReleaseScrap();
  SwitchModel Times() const override;
  void OnTriggered() override;
  void OnDurationFinished() override;
  void OnCooldownFinished() override;

  float scrapThrowDistanceOnCooldown = 0;
  // Either may be left unset; raising is then skipped.
  Ref<GameEvent> _onActivatedEvent, _onCoolDownEvent;
  // Read at each trigger, so a change applies from the next round on.
  Ref<FloatVariable> _speedCooldown, _speedDuration;

  // Null except between absorbing and release.
  Ref<GrabableComponent> holdedGrabable;
};

/// Uses a piece of scrap up.
class MedusaPowerSwitchController : public SwitchController {
  ENGINE_CLASS(MedusaPowerSwitchController, SwitchController)

 public:
  void OnScrapEnter(Ref<GrabableComponent> enteringScrap);

 private:
  ASSET(GameEvent, ActiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_MedusaPower");
  SwitchModel Times() const override { return ScaledTimesOf("MedusaPower"); }
  void OnTriggered() override;
  void OnCooldownFinished() override;

  // Must be set, as it is used without a check.
  Ref<GrabableAbsorber> _absorber;
};

}  // namespace gearlock

/*
 * Switches that start on a blow and differ in their channels and times. The base class maps the
 * round's callbacks to SetWorking, which a subclass fills in to raise its own event.
 * ArmoredSkinSwitchController also acts when the cooldown ends, since its effect has a second
 * half.
 */
#pragma once
#include "game/battle/switches/SwitchController.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// Set off by a player's blow.
class HitSwitchController : public SwitchController {
  ENGINE_CLASS(HitSwitchController, SwitchController)

 public:
  // Does nothing on a client or during a round, as TryTrigger refuses then. It is virtual so that
  // a switch can send a client's blow elsewhere.
  virtual void OnGetHit() { TryTrigger(); }

 private:
  // Final, so that a subclass can't drop the hit event or the SetWorking(true) that goes with it.
  void OnTriggered() final;
  // Also reached when the switch is disabled at work, so a true is followed by its false.
  void OnDurationFinished() override { SetWorking(false); }
  virtual void SetWorking(bool isWorking) = 0;
};

class PowerBuffSwitchController : public HitSwitchController {
  ENGINE_CLASS(PowerBuffSwitchController, HitSwitchController)
  ASSET(GameEventBool, ActiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_PowerBuff");
  SwitchModel Times() const override { return ScaledTimesOf("EnhancedDefense"); }
  void SetWorking(bool isWorking) override;
};

class EnhancedDefenseSwitchController : public HitSwitchController {
  ENGINE_CLASS(EnhancedDefenseSwitchController, HitSwitchController)
  ASSET(GameEventBool, ActiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_EnhancedDefense");
  // Unscaled: the two variables apply as they stand.
  SwitchModel Times() const override { return TimesOf("EnhancedDefense"); }
  void SetWorking(bool isWorking) override;
};

class DodgeSwitchController : public HitSwitchController {
  ENGINE_CLASS(DodgeSwitchController, HitSwitchController)
  ASSET(GameEvent, ActiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Dodge_Ally");
  SwitchModel Times() const override { return ScaledTimesOf("Dodge"); }
  // Raises on true only; the end passes silently.
  void SetWorking(bool isWorking) override;
};

/// A blow counts also when only a client has seen it land.
class BulletTimeSwitchController : public HitSwitchController {
  ENGINE_CLASS(BulletTimeSwitchController, HitSwitchController)

 public:
  // Replaces the plain TryTrigger, which would lose a client's blow.
  void OnGetHit() override;

 private:
  ASSET(GameEventBool, ActiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_BulletTime");
  SwitchModel Times() const override { return ScaledTimesOf("BulletTime"); }
  void SetWorking(bool isWorking) override;
};

/// The tank is invulnerable while it works, and vulnerable while it rests.
class ArmoredSkinSwitchController : public HitSwitchController {
  ENGINE_CLASS(ArmoredSkinSwitchController, HitSwitchController)
  ASSET(GameEventBool, InvulnerableEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Invulnerable");
  // True from the end of the duration to the end of the cooldown.
  ASSET(GameEventBool, VulnerableEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Vulnerable");
  SwitchModel Times() const override { return TimesOf("ArmoredSkin"); }
  void SetWorking(bool isWorking) override;
  // Ends the vulnerable half; without it the tank would be told of its start but not of its end.
  void OnCooldownFinished() override;
};

}  // namespace gearlock

#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameEvent;
class ModifierOptionElementView;

/// The mechanic's offer: a repair, or more maximum health. It takes one choice each time it is opened. Guests see the
/// offer and the host's choice.
class WorldMapMechanicOptionController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapMechanicOptionController, BaseControllerScenebound)

 public:
  ENGINE_INNER_ENUM(Job, None, Repair, Upgrade);

  void Activate();
  // On a guest.
  void Watch();
  void ShowHostsChoice(Job job);

  void Deactivate() { SetActive(false); }
  void SetOnCompleteInteraction(Callback<void()> onComplete) { onCompleteInteraction = std::move(onComplete); }
  void IncreaseHealth() { Work(Job::Repair, _repairAmount, 0); }
  void UpgradeHealth() { Work(Job::Upgrade, _upgradeAmount, _upgradeAmount); }

  Callback<void(Job)> onChosen;  // None when there was nothing to repair
  Callback<void()> onCompleteInteraction;

 private:
  void ShowOffers();
  void Work(Job job, int healthGain, int maximumGain);
  Routine ShowWork(Job job);
  static void Announce(const Ref<GameEvent>& event);

  Ref<SceneObject> _choices, _guestNote;
  Ref<ModifierOptionElementView> _repairCard, _upgradeCard;
  int _repairAmount = 20, _upgradeAmount = 5;
  Ref<GameEvent> _mechanicActivityStart, _mechanicHealFinished, _mechanicUpgradeFinished, _finishInputEvent;
  Ref<SceneObject> _workEffect, _doneEffect;  // templates, shown over the screen
  bool _receiveInput = false;
};

}  // namespace gearlock

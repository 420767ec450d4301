#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameEvent;
class ModifierOptionElementView;

/// The mechanic's offer: a repair, or more maximum health. It takes one choice each time it is opened.
class WorldMapMechanicOptionController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapMechanicOptionController, BaseControllerScenebound)

 public:
  void Activate();
  void Deactivate() { SetActive(false); }
  void SetOnCompleteInteraction(Callback<void()> onComplete) { onCompleteInteraction = std::move(onComplete); }
  void IncreaseHealth() { Work(Job::Repair, _repairAmount, 0); }
  void UpgradeHealth() { Work(Job::Upgrade, _upgradeAmount, _upgradeAmount); }

  Callback<void()> onCompleteInteraction;

 private:
  enum class Job { None, Repair, Upgrade };  // None when there was nothing to repair

  void Work(Job job, int healthGain, int maximumGain);
  Routine ShowWork(Job job);

  Ref<SceneObject> _choices;
  Ref<ModifierOptionElementView> _repairCard, _upgradeCard;
  int _repairAmount = 20, _upgradeAmount = 5;
  Ref<GameEvent> _mechanicActivityStart, _mechanicHealFinished, _mechanicUpgradeFinished, _finishInputEvent;
  Ref<SceneObject> _workEffect, _doneEffect;  // templates, shown over the screen
  bool _receiveInput = false;
};

}  // namespace gearlock

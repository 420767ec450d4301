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
  void IncreaseHealth() { Work(_repairAmount, 0); }
  void UpgradeHealth() { Work(_upgradeAmount, _upgradeAmount); }

  Callback<void()> onCompleteInteraction;

 private:
  void Work(int healthGain, int maximumGain);
  Routine ShowWork(bool hasChanged, bool isUpgrade);

  Ref<SceneObject> _choices;
  Ref<ModifierOptionElementView> _repairCard, _upgradeCard;
  int _repairAmount = 20, _upgradeAmount = 5;
  Ref<GameEvent> _mechanicActivityStart, _mechanicHealFinished, _mechanicUpgradeFinished, _finishInputEvent;
  Ref<SceneObject> _workEffect, _doneEffect;  // templates, shown over the screen
  bool _receiveInput = false;
};

}  // namespace gearlock

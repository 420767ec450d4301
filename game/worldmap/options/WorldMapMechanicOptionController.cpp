/*
 * Runs one visit to the mechanic, from the offer to the callback that ends it. Activate fills both
 * cards and opens the input; a card leads through IncreaseHealth or UpgradeHealth to Work. Work
 * changes the shared health values at once, and ShowWork then plays the matching effects over
 * time, closes the panel and reports the end.
 */
#include "game/worldmap/options/WorldMapMechanicOptionController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/presentation/effects/VFXOverlay.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/worldmap/view/ModifierOptionElementView.h"

namespace gearlock {

DESCRIBE(WorldMapMechanicOptionController) {
  FIELDS(_choices, _repairCard, _upgradeCard, _repairAmount, _upgradeAmount, _mechanicActivityStart,
         _mechanicHealFinished, _mechanicUpgradeFinished, _finishInputEvent, _workEffect, _doneEffect);
  REQUIRED(_choices, _repairCard, _upgradeCard);
  OPERATIONS(Activate, Deactivate, IncreaseHealth, UpgradeHealth);
}

// The id is the stem of two text keys, such as Modifier_TankRepair-name and
// Modifier_TankRepair-desc. The amount is filled into the description's pattern, so the card shows
// the number that is really applied.
static void Offer(ModifierOptionElementView& card, const std::string& id, int amount, const std::string& icon,
                  Callback<void()> action) {
  card.SetupView(GameTextManager::GetText(id + "-name"), FormatPattern(GameTextManager::GetText(id + "-desc"), amount),
                 icon, "Atlas_World_Icon");
  card.SetupEvent(std::move(action));
}

static void ShowEffect(const Ref<SceneObject>& effect) {
  if (effect) VFXOverlay::SpawnEffect(effect, {0.5f, 0.75f});
}

void WorldMapMechanicOptionController::Activate() {
  SetActive(true);
  _choices->SetActive(true);
  Offer(*_repairCard, "Modifier_TankRepair", _repairAmount, "icon-heart", {this, &Self::IncreaseHealth});
  Offer(*_upgradeCard, "Modifier_TankUpgrade", _upgradeAmount, "icon-upgrade", {this, &Self::UpgradeHealth});
  _repairCard->Select();
  _receiveInput = true;
}

void WorldMapMechanicOptionController::Work(Job job, int healthGain, int maximumGain) {
  // Reads the flag and clears it in one go, so a second press during the effects changes nothing.
  if (!std::exchange(_receiveInput, false)) return;
  _choices->SetActive(false);
  IntVariable &health = *TankData::GetTankHealth(false), &maximum = *TankData::GetTankMaxHealth(false);
  const int before = health.Value();
  // The maximum has to rise before the clamp. At 100 of 100, an upgrade by 5 gives 105 of 105; in
  // the other order health would stay at 100. A repair by 20 at 90 of 100 stops at 100.
  maximum.SetValue(maximum.Value() + maximumGain);
  health.SetValue(Clamp(before + healthGain, 0, maximum.Value()));
  // A repair at full health changes nothing and is shown as None, without effects.
  StartRoutine(ShowWork(health.Value() != before ? job : Job::None));
}

Routine WorldMapMechanicOptionController::ShowWork(Job job) {
  if (job != Job::None) {
    RaiseIfSet(_mechanicActivityStart);
    ShowEffect(_workEffect);
    co_await Seconds(1);
    ShowEffect(_doneEffect);
    RaiseIfSet(job == Job::Upgrade ? _mechanicUpgradeFinished : _mechanicHealFinished);
  }
  // A job takes two seconds in all, one before the done effect and one after; None waits only 0.2
  // seconds.
  co_await Seconds(job != Job::None ? 1 : 0.2f);
  // Closing comes first, so a listener that opens the panel again does not have it closed straight
  // after.
  Deactivate();
  RaiseIfSet(_finishInputEvent);
  onCompleteInteraction();
}

}  // namespace gearlock

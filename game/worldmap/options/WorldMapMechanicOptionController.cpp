#include "game/worldmap/options/WorldMapMechanicOptionController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/presentation/effects/VFXOverlay.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/worldmap/view/ModifierOptionElementView.h"

namespace gearlock {

DESCRIBE(WorldMapMechanicOptionController) {
  FIELDS(_choices, _repairCard, _upgradeCard, _guestNote, _repairAmount, _upgradeAmount, _mechanicActivityStart,
         _mechanicHealFinished, _mechanicUpgradeFinished, _finishInputEvent, _workEffect, _doneEffect);
  REQUIRED(_choices, _repairCard, _upgradeCard, _guestNote);
  OPERATIONS(Activate, Deactivate, IncreaseHealth, UpgradeHealth);
}

static void Offer(ModifierOptionElementView& card, const std::string& id, int amount, const std::string& icon,
                  Callback<void()> action, bool isWaste = false) {
  card.SetupView(GameTextManager::GetText(id + "-name"), FormatPattern(GameTextManager::GetText(id + "-desc"), amount),
                 icon, "Atlas_World_Icon");
  card.SetupEvent(std::move(action), isWaste);
}

static void ShowEffect(const Ref<SceneObject>& effect) {
  if (effect) VFXOverlay::SpawnEffect(effect, {0.5f, 0.75f});
}

static bool IsTankWhole() {
  return TankData::GetTankHealth(false)->Value() >= TankData::GetTankMaxHealth(false)->Value();
}

void WorldMapMechanicOptionController::Activate() {
  ShowOffers();
  (IsTankWhole() ? _upgradeCard : _repairCard)->Select();
  _receiveInput = true;
}

void WorldMapMechanicOptionController::ShowOffers() {
  SetActive(true);
  _choices->SetActive(true);
  Offer(*_repairCard, "Modifier_TankRepair", _repairAmount, "icon-heart", {this, &Self::IncreaseHealth}, IsTankWhole());
  Offer(*_upgradeCard, "Modifier_TankUpgrade", _upgradeAmount, "icon-upgrade", {this, &Self::UpgradeHealth});
}

void WorldMapMechanicOptionController::Work(Job job, int healthGain, int maximumGain) {
  if (!std::exchange(_receiveInput, false)) return;
  _choices->SetActive(false);
  IntVariable &health = *TankData::GetTankHealth(false), &maximum = *TankData::GetTankMaxHealth(false);
  const int before = health.Value();
  maximum.SetValue(maximum.Value() + maximumGain);
  health.SetValue(Clamp(before + healthGain, 0, maximum.Value()));
  const Job done = health.Value() != before ? job : Job::None;
  onChosen(done);
  StartRoutine(ShowWork(done));
}

void WorldMapMechanicOptionController::Watch() {
  ShowOffers();
  _guestNote->SetActive(true);
  Find<CanvasGroup>()->SetInteractable(false);
}

void WorldMapMechanicOptionController::ShowHostsChoice(Job job) {
  _guestNote->SetActive(false);
  _repairCard->SetActive(job == Job::Repair);
  _upgradeCard->SetActive(job == Job::Upgrade);
  StartRoutine(ShowWork(job));
}

Routine WorldMapMechanicOptionController::ShowWork(Job job) {
  if (job != Job::None) {
    Announce(_mechanicActivityStart);
    ShowEffect(_workEffect);
    co_await Seconds(1);
    ShowEffect(_doneEffect);
    Announce(job == Job::Upgrade ? _mechanicUpgradeFinished : _mechanicHealFinished);
  }
  co_await Seconds(job != Job::None ? 1 : 0.2f);
  Deactivate();
  Announce(_finishInputEvent);
  onCompleteInteraction();
}

/// Guests hear the host's.
void WorldMapMechanicOptionController::Announce(const Ref<GameEvent>& event) {
  if (!Role::IsClient()) RaiseIfSet(event);
}

}  // namespace gearlock

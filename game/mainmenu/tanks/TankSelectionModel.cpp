/*
 * Decides which tanks can be chosen for the mission and carries the choice to the rest of the
 * game. The constructor either forces one tank or lists the options and starts at the remembered
 * one. Hovering moves the cursor, selecting publishes the tank and tells the listeners, and
 * Confirm publishes once more and takes free relics out of the basket. The name of the selected
 * tank lives in a shared variable, so it outlasts the model.
 */
#include "game/mainmenu/tanks/TankSelectionModel.h"

#include <algorithm>

#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

static StringVariable& SelectedName() { return *TankData::GetCurrentlySelectedTankNameVariable(); }

TankSelectionModel::TankSelectionModel(const Ref<ScriptableRules>& unlockModShopRule)
    : BuyModUnlocked(!unlockModShopRule || GameplayEvent::IsMatch(unlockModShopRule->Requirements())) {
  const std::string forced = MissionData::Current().ForcedTank();
  if (!forced.empty()) {
    Force(forced);
    return;
  }
  ListOptions();
  // Owned tanks are sorted to the front, so an owned one at index 1 means that there are at least
  // two and thus a choice.
  const auto isOwned = [&](int index) { return index < MaxTankOption() && TankOptions[index].Discovered; };
  if (!isOwned(1)) {
    Force(isOwned(0) ? TankOptions[0].TankID : TankVariable::DefaultTankID);
    return;
  }
  const auto isSelected = [](const TankSelectionData& option) {
    return option.Discovered && option.TankID == SelectedName().Value();
  };
  // A remembered tank that isn't owned or listed gives a negative index, which max turns into 0,
  // the first owned tank.
  CurrentTankIdx = SelectedTank = std::max(TankOptions.FindIndex(isSelected), 0);
  SelectedName().SetValue(TankOptions[CurrentTankIdx].TankID);
}

void TankSelectionModel::ListOptions() {
  const Ref<SaveGameTankDiscoveryVariable> discovery = SaveGameTankDiscoveryVariable::Get();
  const List<std::string> owned = discovery->GetTankList(true);
  const Map<std::string, int> parts = discovery->GetDictionaryTankNameToPartCount();
  for (const Ref<TankVariable>& tank : TankVariableDatabase::instance()->AllUnlockableTanks())
    if (tank)
      TankOptions.Add({tank->GetID(), owned.Contains(tank->GetID()), parts.Get(tank->GetID()), tank->TankDatabaseID()});
  // Owned tanks come first, then the lower DatabaseID: owned 7, unowned 2 and owned 3 become 3, 7,
  // 2.
  TankOptions.Sort([](const TankSelectionData& a, const TankSelectionData& b) {
    return a.Discovered != b.Discovered ? a.Discovered : a.DatabaseID < b.DatabaseID;
  });
}

void TankSelectionModel::Force(const std::string& tankID) {
  // CurrentTankIdx stays at -1 and the list may be empty, which is why GetHoveredTank reads the
  // selected tank instead.
  IsUsedTankForced = true;
  SelectedName().SetValue(TankVariable::Get(tankID) ? tankID : TankVariable::DefaultTankID);
}

Ref<TankVariable> TankSelectionModel::GetSelectedTank() { return VariableGetter::GetTankSelectionCurrent(); }

Ref<TankVariable> TankSelectionModel::GetTank(int index) const {
  return index >= 0 && index < MaxTankOption() ? TankVariable::Get(TankOptions[index].TankID) : nullptr;
}

Ref<TankVariable> TankSelectionModel::GetHoveredTank() const {
  return IsUsedTankForced ? GetSelectedTank() : GetTank(CurrentTankIdx);
}

void TankSelectionModel::HoverTankSelection(int index) {
  CurrentTankIdx = index;
  // An unowned tank moves the cursor without a call, so listeners stay with the last owned one.
  if (TankOptions[index].Discovered) OnTankFocused();
}

void TankSelectionModel::SelectNewTank(int index) {
  SelectedTank = index;
  Publish(TankOptions[index].TankID);
  SwapTankTrigger()->Raise();
  OnTankSelected();
}

void TankSelectionModel::Confirm() {
  const Ref<TankVariable> tank = GetSelectedTank();
  // A forced tank never went through SelectNewTank, so the ally tank and the matchmaker get it
  // from here.
  Publish(tank->GetID());
  // A tank forced on the players isn't saved as their own choice.
  if (!IsUsedTankForced) SaveGameProgression::Get()->SetUseTank(tank->GetID());
  // What the tank or the research brings for free leaves the basket, so TotalPrice no longer
  // counts it.
  List<std::string> free = tank->TankMODs();
  free.Add(SaveGameProgression::Get()->Data().LastResearchedRelic.value_or(""));
  for (const std::string& id : free)
    if (RelicBasket::Ids().Exist(id)) RelicBasket::Ids().Remove(id);
}

void TankSelectionModel::Publish(const std::string& tankID) const {
  SelectedName().SetValue(tankID);
  TankData::GetAllyTank()->SetTank(tankID);
  if (!Matchmaker::Instance) return;
  Matchmaker::Instance->TankIdx = SelectedTank;
  Matchmaker::Instance->TankId = tankID;
}

}  // namespace gearlock

#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class GameEvent;
class ScriptableRules;
class TankVariable;

struct TankSelectionData {
  std::string TankID;
  bool Discovered = false;  // the players own it
  int PartGained = 0;
  float DatabaseID = 0;  // its place in the list
};

/// The tanks to choose from for the current mission.
class TankSelectionModel : public IBaseModel {
 public:
  explicit TankSelectionModel(const Ref<ScriptableRules>& unlockModShopRule);

  int MaxTankOption() const { return TankOptions.Count(); }
  static Ref<TankVariable> GetSelectedTank();
  /// None outside the options.
  Ref<TankVariable> GetTank(int index) const;
  Ref<TankVariable> GetHoveredTank() const;

  void HoverTankSelection(int index);
  void SelectNewTank(int index);
  /// Hands the selected tank to the run, the saved game and whoever joins, and puts back the relics that it has anyway.
  void Confirm();

  List<TankSelectionData> TankOptions;  // owned ones first
  int CurrentTankIdx = -1;              // under the cursor
  int SelectedTank = 0;
  bool IsUsedTankForced = false;  // by the mission, or for want of a choice
  bool BuyModUnlocked = false;
  Chain<void()> OnTankFocused;  // only for owned ones
  Chain<void()> OnTankSelected;

 private:
  ASSET(GameEvent, SwapTankTrigger, "EventTrigger/UI/Tank Selection/Trigger_TankSelection_ChangeTank");

  void ListOptions();
  void Force(const std::string& tankID);
  void Publish(const std::string& tankID) const;
};

}  // namespace gearlock

#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class GameEvent;
class TankVariable;

/// The odds of an expedition, in percent.
class ExpeditionExtension : public DataAsset {
  ENGINE_CLASS(ExpeditionExtension, DataAsset)

 public:
  ASSET(ExpeditionExtension, Get, "Extension/ExpeditionExtension");
  ASSET(GameEvent, GetUpdateTrigger, "EventTrigger/Expedition/Trigger_Expedition_Update");
  ASSET(GameEvent, GetOpenedTrigger, "EventTrigger/Expedition/Trigger_Expedition_Opened");

  float GetChance(int invested) const { return Clamp(_chanceIncrementPerBaseMoney * invested / _baseMoney, 0, 100); }
  float BonusChance(int failures) const { return _bonusChanceEachFailure * failures; }
  /// The least that makes it certain.
  int GetMaxInvestment() const { return CeilToInt(100 * _baseMoney / _chanceIncrementPerBaseMoney); }

 private:
  float _baseMoney = 10;
  float _chanceIncrementPerBaseMoney = 1;
  float _bonusChanceEachFailure = 5;
};

/// Moves coins between the stock and an expedition that is yet to leave.
class ExpeditionTransferModel : public ChangeableBaseModel {
 public:
  static constexpr int PROGRESS_LENGTH = 3;  // battles to win

  ExpeditionTransferModel();

  /// False while the players own every tank that they have met: no coins can be invested then.
  static bool HasPartsToFind();
  /// As much of it as can move; false when that is nothing. A negative amount goes back to the purse.
  bool TransferMoney(int amount);
  void Invest();

  int CurrentPurseMoney;
  int CurrentInvestedMoney = 0;
};

/// What a returned expedition has found. Making it rolls, unless a success is on record.
class ExpeditionClaimModel : public IBaseModel {
 public:
  ExpeditionClaimModel();

  bool IsSuccess() const { return static_cast<bool>(SelectedTank); }
  /// Battles have completed the last tank meanwhile: whatever she rolled, there was nothing left to find.
  bool IsNeedless() const { return !IsSuccess() && !ExpeditionTransferModel::HasPartsToFind(); }
  /// Ends the expedition, and pays a needless one back. Gives the id of the part that was won; empty after a failure.
  std::string Settle();

  Ref<TankVariable> SelectedTank;
};

}  // namespace gearlock

/*
 * Holds the expedition's record in an asset that battles and claims change and that listeners can
 * watch. A ProgressTarget of 0 means that no expedition is running. The failure streak and the
 * totals outlast single expeditions.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

struct ExpeditionData {
  int InvestedMoney = 0;
  int Progress = 0, ProgressTarget = 0;  // battles won
  int ConsecutiveFail = 0;
  int TriedClaim = 0;  // 1 with success, -1 without
  int TotalSuccessTimes = 0, TotalFailTimes = 0;
  ENGINE_STRUCT(ExpeditionData, InvestedMoney, Progress, ProgressTarget, ConsecutiveFail, TriedClaim, TotalSuccessTimes,
                TotalFailTimes)

  void StartExpedition(int investedMoney, int progressTarget);
  void SetTriedClaim(bool success) { TriedClaim = success ? 1 : -1; }
  void Claim(bool success);
};

/// The expedition that the player has paid for. It comes nearer to its end with every battle won.
class SaveGameExpedition : public DataAsset {
  ENGINE_CLASS(SaveGameExpedition, DataAsset)

 public:
  ASSET(SaveGameExpedition, Get, "Variable/Gamestate/Variable_State_Expedition");

  Chain<void()> OnUpdate;

  // Changes made through this reference raise no OnUpdate; TriggerUpdate can follow them.
  ExpeditionData& Data() { return _data; }
  // Without a stored record all numbers become 0. No notice is raised here either.
  void SetData(const std::optional<ExpeditionData>& data) { _data = data.value_or(ExpeditionData()); }
  void InitializeData() { _data = {}; }
  void TriggerUpdate() { OnUpdate(); }

  void StartExpedition(int investedMoney, int progressTarget);
  void OnWin();
  void TryClaim(bool success);
  void Claim(bool success);

  int GetFailedTimes() const { return _data.ConsecutiveFail; }
  int GetInvestedMoney() const { return _data.InvestedMoney; }
  /// 0 to 1; -1 without an expedition.
  float GetProgress() const;
  // The exact comparison works because -1 is returned as it is. A new expedition with 0 of 3 wins
  // gives 0 and counts as started.
  bool IsStartedExpedition() const { return GetProgress() != -1; }
  bool IsTriedClaim() const { return _data.TriedClaim != 0; }
  // Also false when no claim was tried, so IsTriedClaim has to tell the two cases apart.
  bool GetTriedClaimResult() const { return _data.TriedClaim == 1; }

 private:
  ExpeditionData _data;
};

}  // namespace gearlock

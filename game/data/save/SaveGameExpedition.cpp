/*
 * Leads an expedition from its start over the battles won to the claim, and raises OnUpdate after
 * each change. Claim empties the running part of the record.
 */
#include "game/data/save/SaveGameExpedition.h"

namespace gearlock {

DESCRIBE(SaveGameExpedition) {
  FIELDS(_data);
  OPERATIONS(InitializeData, TriggerUpdate, StartExpedition, OnWin, TryClaim, Claim);
}

void ExpeditionData::StartExpedition(int investedMoney, int progressTarget) {
  InvestedMoney = investedMoney;
  ProgressTarget = progressTarget;
  Progress = TriedClaim = 0;
}

void ExpeditionData::Claim(bool success) {
  // The streak and the totals stay. After two failures in a row, another makes ConsecutiveFail 3,
  // while a success makes it 0.
  InvestedMoney = Progress = ProgressTarget = TriedClaim = 0;
  ConsecutiveFail = success ? 0 : ConsecutiveFail + 1;
  ++(success ? TotalSuccessTimes : TotalFailTimes);
}

void SaveGameExpedition::StartExpedition(int investedMoney, int progressTarget) {
  _data.StartExpedition(investedMoney, progressTarget);
  OnUpdate();
}

void SaveGameExpedition::OnWin() {
  // With a target of 3, a fourth win leaves the progress at 3. Without an expedition the target is
  // 0, and so the progress stays 0.
  _data.Progress = Clamp(_data.Progress + 1, 0, _data.ProgressTarget);
  OnUpdate();
}

void SaveGameExpedition::TryClaim(bool success) {
  _data.SetTriedClaim(success);
  OnUpdate();
}

void SaveGameExpedition::Claim(bool success) {
  _data.Claim(success);
  OnUpdate();
}

float SaveGameExpedition::GetProgress() const {
  if (_data.ProgressTarget == 0) return -1;
  return static_cast<float>(_data.Progress) / static_cast<float>(_data.ProgressTarget);
}

}  // namespace gearlock

/*
 * Holds the player's lifetime record as one ProgressionData value inside a shared asset. Changes
 * go in through the methods that add or set a value, and listeners learn of them through OnUpdate.
 * The save module for progression fills the asset on load and reads the same value back when
 * saving.
 */
#pragma once
#include "game/core/AssetPath.h"
#include "game/data/save/SerializableFloatDictionary.h"

namespace gearlock {

struct ProgressionData : SerializableFloatDictionary {
  int AllTimeWin = 0, AllTimeLose = 0;
  Map<std::string, int> DefeatedTanks;
  int StockedMoney = 0;
  std::string LastUsedTank;
  int ResearchedItemCount = 0;
  std::optional<std::string> LastResearchedProjectile, LastResearchedRelic;
  ENGINE_STRUCT(ProgressionData, AllTimeWin, AllTimeLose, DefeatedTanks, StockedMoney, LastUsedTank,
                ResearchedItemCount, LastResearchedProjectile, LastResearchedRelic)
};

/// What the player has achieved over all runs.
class SaveGameProgression : public DataAsset {
  ENGINE_CLASS(SaveGameProgression, DataAsset)

 public:
  ASSET(SaveGameProgression, Get, "Variable/Gamestate/Variable_State_Progression");

  Chain<void()> OnUpdate;

  // Gives out the live record, not a copy. Writing through it sends no notice, so TriggerUpdate
  // has to follow if listeners must know.
  ProgressionData& Data() { return _data; }
  void SetData(const std::optional<ProgressionData>& data);
  // Sends no notice either.
  void InitializeData() { _data = {}; }
  void TriggerUpdate() { OnUpdate(); }

  void AddWin();
  void AddLose();
  void AddDefeatedTank(const std::string& tankID);
  void AddResearchedItem(int count);
  void SetLastResearchedProjectile(const std::string& projectileID);
  void SetLastResearchedRelic(const std::string& relicID);
  // These two notify only of a change.
  void SetUseTank(const std::string& tankID);
  void SetStockedMoney(int money);

 private:
  ProgressionData _data;
};

}  // namespace gearlock

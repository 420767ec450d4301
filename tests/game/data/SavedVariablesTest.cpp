/*
 * Checks the variables that a saved game is made of, each one fresh and without any file. The
 * tests count update notices to tell real changes from calls that change nothing, and compare the
 * written form where the whole state matters. Lists of ids and counts keep two views, the saved
 * one and that of the current playthrough, which may lag behind. Limits, ties, repeats and unknown
 * names make up most of the cases.
 */
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

class SavedVariables : public testing::Test {
 protected:
  /// With its notices counted.
  template <class T>
  T& New() {
    T& variable = *AssetStore::Create<T>();
    // The generic parameter pack lets one listener fit update events with different arguments.
    variable.OnUpdate += [this](auto...) { ++notices; };
    return variable;
  }

  TestGame game;
  int notices = 0;
};

TEST_F(SavedVariables, TheSavedViewRunsAheadOfThePlaythrough) {
  auto& ids = New<SaveGameStringsVariable>();
  // With false the id enters the saved view alone, and Exist asks the playthrough. With true it
  // enters both. Three of the four calls notify.
  for (int i = 0; i < 2; ++i) ids.Unlock("a", false);
  EXPECT_FALSE(ids.Exist("a"));
  for (int i = 0; i < 2; ++i) ids.Unlock("a", true);
  EXPECT_TRUE(ids.Exist("a"));
  EXPECT_EQ(notices, 3);
  // Clearing empties the playthrough view and leaves the saved list whole.
  ids.Clear();
  EXPECT_FALSE(ids.Exist("a"));
  EXPECT_EQ(ids.UnlockedData, List<std::string>{"a"});

  auto& counts = New<SaveGameStringIntegersVariable>();
  counts.Add("a", false);
  EXPECT_EQ(counts.GetPlahtroughValue("a"), 0);
  counts.Add("a", true);
  // The playthrough takes over the saved count of 2, not just the one addition made with true.
  EXPECT_EQ(counts.GetPlahtroughValue("a"), 2);
}

TEST_F(SavedVariables, FactionPowerKeepsItsLimitsAndFindsItsMilestones) {
  game->Assets().AddData("Game/Variable/Gamestate", R"({ "Variable_State_Flags": "SaveGameFlagVariable",
    "Variable_State_FactionPower": { "class": "SaveGameFactionPowerVariable", "_milestones": [10, 20, 30],
      "Values": [{ "x": "A", "y": 5 }, { "x": "B", "y": 9 }, { "x": "C", "y": 9 }] } })");
  game->Assets().AddData(
      "Game/Variable/Factions",
      R"({ "A": { "class": "FactionData", "FactionMilestoneFlags": ["one", "", "three", "four"] } })");
  SaveGameFactionPowerVariable& power = *SaveGameFactionPowerVariable::Get();
  // B and C share the highest power of 9, and the earlier entry leads.
  EXPECT_EQ(power.GetLeadingFactionID(), "B");
  // Starting at 5, the sums are held between 0 and 100: 5 - 50 gives 0, 0 + 500 gives 100, and
  // adding INT_MAX to 100 must not overflow into a negative number.
  for (const auto [addition, result] : {std::pair{-50, 0}, {500, 100}, {INT_MAX, 100}}) {
    power.AddFactionPower("A", addition);
    EXPECT_EQ(power.GetFactionPower("A"), result);
  }
  // Setting power for an unknown faction does not unlock it.
  power.SetFactionPower("Nobody", 3);
  EXPECT_FALSE(power.IsFactionUnlocked("Nobody"));
  EXPECT_TRUE(power.GetMilestoneData("Nobody").IsEmpty());

  // Between milestones the index is a fraction: 15 lies halfway from 10 to 20, so 0.5. Anything
  // below the first gives 0, and reaching the last gives 3, the number of milestones, not its
  // index 2.
  for (const auto [value, index] : {std::pair{5, 0.0f}, {15, 0.5f}, {20, 1}, {29, 1.9f}, {30, 3}})
    EXPECT_FLOAT_EQ(power.GetMilestoneFromFactionPower(value), index);
  // The way back treats 999 as the end beyond the last milestone. Index 2.5 lies halfway from 30
  // to 999, at 514.5, and is cut to 514.
  for (const auto [index, value] : {std::pair{1.5f, 25}, {2, 30}, {2.5f, 514}, {3, 999}})
    EXPECT_EQ(power.GetFactionPowerFromMilestone(index), value);

  const auto flags = LoadData<SaveGameFlagVariable>("Variable/Gamestate/Variable_State_Flags");
  for (const char* flag : {"one", "three"}) flags->SetFlag(flag, true);
  // The first flag ends up off and the third on. The second milestone has an empty flag and is
  // left out, and the fourth flag has no milestone to go with.
  flags->SetFlag("one", false);
  EXPECT_EQ(power.GetMilestoneData("A"), (List<SaveGameFactionPowerVariable::Milestone>{{10, false}, {30, true}}));
}

TEST_F(SavedVariables, MoneyAndTankNotifyOnlyOfAChange) {
  auto& progression = New<SaveGameProgression>();
  // Both amounts are cut to 999999, so the second is no change. With the repeated tank that leaves
  // two notices out of four calls.
  for (const int money : {1'000'000, 2'000'000}) progression.SetStockedMoney(money);
  for (int i = 0; i < 2; ++i) progression.SetUseTank("Tank");
  EXPECT_EQ(progression.Data().StockedMoney, 999999);
  EXPECT_EQ(notices, 2);
}

TEST_F(SavedVariables, AnExpeditionEndsWithItsClaim) {
  auto& expedition = New<SaveGameExpedition>();
  // Every round must begin as if no expedition had been started, which proves that the claim
  // before it cleaned up.
  for (const bool success : {false, false, true}) {
    EXPECT_FALSE(expedition.IsStartedExpedition());
    EXPECT_EQ(expedition.GetFailedTimes(), expedition.Data().TotalFailTimes);
    expedition.StartExpedition(30, 2);
    // The third win goes beyond the target of 2, and progress stays at 1.
    for (int i = 0; i < 3; ++i) expedition.OnWin();
    EXPECT_EQ(expedition.GetProgress(), 1);
    expedition.TryClaim(success);
    EXPECT_TRUE(expedition.IsTriedClaim());
    EXPECT_EQ(expedition.GetTriedClaimResult(), success);
    expedition.Claim(success);
  }
  // Two failures and then a success leave the totals alone; the stake, the target and the run of
  // failures are back at their defaults.
  EXPECT_EQ(SaveForm::Write(expedition.Data()),
            SaveForm::Write(ExpeditionData{.TotalSuccessTimes = 1, .TotalFailTimes = 2}));
}

TEST_F(SavedVariables, TheShopTellsItemsApartByNameAndType) {
  auto& shop = New<SaveGameShopVariable>();
  for (const auto type : {ETrasureType::Relic, ETrasureType::Engine, ETrasureType::Relic})
    shop.UnlockShopItem({"a", type});
  shop.SeeItem("b", ETrasureType::Relic);
  // The repeated relic and the unknown item b bring no notice.
  EXPECT_EQ(notices, 2);
  shop.SeeItem("a", ETrasureType::Engine);
  shop.SetTimer("a", ETrasureType::Engine, 3);
  // Only the engine had a timer, which falls from 3 to 2. The relic's stays at 0 and does not go
  // negative.
  shop.ReduceTimer();
  EXPECT_EQ(
      SaveForm::Write(shop.Values),
      R"([{"Item":{"Type":6,"Name":"a"},"Seen":false,"Timer":0},{"Item":{"Type":10,"Name":"a"},"Seen":true,"Timer":2}])");
}

TEST_F(SavedVariables, AFloatTableIsFixedByItsFirstLookUp) {
  SerializableFloatDictionary table;
  // The earlier of two entries with one key wins.
  for (const float value : {1, 2}) table.AddValue("a", value);
  EXPECT_EQ(table.GetValue("a"), 1);
  // The look-up above has already fixed the table, so this entry is not found and the answer is 0.
  table.AddValue("b", 3);
  EXPECT_EQ(table.GetValue("b"), 0);
}

}  // namespace
}  // namespace gearlock

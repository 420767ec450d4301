#include "game/battle/effects/BattleEffectVariable.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct BattleEffectTest : testing::Test {
  void Listen(const std::string& name) {
    store.RegisterOnValueChange(name, [this, name] { heard += fmt::format("{}={} ", name, store.GetValueSum(name)); });
  }
  void ListenToFlag(const std::string& name) {
    store.RegisterOnValueChange(name,
                                [this, name] { heard += store.GetBoolValue(name) ? name + " " : "no " + name + " "; });
  }

  TestGame game;
  BattleEffectVariable& store = *AssetStore::Create<BattleEffectVariable>();
  std::string heard;
};

TEST_F(BattleEffectTest, ValuesOfSeveralOwnersCombine) {
  const struct {
    std::vector<double> values;
    double sum, productOf4, compound;
    bool flag;
  } cases[] = {{{}, 0, 4, 0, false},        {{1, 3}, 4, 12, 4, true},      {{0.5, 0.5}, 1, 1, 0.75, false},
               {{0, 2, 3}, 5, 0, 8, false}, {{-2, -3}, -5, 24, -8, false}, {{2, 1}, 3, 8, 4, false}};
  for (const auto& row : cases) {
    store.Clear();
    store.AddEffect("stranger", "x", 7);
    for (size_t i = 0; i < row.values.size(); ++i) store.AddEffect(std::to_string(i), "X", row.values[i]);
    EXPECT_EQ(store.GetValueSum("X"), row.sum);
    EXPECT_EQ(store.GetValueProduct("X", 4), row.productOf4);
    EXPECT_EQ(store.GetValueMultipliedBy("X"), row.compound);
    EXPECT_EQ(store.GetBoolValue("X"), row.flag);
  }
}

TEST_F(BattleEffectTest, AnOwnerHoldsOneNumberAndTheLastFlagCounts) {
  Listen("X");
  ListenToFlag("F");
  store.AddEffect("A", "X", 2);
  store.AddEffect("A", "F", 1);
  store.AddEffectBool("B", "F", true);
  store.AddEffectBool("C", "F", false);
  store.AddEffectBool("A", "F", true);
  store.RemoveEffect("A");
  store.RemoveEffect("C");
  store.RemoveEffect("B");
  EXPECT_EQ(heard, "X=2 F no F F X=0 no F ");
}

TEST_F(BattleEffectTest, ClearingTellsListenersOnceAndDropsThem) {
  store.AddEffect("A", "X", 2);
  Listen("X");
  store.Clear();
  store.AddEffect("A", "X", 2);
  EXPECT_EQ(heard, "X=0 ");
}

}  // namespace
}  // namespace gearlock

#include "engine/ui/Rectangle.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIBattleModifierController.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "tests/game/modifier/ModifierSteps.h"

namespace gearlock {
namespace {

TEST(ModifierIcon, FansOutAPipForEachCountAndIsReadyBeforeTheLast) {
  TestGame game(WithContent());
  game.Load(R"([{ "template": "UI/Modifier/BattleIcon" }])");
  auto& icon = game.Get<UIModIconOnBattleView>("BattleIcon");
  const struct {
    int counter, max;
    const char* pips;
    bool isReady;
  } cases[] = {{1, 5, "x----", false}, {5, 3, "xx-", true}, {6, 3, "---", false}, {7, 1, "-", true}, {7, 0, "", true}};
  for (const auto& [counter, max, pips, isReady] : cases) {
    icon.SetCounterValue(counter, max);
    game.Step();
    std::string shown;
    for (const auto& pip : game.Get<SceneObject>("Counter").FindAllBelow<Animator>())
      shown += pip->GetBool("filled") ? "x" : "-";
    EXPECT_EQ(shown, pips);
    EXPECT_EQ(icon.Find<Animator>()->GetBool("ready"), isReady) << counter << " of " << max;
  }
}

TEST(ModifierRow, IsAsWideAsTheIconsOfItsListAndHiddenWithoutAny) {
  TestGame game(WithContent());
  AssetStore::Current().AddData("Test", R"({ "Faceless": "ModifierData" })");
  const Ref<VariableModifiers> list = UIBattleModifierModel::ActiveModifier();
  list->Add(AssetStore::Load<ModifierData>("Test/Faceless"));
  game.Load(R"([{ "name": "Row", "components": { "UIBattleModifierController": {} } }])");
  game.Step();
  auto& row = game.Get<UIBattleModifierController>("Row");
  EXPECT_FALSE(row.FindBelow<UIBattleModifierView>());

  for (const float width : {130.0f, 260.0f}) {
    list->Add(ModifierData::LoadModifierByID("24"));
    row.Open();
    EXPECT_EQ(row.FindBelow<UIBattleModifierView>()->Find<Rectangle>()->Width(), width);
  }
  game.Step();
  EXPECT_EQ(row.GetObject().FindAllBelow<UIBattleModifierItemView>().Count(), 2);
}

}  // namespace
}  // namespace gearlock

#include "game/core/input/InputMappingDatabase.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

struct SharedContentTest : testing::Test {
  TestGame game{WithContent()};
};

TEST_F(SharedContentTest, EveryFixedPathLeadsToItsAsset) {
  EXPECT_EQ(AssetPathBase::CheckAll(), std::vector<std::string>{});
}

TEST_F(SharedContentTest, EveryPlayerHasTheirAssetsAndAColourOfTheirOwn) {
  List<Color> colours;
  for (int id = 1; id <= GlobalConstant::instance()->MaxPlayer; ++id) {
    SCOPED_TRACE(id);
    const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(id);
    EXPECT_EQ(player->id(), id);
    EXPECT_TRUE(player->Player());
    EXPECT_TRUE(VariableGetter::GetPlayer(id));
    EXPECT_GT(VariableGetter::GetPlayerHealth(id)->Value(), 0);
    EXPECT_GT(VariableGetter::GetPlayerMaxHealth(id)->Value(), 0);
    EXPECT_FALSE(colours.Contains(player->GetPlayerColor()));
    colours.Add(player->GetPlayerColor());
  }
}

TEST_F(SharedContentTest, NamesInOtherAssetsLeadSomewhere) {
  EXPECT_TRUE(VariableGetter::GetTankAIDefaultProjectile());
  EXPECT_TRUE(ProjectileExtension::GetDefaultProjectile());
  EXPECT_TRUE(VariableGetter::GetTankSelectionCurrent());
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData()) EXPECT_TRUE(faction);
  std::string text;
  for (const FieldData& field : VariableGetter::GetInputMappingDatabase()->ChangeableMapping())
    for (const std::string& id : {field._actionName, field._category})
      EXPECT_TRUE(GameTextManager::GetText(id, text)) << id;
}

// The settings step through the values one by one.
TEST_F(SharedContentTest, DifficultiesAreNumberedWithoutGapsAndHaveNames) {
  const auto& presets = DifficultySettingExtension::PossibleSettings();
  ASSERT_FALSE(presets.IsEmpty());
  for (int value = 0; value < presets.Count(); ++value) {
    ASSERT_TRUE(presets.Contains(value)) << value;
    EXPECT_EQ(presets[value]->DifficultyName(), presets[value]->Name());
  }
}

TEST_F(SharedContentTest, ProjectileTiersStandAtThePlaceOfTheirId) {
  const auto& tiers = GlobalConstant::instance()->ProjectileTierDatas;
  ASSERT_FALSE(tiers.IsEmpty());
  for (int place = 0; place < tiers.Count(); ++place) EXPECT_EQ(tiers[place].TierID, place);
}

}  // namespace

}  // namespace gearlock

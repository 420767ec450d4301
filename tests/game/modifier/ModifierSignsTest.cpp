// What players are told and shown of modifiers.
#include "game/presentation/text/GameTextManager.h"
#include "tests/game/modifier/ModifiersInBattle.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct ModifierSigns : ModifiersInBattle {};

// The whole shipped folder is walked, so a new modifier is checked here without being listed.
TEST_F(ModifierSigns, EveryModifierHasItsTextsAndItsOwnIcon) {
  for (const Ref<ModifierData>& modifier : Shipped()) {
    EXPECT_NE(modifier->ModifierName(), "!notFound") << modifier->ID();
    EXPECT_NE(modifier->ModifierDescription(), "!notFound") << modifier->ID();
    // Icon name and ID have to be the same string, so the asset looked up next is the ID under
    // "Modifiers/".
    EXPECT_EQ(modifier->iconName, modifier->ID());
    EXPECT_TRUE(AssetStore::Current().Index().Find("Modifiers/" + modifier->iconName)) << modifier->ID();
  }
}

TEST_F(ModifierSigns, ALineBelowTheFloorTellsOfAChangedFloorAndGoesAgain) {
  Start({}, "Modifier_Portal");
  // The reference is held across both waits, so the same line object has to be shown at two
  // seconds and hidden by seven, not replaced.
  const SceneObject& line = *game.Get<SceneObject>("Floor plan").FindChild("Line");
  game.StepSeconds(2);
  EXPECT_TRUE(line.IsActiveSelf());
  EXPECT_EQ(line.FindChild("Title")->Find<Label>()->GetText(), "Portals");
  EXPECT_TRUE(line.FindChild("Icon")->Find<Image>()->GetSprite());
  game.StepSeconds(5);
  EXPECT_FALSE(line.IsActiveSelf());
}

}  // namespace
}  // namespace gearlock

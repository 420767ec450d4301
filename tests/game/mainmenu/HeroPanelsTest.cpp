// A hero's poster that opens the panel of hero and tank.
#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/launch/TankDetailController.h"
#include "game/mainmenu/selection/HeroSelectionButtonView.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// Just enough for the poster to work without the menu: input, the detail panel and one themed
// button. The "." paths point to components on the button itself.
constexpr const char* kScene = R"({ "objects": [
  { "template": "Input/Prefab_Input_Manager" }, { "template": "Input/Events" }, { "template": "Input/MenuMaps" },
  { "template": "Lobby/TankDetail" },
  { "template": "Theme/Screen", "children": [
    { "template": "Theme/Button", "name": "Poster", "components": {
      "AtlasUIPicker": { "_atlas": "Atlas/Portraits", "_applyOnStart": false },
      "HeroSelectionButtonView": { "_posterAtlasPicker": ".", "_button": "." } } } ] } ] })";

TEST(HeroPanels, APosterOpensThePanelAndCancelClosesItOnce) {
  TestGame game(WithContent());
  game.Load(kScene);
  game.Step(5);
  const Ref<TankVariable> tank = TankVariable::Get("Iron Duke");
  const auto model = Make<HeroSelectionButtonModel>();
  model->HeroData = NPCData::Get("Tinker");
  model->IsAutoSelect = true;
  int closings = 0;
  HeroSelectionButtonView& poster = game.Get<HeroSelectionButtonView>("Poster");
  // The callback stands in for the menu: it opens the panel with the chosen hero and a fixed tank,
  // and counts how often the panel reports its closing.
  poster.SetupEvent({}, [&](Ref<NPCData> hero) {
    game.Get<TankDetailController>("Tank detail").OpenInfo(hero, tank, [&] { ++closings; });
  });
  poster.Bind(model);
  poster.Activate();

  // Nothing moves the selection before this, so Return reaches the poster only if it was selected
  // on its own.
  game.Play("press Return", 5);
  EXPECT_EQ(game.Get<Label>("Giver/Name").GetText(), model->HeroData->HeroName());
  // The first cell must show the first projectile that the tank starts with.
  EXPECT_EQ(game.Get<AtlasPicker>("Projectile/Cell(Clone)/Icon").AssetName(),
            tank->PlayerStartingProjectiles[0]->TankSpriteName);
  // The second Escape comes when the panel has already been cancelled and must not report another
  // closing.
  game.Play("press Escape\nwait 5\npress Escape", 5);
  EXPECT_EQ(closings, 1);
}

}  // namespace
}  // namespace gearlock

/*
 * Checks the strip of blueprint cards against the two lists that feed it, the queued blueprints
 * and the scrap held by the recycler. Tests change those lists and then read the cards' colours,
 * labels, positions and animator triggers, so the view itself is called directly only to switch it
 * off and on or to start it again. Changes to colours and triggers are checked without running a
 * frame, while movement, removal and catching up need time to pass.
 */
#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileBlueprintView.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

using Card = Ref<ProjectileBlueprintItemView>;

/// A strip of three slots of 100. The cards' animators have no machine, so they keep what they are told.
struct BlueprintCards : testing::Test {
  BlueprintCards() {
    AssetStore::Current().AddData("Test", R"({ "Scrap": "ScrapColorQueue", "Fail": "GameEvent",
      "Shell": { "class": "ItemResourceData", "TankSpriteName": "shell" } })");
    AssetStore::Current().AddTemplate("Slot", R"({ "name": "Slot", "components": { "Image": {} }, "children": [
      { "name": "Icon", "components": { "Image": {} } }, { "name": "Emblem", "components": { "Image": {} } },
      { "name": "Number", "components": { "Label": {} } } ] })");
    // The idle, inserted and invalid colours are pure blue, green and red, so that Colors can tell
    // them apart by the first channel that is not zero.
    AssetStore::Current().AddTemplate("Card", R"({ "name": "Card", "active": false, "components": {
        "Rectangle": { "anchors": "left", "pivot": [0.5, 0.5] }, "Image": {}, "Animator": {}, "AtlasUIPicker": {}, "ItemColorView": {},
        "ProjectileBlueprintItemView": { "ingridientsImage": ["A", "B"], "emblemBG": ["A/Emblem", "B/Emblem"],
          "ingridientIconImages": ["A/Icon", "B/Icon"], "atlasPicker": ".", "itemColorView": ".", "_animator": ".",
          "ingridientSprites": ["Scrap/Gear", "Scrap/Screw", "Scrap/Spring", "Scrap/Plate"],
          "bgActiveColor": "#0000ff", "bgInactiveColor": "#ff0000",
          "ingridientBgIdleColor": "#0000ff", "ingridientBgInsertedColor": "#00ff00", "ingridientBgInvalidColor": "#ff0000",
          "emblemIdleColor": "#0000ff", "emblemInsertedColor": "#00ff00", "emblemInvalidColor": "#ff0000" } },
      "children": [{ "template": "Slot", "name": "A" }, { "template": "Slot", "name": "B" }] })");
    game.Load(R"([ { "name": "Screen", "components": { "Canvas": {} }, "children": [ { "name": "Strip", "components": {
      "Rectangle": { "size": [300, 100] }, "ProjectileBlueprintView": { "blueprintItemTemplate": "template:Card",
        "projectileScrapOnQueue": "Test/Scrap", "eventMakeBlueprintFail": "Test/Fail" } } } ] } ])");
  }

  // Returns the blueprint so that a test can later remove that very one from the set.
  Shared<ProjectileBluprintItem> Queue(List<int> recipe) {
    const auto blueprint = Make<ProjectileBluprintItem>();
    blueprint->projectileInstance = Make<ItemResourceInstanceData>(AssetStore::Load<ItemResourceData>("Test/Shell"));
    blueprint->recipe = recipe;
    Blueprints().AddItem(blueprint);
    return blueprint;
  }
  ProjectileBlueprintItemSet& Blueprints() { return *ProjectileBlueprintController::blueprintOnQueueSet(); }
  ScrapColorQueue& Recycler() { return *AssetStore::Load<ScrapColorQueue>("Test/Scrap"); }
  ProjectileBlueprintView& Strip() { return game.Get<ProjectileBlueprintView>("Strip"); }
  List<Card> Cards() { return Strip().GetObject().FindAllBelow<ProjectileBlueprintItemView>(); }
  static float X(const Card& card) { return card->Find<Rectangle>()->AnchoredPosition().x; }

  /// The card's own colour, then each slot's background, icon and emblem: red, green, blue or white.
  static std::string Colors(const Card& card) {
    std::string letters;
    for (const Ref<Image>& image : card->GetObject().FindAllBelow<Image>()) {
      const Color color = image->GetColor();
      // White has to be tested first, because its red channel is above 0 as well.
      letters += color == Color::White() ? 'w' : color.r > 0 ? 'r' : color.g > 0 ? 'g' : 'b';
    }
    return letters;
  }
  // Reads a trigger and clears it, so a later call tells whether it has been set again since.
  // Without the reset, one announcement would look like several.
  static bool Take(const Card& card, const std::string& trigger) {
    const bool isSet = card->Find<Animator>()->GetBool(trigger);
    card->Find<Animator>()->ResetTrigger(trigger);
    return isSet;
  }

  TestGame game{WithContent()};
};

// In the colour strings, the first letter is the card and two groups of three follow, one per
// slot. For recipe 0, 2 and scrap 2 that is b, bwb, ggg: the second slot is filled. One scrap
// fills one slot, so recipe 1, 1 needs two of type 1. Scrap that fits no free slot turns the whole
// card red, be it a wrong type or a second 0 where the recipe has one.
TEST_F(BlueprintCards, ACardShowsItsRecipeAndWhatTheRecyclerHolds) {
  struct Case {
    List<int> recipe, scrap;
    const char* colors;
  };
  for (const Case& c : {Case{{0, 2}, {}, "bbwbbwb"},
                        {{0, 2}, {2}, "bbwbggg"},
                        {{1, 1}, {1}, "bgggbwb"},
                        {{1, 1}, {1, 1}, "bgggggg"},
                        {{0, 2}, {1}, "rrrrrrr"},
                        {{0, 2}, {0, 0}, "rrrrrrr"}}) {
    SCOPED_TRACE(c.colors);
    Queue(c.recipe);
    for (const int type : c.scrap) Recycler().AddItem({type});
    Queue(c.recipe);  // one that comes later shows the same
    for (const Card& card : Cards()) {
      EXPECT_EQ(Colors(card), c.colors);
      EXPECT_EQ(card->FindBelow<AtlasUIPicker>()->AssetName(), "shell");
      const SceneObject& second = *card->GetObject().FindChild("B");
      EXPECT_EQ(second.FindBelow<Label>()->GetText(), std::to_string(c.recipe[1]));
      EXPECT_EQ(second.FindChild("Icon")->Find<Image>()->GetSprite()->Name(), c.recipe[1] == 1 ? "Screw" : "Spring");
    }
    Recycler().Clear();
    // Emptying the recycler must bring a card back to idle, even from red.
    EXPECT_EQ(Colors(Cards()[1]), "bbwbbwb");
    Blueprints().ClearItem();
  }
}

// A scrap of type 1 fills the first slot of recipe 1, 1 and leaves the second. Queueing another
// blueprint must not repeat the announcement. After the recycler is cleared, the next filling
// counts as new, which the second round checks.
TEST_F(BlueprintCards, AFilledSlotIsAnnouncedOnceForEachFillingAndAFailureOnEveryCard) {
  Queue({1, 1});
  const Card card = Cards()[0];
  for (int filling = 0; filling < 2; ++filling) {
    Recycler().AddItem({1});
    EXPECT_TRUE(Take(card, "activated0"));
    Queue({0, 2});
    EXPECT_FALSE(Take(card, "activated0"));
    EXPECT_FALSE(Take(card, "activated1"));
    Recycler().Clear();
  }
  AssetStore::Load<GameEvent>("Test/Fail")->Raise();
  for (const Card& each : Cards()) EXPECT_TRUE(Take(each, "fail"));
}

// Slots are centred at 50, 150 and 250, and the first second lets the cards settle there.
TEST_F(BlueprintCards, AConsumedCardLeavesTheStripAndTheOthersCloseTheGap) {
  Queue({0, 1});
  const auto middle = Queue({0, 2});
  Queue({0, 3});
  game.StepSeconds(1);
  const List<Card> before = Cards();
  const Vector3 place = before[1]->Position();

  Blueprints().RemoveItem(middle);
  Queue({2, 2});
  // The consumed card no longer counts among the strip's cards although its object is still alive:
  // two old cards and the new one make three.
  ASSERT_EQ(Cards().Count(), 3);
  EXPECT_TRUE(Take(before[1], "consumed"));
  // Six frames are 0.1 seconds, in which a card moves 50. The last old card is on its way from 250
  // to 150 and stands at 200. The new one comes in from 350, just outside the strip, and stands at
  // 300. The first has nowhere to go and must not report movement.
  game.Step(6);
  EXPECT_NEAR(X(before[0]), 50, 0.1f);
  EXPECT_NEAR(X(before[2]), 200, 0.1f);
  EXPECT_NEAR(X(Cards()[2]), 300, 0.1f);
  EXPECT_FALSE(before[0]->Find<Animator>()->GetBool("isMoving"));
  EXPECT_TRUE(before[2]->Find<Animator>()->GetBool("isMoving"));

  game.StepSeconds(0.8f);
  EXPECT_NEAR(X(Cards()[2]), 250, 0.01f);
  EXPECT_FALSE(Cards()[2]->Find<Animator>()->GetBool("isMoving"));
  // The consumed card plays its end where it was, so its place in the world is compared rather
  // than its place in the strip. It is gone about a second after it was removed.
  EXPECT_LT(Distance(before[1]->Position(), place), 0.01f);
  game.StepSeconds(0.2f);
  EXPECT_FALSE(before[1]);
}

TEST_F(BlueprintCards, AStripThatWasOffCatchesUpCardByCardAndNeverTwice) {
  Queue({0, 1});
  Strip().SetEnabled(false);
  Queue({0, 2});
  const auto madeMeanwhile = Queue({0, 3});
  Strip().SetEnabled(true);

  // A second start while the first is still catching up must not lead to doubled cards.
  Strip().InitItems();
  // This blueprint was made before its card appeared, so no card may turn up for it later. Of the
  // two queued while the strip was off, one remains, and the total stops at 2.
  Blueprints().RemoveItem(madeMeanwhile);
  EXPECT_EQ(Cards().Count(), 1);
  game.StepSeconds(0.35f);
  EXPECT_EQ(Cards().Count(), 2);
  game.StepSeconds(1);
  EXPECT_EQ(Cards().Count(), 2);
}

}  // namespace
}  // namespace gearlock

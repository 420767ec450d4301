/*
 * Drives presets, nested popups, changing texts and absorbed particles through a loaded scene and
 * compares them with worked-out values at chosen moments. The fixture registers the presets and
 * the popup template first, because the scene it then loads refers to them by name. A test starts
 * a tween, advances time with Run and reads scales, texts or the callbacks' record back from the
 * objects. The preset tweens progress linearly here, so a value part-way is the share of the
 * duration that has gone by.
 */
#include "game/core/tweens/LumapaneParticleAbsorber.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/core/tweens/LumapaneText.h"
#include "game/core/tweens/LumapaneTweenPreset.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct ScreenTweensTest : testing::Test {
  ScreenTweensTest() {
    AssetStore::Current().AddData("", R"({
      "Grow": { "class": "LumapaneTweenPreset", "useRectTransform": true, "rectTransformScale": [{}] },
      "All": { "class": "LumapaneTweenPreset", "useRectTransform": true, "useImage": true,
        "rectTransformAnchoredPos": [{}], "rectTransformSizeDelta": [{}], "rectTransformScale": [{}],
        "rectTransformRotation": [{}], "imageColor": [{ "StartTimeOffset": 0.5, "DurationPercentage": 0.5 }] },
      "Shake": { "class": "LumapaneTweenPreset", "useRectTransform": true, "rectTransformAnchoredPos": [{ "IsShake": true }] } })");
    // Each popup takes one second and each further place in the nesting adds 0.1 s, which is where
    // the odd tenths in the expected scales come from.
    AssetStore::Current().AddTemplate("Pop", R"({ "components": { "Rectangle": {}, "LumapanePopupElement": {
      "_tweenPreset": "Grow", "_popInDuration": 1, "_delayBetweenChilds": 0.1, "_popOutDuration": 1, "_delayBetweenChildsOut": 0.1 } } })");
    game.Load(R"([
      { "name": "Card", "scale": 2, "components": { "Rectangle": { "position": [10, 20], "size": [300, 200] }, "Image": {} } },
      { "template": "Pop", "name": "Menu", "children": [
        { "template": "Pop", "name": "First", "children": [ { "template": "Pop", "name": "Icon" } ] },
        { "name": "Row", "children": [ { "template": "Pop", "name": "Second" }, { "template": "Pop", "name": "Third" } ] } ] },
      { "name": "Money", "components": { "Label": {}, "LumapaneTextInt": { "DurationTextChange": 1, "ChangeEase": "Linear" } } },
      { "name": "Title", "components": { "Label": {}, "LumapaneText": {} }, "children": [ { "name": "Shadow", "components": { "Label": {} } } ] } ])");
    game.Step();
  }
  // Steps in frames of 0.1 s, so Run(9) advances 0.9 s.
  void Run(int tenths) { game.Step(tenths, 0.1f); }
  float ScaleOf(const char* name) { return game.Get<SceneObject>(name).LocalScale().x; }
  std::string TextOf(const char* name) { return game.Get<Label>(name).GetText(); }
  void ExpectScales(std::initializer_list<std::pair<const char*, float>> scales) {
    for (const auto& [name, scale] : scales) EXPECT_NEAR(ScaleOf(name), scale, 0.01) << name;
  }

  TestGame game;
};

TEST_F(ScreenTweensTest, APresetMovesAboutTheRestingPoseWhileTheGameIsPaused) {
  // The tweens must advance although scaled time stands still.
  Time::SetScale(0);
  const auto preset = AssetStore::Load<LumapaneTweenPreset>("All");
  Rectangle& card = game.Get<Rectangle>("Card");
  // Share 0 is the displaced start and 1 the resting pose from the scene: y goes from 120 to 20,
  // width from 200 to 300, scale from 0 to 2 and the angle from 30 to 0. Alpha is passed
  // separately because the colour tween has its own timing.
  const auto expectShare = [&](float share, float alpha) {
    EXPECT_NEAR(card.AnchoredPosition().y, 120 - 100 * share, 0.1);
    EXPECT_NEAR(card.SizeDelta().x, 200 + 100 * share, 0.1);
    EXPECT_NEAR(ScaleOf("Card"), 2 * share, 0.01);
    EXPECT_NEAR(DeltaAngle(0, card.GetObject().LocalEulerAngles().z), 30 - 30 * share, 0.5);
    EXPECT_NEAR(game.Get<Image>("Card").GetAlpha(), alpha, 0.01);
  };
  int ends = 0;
  preset->PlaySequence(&card.GetObject(), 1, 0.2f, false, [&] { ++ends; });
  expectShare(0, 0);
  Run(9);
  // Of the 0.9 s, 0.2 s is delay, leaving a share of 0.7. The colour starts at 0.5 and lasts 0.5,
  // so its alpha is (0.7 - 0.5) / 0.5 = 0.4.
  expectShare(0.7f, 0.4f);
  EXPECT_EQ(ends, 0);
  Run(4);
  expectShare(1, 1);
  EXPECT_EQ(ends, 1);

  // Playing in reverse leaves the card displaced and invisible. The forward play after it must
  // still aim at the original pose, not at the one it finds.
  preset->PlaySequence(&card.GetObject(), 1, 0, true).Complete();
  expectShare(0, 0);
  preset->PlaySequence(&card.GetObject(), 1).Complete();
  expectShare(1, 1);
}

TEST_F(ScreenTweensTest, AShakeEndsWhereItBegan) {
  Rectangle& card = game.Get<Rectangle>("Card");
  AssetStore::Load<LumapaneTweenPreset>("Shake")->PlaySequence(&card.GetObject(), 1);
  game.Step(5);
  EXPECT_NE(card.AnchoredPosition(), Vector2(10, 20));
  // This passes the full second of the shake; the comparison is exact, so no leftover offset may
  // remain.
  Run(11);
  EXPECT_EQ(card.AnchoredPosition(), Vector2(10, 20));
}

TEST_F(ScreenTweensTest, NestedElementsComeInOrderAndLeaveLastFirst) {
  auto& menu = game.Get<LumapanePopupElement>("Menu");
  int ends = 0;
  menu.PopIn({}, [&] { ++ends; });
  Run(5);
  // A child starts 0.1 s after its parent and each sibling 0.1 s after the one before. First
  // starts at 0.1, Icon and Second at 0.2 and Third at 0.3, which gives 0.5 - 0.3 = 0.2. Row has
  // no popup of its own and takes no place in the count.
  ExpectScales({{"Menu", 0.5f}, {"First", 0.4f}, {"Icon", 0.3f}, {"Second", 0.3f}, {"Third", 0.2f}});
  // At 1.2 s Third still needs 0.1 s, as it started at 0.3 and runs for one second.
  Run(7);
  EXPECT_EQ(ends, 0) << "the last child is still on its way";
  Run(2);
  EXPECT_EQ(ends, 1);

  menu.PopOut();
  Run(5);
  // The delays are mirrored: Third leaves at once, Second and Icon at 0.1, First at 0.2 and Menu
  // at 0.3, so Menu has shrunk for only 0.2 s.
  ExpectScales({{"Menu", 0.8f}, {"First", 0.7f}, {"Icon", 0.6f}, {"Second", 0.6f}, {"Third", 0.5f}});
}

TEST_F(ScreenTweensTest, APopThatIsCutShortEndsOnceAndBeforeTheNextBegins) {
  auto& menu = game.Get<LumapanePopupElement>("Menu");
  std::string story;
  menu.PopOut({}, [&] { story += "out "; });
  Run(2);
  Destroy(&game.Get<SceneObject>("Third"));
  // Starting the pop-in ends the running pop-out, whose end callback must come before the new
  // start callback. Third is destroyed in between and must not hold up either end.
  menu.PopIn([&] { story += "start "; }, [&] { story += "in"; });
  Run(20);
  EXPECT_EQ(story, "out start in");
  ExpectScales({{"Menu", 1}, {"Icon", 1}, {"Second", 1}});
}

TEST_F(ScreenTweensTest, APopMayBeginTheNextFromItsCallback) {
  auto& menu = game.Get<LumapanePopupElement>("Menu");
  std::string story;
  const auto inAndOut = [&] { menu.PopIn({}, [&] { menu.PopOut({}, [&] { story += "gone "; }); }); };
  inAndOut();
  // In and out take 1.3 s each, so 3 s covers both.
  Run(30);
  EXPECT_EQ(story, "gone ");
  ExpectScales({{"Menu", 0}, {"Third", 0}});

  inAndOut();
  Run(2);
  // This interrupts the pop-in whose callback asks for a pop-out. The newest request wins, and no
  // second "gone " is reported.
  menu.PopIn({}, [&] { story += "back"; });
  Run(12);
  EXPECT_EQ(story, "gone ") << "the last child is still on its way";
  Run(20);
  EXPECT_EQ(story, "gone back");
  ExpectScales({{"Menu", 1}, {"Third", 1}});
}

TEST_F(ScreenTweensTest, NobodyWaitsForAnElementThatIsDestroyedOnItsWay) {
  auto& menu = game.Get<LumapanePopupElement>("Menu");
  int ends = 0;
  menu.PopIn({}, [&] { ++ends; });
  Run(2);
  // Icon goes along with First, so two pending elements vanish while the menu still waits for its
  // children.
  Destroy(&game.Get<SceneObject>("First"));
  Run(15);
  EXPECT_EQ(ends, 1);

  menu.PopIn({}, [&] { ++ends; });
  // After 1.1 s the menu's own second is over but its last child is still moving, so the end is
  // pending when the whole screen is destroyed.
  Run(11);
  Destroy(&menu.GetObject());
  Run(5);
  EXPECT_EQ(ends, 1) << "a screen that goes as a whole reports nothing";
}

TEST_F(ScreenTweensTest, ANumberCountsToItsNewestValue) {
  auto& money = game.Get<LumapaneTextInt>("Money");
  money.SetValue(100);
  EXPECT_EQ(TextOf("Money"), "100") << "the first value just shows";
  money.SetValue(200);
  EXPECT_FLOAT_EQ(ScaleOf("Money"), 1.2f);
  Run(5);
  EXPECT_EQ(TextOf("Money"), "150");
  money.SetValue(50);
  Run(7);
  // The new count starts from the 150 on show: 150 - 100 * 0.7 = 80. The first count would have
  // ended 0.5 s into this stretch.
  EXPECT_EQ(TextOf("Money"), "80") << "the end of the first count doesn't make it jump";
  // Deactivation drops the count and shows its target at once; a value set afterwards appears
  // without counting.
  money.SetActive(false);
  EXPECT_EQ(TextOf("Money"), "50");
  money.SetValue(7);
  Run(1);
  EXPECT_EQ(TextOf("Money"), "7");
}

TEST_F(ScreenTweensTest, ATextSwellsOnlyWhenItChanges) {
  auto& title = game.Get<LumapaneText>("Title");
  title.SetValue("One");
  title.SetValue("One");
  // Neither the first value nor a repeated one makes the text swell.
  EXPECT_EQ(ScaleOf("Title"), 1);
  title.SetValue("Two");
  EXPECT_EQ(TextOf("Shadow"), "Two");
  EXPECT_FLOAT_EQ(ScaleOf("Title"), 1.2f);
  Run(3);
  EXPECT_EQ(ScaleOf("Title"), 1);
}

TEST_F(ScreenTweensTest, EveryParticleArrivesAndIsCountedOnce) {
  game.Load(
      R"([ { "name": "Coins", "components": { "ParticleSystem": { "playsWhenEnabled": false, "startLifetime": [0.5, 1] } } },
    { "name": "Purse", "position": [40, 30, 0], "components": { "LumapaneParticleAbsorber": { "ps": "/Coins" } } } ])");
  auto& coins = game.Get<ParticleSystem>("Coins");
  int arrivals = 0;
  game.Get<LumapaneParticleAbsorber>("Purse").SetOnParticleAbsorbed([&] { ++arrivals; });
  coins.Emit(40);
  // Seventy frames of 1/60 s outlast the longest lifetime of one second.
  for (int frame = 0; frame < 70; ++frame) {
    game.Step();
    // Looks at coins in their last frame of life. They start at the origin, 50 from the purse at
    // (40, 30), and depth is left out of the distance.
    for (const Particle& coin : coins.GetParticles())
      if (coin.remainingLife < 1 / 60.0f)
        EXPECT_LT(Distance(coin.position, Vector3(40, 30, coin.position.z)), 12) << "it set out 50 away";
  }
  EXPECT_EQ(arrivals, 40);
}

}  // namespace
}  // namespace gearlock

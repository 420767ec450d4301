/*
 * Builds small scenes from JSON text and checks where their rectangles and labels end up. The JSON
 * goes through Screenful, which puts it under a canvas made for 1000 by 500 units, and PixelsOf
 * turns a rectangle back into a short text to compare with. Many checks come twice, once straight
 * after a change and once after Step, because a place must be right at once and must also survive
 * the next frame. Where exact pixels are compared, the resolution is set before the scene is
 * loaded.
 */
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/ui/Ui.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// The rectangle's pixels on the screen, as "x y width height".
std::string PixelsOf(const Rectangle& rectangle) {
  // Corner 0 is the lower left and corner 2 the opposite one, so their difference is the size.
  // Heights count from the bottom of the screen: a box that ends 30 below the top of a 500 high
  // screen and is 50 high has y = 420.
  const auto corners = rectangle.WorldCorners();
  const Vector3 size = corners[2] - corners[0];
  char text[80];
  std::snprintf(text, sizeof text, "%d %d %d %d", RoundToInt(corners[0].x), RoundToInt(corners[0].y),
                RoundToInt(size.x), RoundToInt(size.y));
  return text;
}

// Takes the children as JSON objects separated by commas, without the brackets around them. At
// 1000x500 one unit is one pixel, at 2400x1200 it is 2.4.
std::string Screenful(const std::string& children) {
  return R"([{ "name": "Screen", "components": { "Canvas": {}, "CanvasScaler": { "referenceSize": [1000, 500] } }, "children": [)" +
         children + "] }]";
}

}  // namespace

TEST(UiLayout, AnchorsHoldThingsOnScreensOfAllShapes) {
  // A null stands for a size that isn't checked. Margins run left, bottom, right, top: [10, 20,
  // 30, 40] leaves 1000 - 10 - 30 = 960 by 500 - 20 - 40 = 440. The 0.894 is the root of 0.8 *
  // 1.0, the shares of the reference width and height, and a stretched rectangle must still fill
  // exactly 800 by 500 with it.
  const struct {
    const char* rectangle;
    const char *at1000x500, *at2400x1200, *at800x500;  // the last one is narrower: units are 0.894 pixels
  } cases[] = {
      {R"({ "anchors": "top-left", "position": [20, -30], "size": [100, 50] })", "20 420 100 50", "48 1008 240 120",
       nullptr},
      {R"({ "anchors": "bottom-right", "position": [-10, 10], "size": [100, 50] })", "890 10 100 50", "2136 24 240 120",
       nullptr},
      {R"({ "size": [100, 50] })", "450 225 100 50", "1080 540 240 120", nullptr},
      {R"({ "anchors": "stretch", "margins": [10, 20, 30, 40] })", "10 20 960 440", "24 48 2304 1056", nullptr},
      {R"({ "anchors": "stretch" })", "0 0 1000 500", "0 0 2400 1200", "0 0 800 500"},
      {R"({ "anchors": "stretch-top", "size": [0, 100] })", "0 400 1000 100", "0 960 2400 240", nullptr},
      {R"({ "anchors": [0.25, 0.5], "pivot": [0, 0], "size": [10, 10] })", "250 250 10 10", "600 600 24 24", nullptr},
  };
  for (const auto& test : cases) {
    // The first entry is spelled out as a tuple to give the list its type, which the braces after
    // it then take on.
    for (const auto& [width, height, expected] :
         {std::tuple(1000, 500, test.at1000x500), {2400, 1200, test.at2400x1200}, {800, 500, test.at800x500}}) {
      if (!expected) continue;
      TestGame game;
      Application::Current().SetResolution(width, height, false);
      game.Load(Screenful(R"({ "name": "Thing", "components": { "Rectangle": )" + std::string(test.rectangle) + "} }"));
      // No frame has run yet, so this fails if the place is worked out only during a step.
      EXPECT_EQ(PixelsOf(game.Get<Rectangle>("Thing")), expected) << test.rectangle << " at once";
      game.Step();
      EXPECT_EQ(PixelsOf(game.Get<Rectangle>("Thing")), expected) << test.rectangle;
    }
  }
}

TEST(UiLayout, CodeMovesRectanglesAndReadsThemBackAtOnce) {
  TestGame game;
  Application::Current().SetResolution(1000, 500, false);
  game.Load(Screenful(R"({ "name": "Panel", "components": { "Rectangle": { "size": [200, 100] } }, "children": [
      { "name": "Bar", "components": { "Rectangle": { "anchors": "stretch-left", "size": [20, 0], "margins": 10 } } } ] })"));
  auto& panel = game.Get<Rectangle>("Panel");
  auto& bar = game.Get<Rectangle>("Bar");
  // The bar stretches along the panel's height with a margin of 10 at both ends: 100 - 20 = 80,
  // and 180 once the panel is 200 high. Across, the margin has no effect, so the bar stands at the
  // panel's left edge, x = 350.
  EXPECT_EQ(bar.Size(), Vector2(20, 80));
  panel.SetSize({300, 200});
  EXPECT_EQ(bar.Size(), Vector2(20, 180));
  EXPECT_EQ(PixelsOf(bar), "350 160 20 180");

  // A marker follows a point of the view.
  panel.SetAnchoredPosition({0, 0});
  // Both anchors on one point make the rectangle hang on that point: 0.1 * 1000 and 0.2 * 500 give
  // (100, 100), where the panel's middle now lies.
  panel.SetAnchors({0.1f, 0.2f}, {0.1f, 0.2f});
  EXPECT_EQ(panel.GetObject().Position(), Vector3(100, 100, 0));

  // Whoever moves the object moves the rectangle.
  panel.GetObject().SetPosition({500, 250, 0});
  // The anchored position is counted from the anchor point: (500, 250) - (100, 100). The step
  // after it makes sure that layout doesn't put the object back to where it was.
  EXPECT_EQ(panel.AnchoredPosition(), Vector2(400, 150));
  game.Step();
  EXPECT_EQ(panel.GetObject().Position(), Vector3(500, 250, 0));

  // Moves the lower left corner to the anchor point (100, 100) and leaves the upper right one at
  // (650, 350), hence 550 by 250. The screen point (500, 250) is then (400, 150) away from that
  // lower left corner.
  panel.SetOffsetMin({0, 0});
  EXPECT_EQ(panel.Size(), Vector2(550, 250));
  EXPECT_EQ(panel.ScreenToLocal({500, 250}), panel.LocalRect().Min() + Vector2(400, 150));
}

TEST(UiLayout, ContainersPlaceActiveChildrenInOrder) {
  // The box is 300 by 100 at the screen's origin. The centred row needs 100 + 40 + 20 = 160, so it
  // starts at (300 - 160) / 2 = 70. The spread column has 100 - 30 = 70 left over for two gaps of
  // 35, hence 90, 45 and 0. Two cells of 140 with a gap of 20 just fill the grid's width, so D
  // begins a second row.
  const struct {
    const char* container;
    std::vector<const char*> places;  // of A, C and D; B is inactive
  } cases[] = {
      {R"("HorizontalLayout": { "spacing": 10, "padding": 5 })", {"5 85 100 10", "115 85 40 10", "165 85 20 10"}},
      {R"("HorizontalLayout": { "alignment": "Center", "fillsAcross": true })",
       {"70 0 100 100", "170 0 40 100", "210 0 20 100"}},
      {R"("VerticalLayout": { "spacing": 10, "alignment": "TopRight" })",
       {"200 90 100 10", "260 70 40 10", "280 50 20 10"}},
      {R"("VerticalLayout": { "spreads": true })", {"0 90 100 10", "0 45 40 10", "0 0 20 10"}},
      {R"("GridLayout": { "cellSize": [140, 30], "spacing": [20, 10] })",
       {"0 70 140 30", "160 70 140 30", "0 30 140 30"}},
  };
  for (const auto& test : cases) {
    TestGame game;
    Application::Current().SetResolution(1000, 500, false);
    // C has other anchors than A and D, and must line up with them all the same.
    game.Load(Screenful(
        R"({ "name": "Box", "components": { "Rectangle": { "anchors": "bottom-left", "size": [300, 100] }, )" +
        std::string(test.container) + R"(}, "children": [
      { "name": "A", "components": { "Rectangle": { "size": [100, 10] } } },
      { "name": "B", "active": false, "components": { "Rectangle": { "size": [100, 10] } } },
      { "name": "C", "components": { "Rectangle": { "size": [40, 10], "anchors": "top-left" } } },
      { "name": "D", "components": { "Rectangle": { "size": [20, 10] } } } ] })"));
    game.Get<LayoutContainer>("Box").LayOutNow();
    const char* names[] = {"A", "C", "D"};
    for (int i = 0; i < 3; ++i)
      EXPECT_EQ(PixelsOf(game.Get<Rectangle>(names[i])), test.places[size_t(i)]) << test.container << names[i];
    // Later frames must leave the children where LayOutNow put them.
    game.Step(3);
    for (int i = 0; i < 3; ++i)
      EXPECT_EQ(PixelsOf(game.Get<Rectangle>(names[i])), test.places[size_t(i)]) << test.container << names[i];
  }
}

TEST(UiLayout, SizesFollowTheirContent) {
  TestGame game;
  Application::Current().SetResolution(1000, 500, false);
  game.Load(Screenful(
      R"({ "name": "List", "components": { "Rectangle": { "size": [300, 10] }, "VerticalLayout": { "padding": 20, "fillsAcross": true }, "FitContent": {} },
    "children": [
      { "name": "Text", "components": { "Label": { "text": "short", "fontSize": 20 }, "FitContent": {} } },
      { "name": "Rest", "components": { "Rectangle": { "size": [10, 50] } } } ] })"));
  game.Step();
  // The height of one line depends on the font, so it is measured here and the later sums are
  // built on it.
  const float line = game.Get<Rectangle>("Text").Height();
  EXPECT_GT(line, 20);
  EXPECT_LT(line, 40);
  // Padding of 20 above and below, the 50 of Rest, and the line. The width is the list's 300
  // without its padding on both sides, 260.
  EXPECT_FLOAT_EQ(game.Get<Rectangle>("List").Height(), 40 + 50 + line);
  EXPECT_EQ(game.Get<Rectangle>("Text").Width(), 260);

  game.Get<Label>("Text").SetText("a text that is much too long to stand in one line of such a narrow list");
  game.Step();
  EXPECT_FLOAT_EQ(game.Get<Rectangle>("Text").Height(), game.Get<Label>("Text").PreferredHeight());
  // Growth has to pass from the text to the list around it within the single step above. The text
  // now takes more than two lines.
  EXPECT_GT(game.Get<Rectangle>("List").Height(), 40 + 50 + line * 2);
}

TEST(UiLayout, TweensMayMoveWhatAContainerHasPlaced) {
  TestGame game;
  game.Load(Screenful(R"({ "name": "Row", "components": { "HorizontalLayout": {} }, "children": [
    { "name": "Card", "components": { "Rectangle": { "size": [10, 10] } } } ] })"));
  game.Step();
  auto& card = game.Get<Rectangle>("Card");
  // The place is kept as a value, since the card moves away from it and must come back to it.
  const Vector2 place = card.AnchoredPosition();
  card.SetAnchoredPosition(place + Vector2(0, 40));
  game.Step();
  // A frame in which nothing about the layout has changed must not undo the move. A container that
  // laid out in every frame would fight with a tween. An explicit LayOutNow does put the card
  // back.
  EXPECT_EQ(card.AnchoredPosition(), place + Vector2(0, 40));
  game.Get<LayoutContainer>("Row").LayOutNow();
  EXPECT_EQ(card.AnchoredPosition(), place);
}

TEST(UiText, BoundsAreThoseOfThePresentText) {
  TestGame game;
  game.Load(Screenful(R"({ "name": "Screen label", "components": { "Label": { "text": "I", "fontSize": 40 } } })"));
  auto& label = game.Get<Label>("Screen label");
  // A copy, so it still holds the bounds of the single letter after the text has changed.
  const Rect before = label.TextBounds();
  EXPECT_NEAR(before.Center().x, 0, 0.5f);
  label.SetText("Wide text<br>in two lines");
  // No step in between: the bounds must be worked out anew when they are asked for.
  EXPECT_GT(label.TextBounds().height, before.height * 1.9f);
  EXPECT_GT(label.TextBounds().width, before.width * 4);

  game.Load(R"([{ "name": "World label", "components": { "WorldLabel": { "text": "I", "fontSize": 40 } } }])");
  // The same letter at the same font size is a hundred times smaller in the world than on a
  // canvas.
  EXPECT_NEAR(game.Get<WorldLabel>("World label").TextBounds().height, before.height / 100, 0.001f);
}

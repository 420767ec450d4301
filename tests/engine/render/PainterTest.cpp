#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/render/Painter.h"
#include "engine/render/Text.h"
#include "engine/render/Window.h"
#include "tests/support/PlainDrawing.h"

namespace engine {
namespace {

class PainterTest : public testing::Test {
 protected:
  void SetUp() override {
    WindowOptions options;
    options.width = 320;
    options.height = 200;
    options.isHidden = true;
    window = Window::Open(options);
    painter = std::make_unique<Painter>(*window);
    painter->Begin();
    painter->Look(View::Screen({320, 200}));
  }

  Drawing Square(const std::string& color) { return Drawing::Open(PlainDrawingFile(color, 40, 20)); }

  Picture Finish() {
    painter->End();
    return window->Capture();
  }

  std::unique_ptr<Window> window;
  std::unique_ptr<Painter> painter;
};

TEST_F(PainterTest, PictureStandsWhereItWasPut) {
  const Drawing red = Square("red");
  ASSERT_EQ(red.size, Vector2(40, 20));
  painter->Transform(Matrix4::Translate({100, 50}));
  painter->DrawPicture(red, {0, 0, 80, 40});
  const Picture frame = Finish();
  const struct {
    int x, y;  // from the upper left
    bool isRed;
  } places[] = {{102, 147, true},  {178, 112, true},  {140, 130, true}, {97, 130, false},
                {183, 130, false}, {140, 106, false}, {140, 153, false}};
  for (const auto& place : places)
    EXPECT_EQ(frame.At(place.x, place.y), place.isRed ? Color32(255, 0, 0) : Color32(0, 0, 0))
        << place.x << " " << place.y;
}

TEST_F(PainterTest, AFrameIsDrawnWithoutItsEmptyMiddle) {
  const std::string file = fmt::format("{}frame-{}.svg", testing::TempDir(), getpid());
  std::ofstream(file) << R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40" data-border="16 10 12 14">)"
                         R"(<path d="M0 0H40V40H0z M4 3V36H34V3z" fill="red" fill-rule="evenodd"/></svg>)";
  painter->DrawPanel(Drawing::Open(file), {100, 50, 120, 80});
  const Picture frame = Finish();
  std::filesystem::remove(file);
  for (int y = 0; y < 80; ++y)  // from the top
    for (int x = 0; x < 120; ++x) {
      const bool isRed = x < 4 || x >= 114 || y < 3 || y >= 76;
      ASSERT_EQ(frame.At(100 + x, 70 + y), isRed ? Color32(255, 0, 0) : Color32(0, 0, 0)) << x << " " << y;
    }
  EXPECT_EQ(painter->GetCounts().triangles, 16);
}

TEST_F(PainterTest, AnOutlineDoesNotTraceWhatWasOnThePageBefore) {
  painter->DrawPicture(Square("blue"), {0, 0, 320, 160});
  painter->End();
  painter->Forget();
  painter->Begin();
  painter->Look(View::Screen({320, 200}));
  const Drawing nothing = Square("none");
  painter->DrawPicture(nothing, {100, 80, 40, 20}, {.outline = Color::White()});
  const Picture frame = Finish();
  int lit = 0;
  for (int y = 0; y < frame.height; ++y)
    for (int x = 0; x < frame.width; ++x) lit += frame.At(x, y) != Color32(0, 0, 0);
  EXPECT_EQ(lit, 0);
}

TEST_F(PainterTest, AnOutlineLiesBetweenWhatWasDrawnBeforeAndAfter) {
  const Drawing red = Square("red"), blue = Square("blue");
  painter->DrawPicture(blue, {60, 50, 200, 100});
  painter->DrawPicture(red, {120, 80, 80, 40}, {.outline = Color::White()});
  painter->DrawPicture(blue, {160, 50, 100, 100});
  const Picture frame = Finish();
  const Color32 white(255, 255, 255), expected[] = {{0, 0, 255}, white, {255, 0, 0}, {0, 0, 255}, {0, 0, 255}};
  const int places[] = {100, 119, 140, 180, 201};
  for (size_t i = 0; i < std::size(places); ++i) EXPECT_EQ(frame.At(places[i], 100), expected[i]) << places[i];
}

TEST_F(PainterTest, PicturesBoxesAndLettersGoOutTogether) {
  const Drawing red = Square("red"), blue = Square("blue");
  for (int i = 0; i < 50; ++i) painter->DrawPicture(i % 2 ? red : blue, {i * 5.0f, 10, 30, 15});
  painter->DrawBox({0, 100, 20, 20}, Color::Green());
  painter->DrawText(LayOutText("Ready 準備", {}), {50, 180});
  painter->End();
  EXPECT_EQ(painter->GetCounts().draws, 1);
  EXPECT_GT(painter->GetCounts().triangles, 100);
}

TEST_F(PainterTest, InPlayNoLetterOfANewTextIsEverMissing) {
  painter->SetHurried(true);
  const auto draw = [&](const std::string& text, float size) {
    painter->Begin();
    painter->Look(View::Screen({320, 200}));
    painter->DrawText(LayOutText(text, {.size = size}), {0, 200});
    painter->End();
    return painter->GetCounts().triangles / 2;
  };
  for (int frame = 0; frame < 12; ++frame) draw("", 20);  // the first frames of a scene paint any number
  const std::string text = "abcdefghijklmnopqrst";
  EXPECT_LT(draw(text, 8), 20);
  EXPECT_TRUE(window->keepsPicture);
  for (int frame = 0; frame < 4 && window->keepsPicture; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    draw(text, 8);
  }
  for (float size = 9; size < 40; size += 1.5f) {
    EXPECT_EQ(draw(text, size), 20) << size;
    EXPECT_FALSE(window->keepsPicture) << size;
  }
}

TEST_F(PainterTest, ANewScreenWaitsForItsPicturesAndPlayDoesNotStopForSmallOnes) {
  painter->SetHurried(true);
  const auto draw = [&](const std::vector<Drawing>& drawings, float width) {
    painter->Begin();
    painter->Look(View::Screen({320, 200}));
    for (const Drawing& drawing : drawings) painter->DrawPicture(drawing, {0, 0, width, width / 2});
    painter->End();
    return painter->GetCounts().triangles / 2;
  };
  for (int frame = 0; frame < 12; ++frame) draw({}, 0);  // the first frames of a scene paint any number
  EXPECT_LT(draw({Square("red"), Square("blue"), Square("lime"), Square("cyan")}, 10), 4);
  EXPECT_FALSE(window->keepsPicture);
  const std::vector<Drawing> screen = {Square("gray"), Square("pink"), Square("tan"), Square("navy")};
  int shown = draw(screen, 200);
  EXPECT_LT(shown, 4);
  EXPECT_TRUE(window->keepsPicture);
  for (int frame = 0; frame < 4 && window->keepsPicture; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    shown = draw(screen, 200);
  }
  EXPECT_EQ(shown, 4);
  EXPECT_FALSE(window->keepsPicture);
}

TEST_F(PainterTest, TankColoursTakeThePlaceOfPureOnes) {
  Tint tint;
  tint.recolor.red = {0, 128, 255};
  painter->DrawPicture(Square("red"), {0, 0, 40, 20}, tint);
  painter->DrawPicture(Square("#808080"), {50, 0, 40, 20}, tint);
  painter->DrawPicture(Square("red"), {100, 0, 40, 20});
  const Picture frame = Finish();
  EXPECT_EQ(frame.At(20, 190), Color32(0, 128, 255));
  EXPECT_EQ(frame.At(70, 190), Color32(128, 128, 128));
  EXPECT_EQ(frame.At(120, 190), Color32(255, 0, 0));
}

TEST_F(PainterTest, ClipHidesWhatLiesOutside) {
  painter->Clip(Rect(10, 10, 20, 20));
  painter->DrawBox({0, 0, 320, 200}, Color::White());
  const Picture frame = Finish();
  EXPECT_EQ(frame.At(15, 200 - 15), Color32(255, 255, 255));
  EXPECT_EQ(frame.At(35, 200 - 15), Color32(0, 0, 0));
}

TEST(MeshDataTest, ShapesFaceOutwards) {
  for (const char* name : {"Box", "Sphere", "Cylinder", "SmallCylinder", "Capsule", "Wedge", "Cone", "RoundedBox"}) {
    const MeshData mesh = MeshData::Shape(name);
    ASSERT_FALSE(mesh.vertices.empty()) << name;
    ASSERT_TRUE(mesh.IsSound()) << name;
    for (size_t i = 0; i + 2 < mesh.parts[0].size(); i += 3) {
      const Vector3 &a = mesh.vertices[mesh.parts[0][i]], &b = mesh.vertices[mesh.parts[0][i + 1]],
                    &c = mesh.vertices[mesh.parts[0][i + 2]];
      EXPECT_GE(Dot(Cross(b - a, c - a), (a + b + c) / 3), -1e-6f) << name << " triangle " << i / 3;
    }
  }
}

TEST(TextTest, NoParagraphEndsWithAShortWordAlone) {
  const auto lastLine = [](const std::string& upToBreak, const std::string& rest) {
    TextStyle style;
    style.box = {LayOutText(upToBreak, style).preferred.x + 1, 400};
    const TextLayout text = LayOutText(upToBreak + " " + rest, style);
    const float base = text.glyphs.back().position.y;
    std::string letters;
    for (const TextGlyph& glyph : text.glyphs)
      if (glyph.position.y == base) letters += static_cast<char>(glyph.code);
    return letters;
  };
  EXPECT_EQ(lastLine("The old road is blocked. Clear", "it."), "Clearit.");
  EXPECT_EQ(lastLine("The old road is blocked by", "hedgehogs."), "hedgehogs.");
  EXPECT_EQ(lastLine("Trampolines ahead", "go"), "go") << "the line above would be as lonely";
}

TEST(TextTest, TagsChangeLettersAndUnknownOnesStay) {
  Drawing key;
  key.size = {20, 20};
  TextStyle style;
  style.findSprite = [&](std::string_view name, int index) { return name == "A" || index == 0 ? &key : nullptr; };
  const TextLayout text = LayOutText(
      "a<color=#ff0000>b</color><size=48>c</size>d<sprite name=\"A\"><sprite index=0><sprite name=Z>", style);
  ASSERT_EQ(text.glyphs.size(), 6u);
  EXPECT_EQ(text.glyphs[0].color, Color::White());
  EXPECT_EQ(text.glyphs[1].color, Color::Red());
  EXPECT_EQ(text.glyphs[2].fontSize, 48);
  EXPECT_EQ(text.glyphs[3].fontSize, 24);
  EXPECT_EQ(text.glyphs[4].drawing, &key);
  EXPECT_EQ(text.glyphs[5].drawing, &key);

  const std::pair<const char*, const char*> plain[] = {{"1 < 2 > 0", "1 < 2 > 0"},
                                                       {"<unknown>x", "<unknown>x"},
                                                       {"a<br>b", "a\nb"},
                                                       {"<b>x</b> <s>y</s>", "x y"},
                                                       {"<color=nothing>x", "<color=nothing>x"},
                                                       {"<mark=#333333 padding=\"10, 10, 0, 0\">準備", "準備"},
                                                       {"open <", "open <"},
                                                       {"<sprite>", "<sprite>"}};
  for (const auto& [source, expected] : plain) EXPECT_EQ(PlainText(source), expected) << source;
}

TEST(TextTest, WrapsAtWordsAndBetweenCharacters) {
  TextStyle style;
  style.box = {200, 0};
  const TextLayout english = LayOutText("Load the shells and fire the big cannon", style);
  EXPECT_GT(english.lines, 1);
  EXPECT_LE(english.bounds.width, 200);
  EXPECT_GT(english.preferred.x, 200);
  EXPECT_FLOAT_EQ(english.preferred.y, LayOutText("x", style).preferred.y * english.lines);

  const TextLayout japanese = LayOutText("弾を入れて大砲を撃て！早く戦車を直してください。", style);
  EXPECT_GT(japanese.lines, 1);
  EXPECT_LE(japanese.bounds.width, 200);

  EXPECT_EQ(LayOutText("Unbreakablesupercalifragilistic", style).lines, 2);
}

TEST(TextTest, LettersThatFitIntoEachOtherMoveCloser) {
  const auto width = [](const char* text) { return LayOutText(text, {}).preferred.x; };
  EXPECT_LT(width("AVAV"), 2 * (width("A") + width("V")) - 1);
  EXPECT_NEAR(width("HHHH"), 4 * width("H"), 0.01f);
  EXPECT_NEAR(width("です。"), 3 * width("弾"), 0.01f) << "each fills a square";
}

TEST(TextTest, ShrinksUntilItFits) {
  TextStyle style;
  style.size = 60;
  style.smallestSize = 10;
  style.box = {300, 60};
  const TextLayout text = LayOutText("Waiting for the other players", style);
  EXPECT_LT(text.fontSize, 60);
  EXPECT_GT(text.fontSize, 15);
  EXPECT_LE(text.bounds.height, 60.1f);
  style.smallestSize = 50;
  EXPECT_EQ(LayOutText("Waiting for the other players", style).fontSize, 50);
}

TEST(TextTest, ShrinksBeforeItCutsAWordAndBreaksAfterAHyphen) {
  TextStyle style;
  style.size = 40;
  style.smallestSize = 10;
  style.box = {200, 200};
  EXPECT_EQ(LayOutText("Geschwindigkeit", style).lines, 1);
  const TextLayout joined = LayOutText("Bobine-foudre", style);
  EXPECT_EQ(joined.lines, 2);
  EXPECT_EQ(joined.fontSize, 40);
}

}  // namespace
}  // namespace engine

#include <gtest/gtest.h>

#include "engine/math/Palette.h"

namespace engine {

TEST(Palette, NamesMayCarryAnOpacity) {
  Palette::Add("", "test-plum", Color32(128, 0, 64));
  EXPECT_EQ(ColorToHex(Palette::Find("test-plum").value()), "800040FF");
  EXPECT_EQ(ColorToHex(Palette::Find("test-plum/0.2").value()), "80004033");
  for (const char* wrong : {"test-pear", "test-plum/", "test-plum/80", "test-plum/half"})
    EXPECT_FALSE(Palette::Find(wrong)) << wrong;
}

TEST(Palette, AContentsColoursHoldWhileAGameWithItRuns) {
  Palette::Add("orchard", "test-apple", Color::Red());
  EXPECT_FALSE(Palette::Find("test-apple"));
  for (const char* content : {"orchard", "", "orchard"}) Palette::Begin(content);
  Palette::End("orchard");
  EXPECT_FALSE(Palette::Find("test-apple"));
  Palette::End("");
  EXPECT_TRUE(Palette::Find("test-apple"));
  Palette::End("orchard");
  EXPECT_FALSE(Palette::Find("test-apple"));
}

TEST(Palette, OnlyThePaintsOfADrawingAreReplaced) {
  Palette::Add("", "test-plum", Color32(128, 0, 64));
  std::string unknown;
  EXPECT_EQ(Palette::ResolveInDrawing(R"(<g id="test-plum" fill="none" stroke="test-plum" fill="#123"/>)", &unknown),
            R"(<g id="test-plum" fill="none" stroke="#800040" fill="#123"/>)");
  EXPECT_EQ(unknown, "");
  Palette::ResolveInDrawing(R"(<g fill="test-pear"/>)", &unknown);
  EXPECT_EQ(unknown, "test-pear");
}

}  // namespace engine

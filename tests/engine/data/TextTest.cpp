#include <gtest/gtest.h>

#include "engine/data/Md5.h"
#include "engine/data/Text.h"

namespace engine {
namespace {

TEST(Text, FillsPatterns) {
  EXPECT_EQ(FormatPattern("{0}/{1}/{0}", "UI", std::string("{1}")), "UI/{1}/UI");
  EXPECT_EQ(FormatPattern("{0}% {1} {2} {", 0.3f * 100, true, 7), "30% True 7 {");
  EXPECT_EQ(FormatPattern("{1} {x} {", 1), "{1} {x} {");
}

TEST(Text, WritesNumbersForPeople) {
  const struct {
    float value;
    const char* text;
  } cases[] = {{30, "30"},      {1.0f / 3, "0.3333333"}, {-0.0f, "0"},
               {1e7f, "1E+07"}, {1234567, "1234567"},    {0.00001f, "1E-05"}};
  for (const auto& [value, text] : cases) EXPECT_EQ(GeneralText(value), text);
}

TEST(Text, ReadsNumbers) {
  const struct {
    const char* text;
    std::optional<int> whole;
    std::optional<float> number;
  } cases[] = {{"12", 12, 12.0f},
               {"-3", -3, -3.0f},
               {"+4", 4, 4.0f},
               {"1.5", {}, 1.5f},
               {"1e2", {}, 100.0f},
               {"", {}, {}},
               {" 1", {}, {}},
               {"1x", {}, {}},
               {"+-1", {}, {}},
               {"1,5", {}, {}},
               {"nan", {}, {}},
               {"inf", {}, {}},
               {"99999999999", {}, 99999999999.0f}};
  for (const auto& [text, whole, number] : cases) {
    EXPECT_EQ(ParseInt(text), whole) << text;
    EXPECT_EQ(ParseFloat(text), number) << text;
  }
  EXPECT_EQ(ReadInt(" 12\r\n"), 12);
  EXPECT_EQ(ReadInt("twelve", -1), -1);
}

TEST(Text, ChangesCaseOfAccentedLetters) {
  EXPECT_EQ(ToUpper("tank é ñ ž ő я ё ω 漢 😀 ß ÿ đ ạ"), "TANK É Ñ Ž Ő Я Ё Ω 漢 😀 ß Ÿ Đ Ạ");
  EXPECT_EQ(ToLower("TANK É Ñ Ž Ő Я Ё Ω 漢 😀 ß Ÿ Đ Ạ ×"), "tank é ñ ž ő я ё ω 漢 😀 ß ÿ đ ạ ×");
}

TEST(Text, SplitsAndCuts) {
  EXPECT_EQ(Split("a,,b,", ","), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(Split("", ","), std::vector<std::string>{""});
  EXPECT_EQ(Replace("Faction_Red", "Faction_", ""), "Red");
  EXPECT_EQ(Trim(" \t a b\n"), "a b");
  EXPECT_EQ(Trim("  "), "");
  EXPECT_EQ(CutText("aé", 2), "a");
  EXPECT_EQ(CutText("aé", 3), "aé");
  EXPECT_EQ(Utf16Length("aé漢😀"), 5u);
}

TEST(Text, TellsValidUtf8) {
  for (const char* text : {"", "aé漢😀", "\xF4\x8F\xBF\xBF"}) EXPECT_TRUE(IsUtf8(text));
  for (const char* text : {"\x80", "\xC3", "\xC0\xAF", "\xE0\x80\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xFF"})
    EXPECT_FALSE(IsUtf8(text));
  EXPECT_EQ(ToValidUtf8("a\xFFé漢😀\xC3"), "a\uFFFDé漢😀\uFFFD");
}

TEST(Text, FindsMatches) {
  const auto found = FindMatches("Wait{300} now{}", "\\{(.*?)\\}");
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].position, 4u);
  EXPECT_EQ(found[0].length, 5u);
  EXPECT_EQ(found[0].groups, std::vector<std::string>{"300"});
  EXPECT_EQ(found[1].groups, std::vector<std::string>{""});
  EXPECT_TRUE(FindMatches("{" + std::string(4000, '.'), "\\{(.*?)\\}").empty());
}

TEST(Text, Md5MatchesTheStandard) {
  EXPECT_EQ(Md5Text(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5Text("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Md5Text("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
            "57edf4a22be3c955ac49da2e2107b67a");
  EXPECT_EQ(Md5Text(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
}

}  // namespace
}  // namespace engine

#include <gtest/gtest.h>

#include <cstring>
#include <limits>

#include "engine/data/Json.h"

namespace engine {
namespace {

std::string ErrorOf(std::string_view text) {
  try {
    Json::Parse(text, "a.json");
  } catch (const JsonError& error) {
    return error.what();
  }
  return "none";
}

TEST(Json, KeepsOrderKindsAndLines) {
  const Json json = Json::Parse(
      "// note\n{ \"b\": 1, \"a\": 1.0,\n\"t\": \"\\u00e9\\ud83d\\ude00\\n\", \"l\": [true, null,\n-2e1] }");
  ASSERT_EQ(json.Members().size(), 4u);
  EXPECT_EQ(json.Members()[0].first, "b");
  EXPECT_EQ(json.Find("b")->kind(), Json::Kind::Int);
  EXPECT_EQ(json.Find("a")->kind(), Json::Kind::Float);
  EXPECT_EQ(json.Find("t")->AsText(), "é😀\n");
  EXPECT_EQ(json.Find("l")->line(), 3);
  EXPECT_EQ(json.Find("l")->Items()[2].line(), 4);
  EXPECT_EQ(json.Find("l")->Items()[2].AsNumber(), -20);
  EXPECT_EQ(json.Find("c"), nullptr);
  EXPECT_EQ(json.Write(), "{\"b\":1,\"a\":1.0,\"t\":\"é😀\\n\",\"l\":[true,null,-20.0]}");
  EXPECT_EQ(Json::Parse(json.Write(true)).Write(), json.Write());
}

TEST(Json, NamesThePlaceOfAnError) {
  const struct {
    const char* text;
    const char* error;
  } cases[] = {
      {"{\"a\": 1,\n\"a\": 2}", "a.json:2: \"a\" stands here twice"},
      {"{\"a\": \n}", "a.json:2: expected a value"},
      {"[1, 2", "a.json:1: expected , or ]"},
      {"", "a.json:1: the text ends too early"},
      {"// only a comment", "a.json:1: the text ends too early"},
      {"1 2", "a.json:1: unexpected text after the end"},
      {"01", "a.json:1: a number can't start with 0"},
      {"[1.]", "a.json:1: expected a digit"},
      {"\"\xC0\x80\"", "a.json:1: text is not valid UTF-8"},
      {"\"\xE2\x82", "a.json:1: text is not valid UTF-8"},
      {"\"\\ud800\"", "a.json:1: half a character after \\u"},
      {"\"\\u00", "a.json:1: expected four hexadecimal digits after \\u"},
      {"\"\\", "a.json:1: unknown escape in text"},
      {"nul", "a.json:1: expected a value"},
  };
  for (const auto& [text, error] : cases) EXPECT_EQ(ErrorOf(text), error) << text;

  const Json json = Json::Parse("{\n\"speed\": \"fast\"}");
  try {
    json.Find("speed")->AsNumber();
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_STREQ(error.what(), "line 2: expected a number, found text");
  }
}

TEST(Json, SurvivesHostileText) {
  EXPECT_NE(ErrorOf(std::string(1'000'000, '[')).find("nested too deeply"), std::string::npos);
  std::string wide = "{";
  for (int i = 0; i < 100'000; ++i) wide += "\"" + std::to_string(i) + "\":0,";
  EXPECT_NE(ErrorOf(wide + "\"77\":0}").find("\"77\" stands here twice"), std::string::npos);
  EXPECT_EQ(Json::Parse("1" + std::string(5000, '0')).AsNumber(), std::numeric_limits<double>::infinity());
  EXPECT_EQ(Json::Parse("-1e99999999999999999999").AsNumber(), -std::numeric_limits<double>::infinity());
  EXPECT_EQ(Json::Parse("1e-99999999999999999999").AsNumber(), 0);
  EXPECT_EQ(Json::Parse("9223372036854775808").kind(), Json::Kind::Float);
}

TEST(Json, NumbersReadBackExactly) {
  for (const float value : {0.1f, 1.0f, -0.0f, 3.4028235e38f, 1e-45f, 16777216.0f, 1e20f, 7.038531e-26f,
                            std::numeric_limits<float>::infinity()}) {
    const std::string text = Json(value).Write();
    EXPECT_NE(text.find('.'), std::string::npos) << text;
    const float read = static_cast<float>(Json::Parse(text).AsNumber());
    EXPECT_EQ(std::memcmp(&read, &value, sizeof value), 0) << text;
  }
  EXPECT_EQ(Json(0.1f).Write(), "0.1");
  EXPECT_EQ(Json::Parse(Json(0.1 + 0.2).Write()).AsNumber(), 0.1 + 0.2);
  EXPECT_EQ(Json::Parse(Json(INT64_MIN).Write()).AsInt(), INT64_MIN);
}

TEST(Json, WritesReadableTextFromBrokenText) {
  EXPECT_EQ(Json::Parse(Json("cut \xE2\x82").Write()).AsText(), "cut \xEF\xBF\xBD\xEF\xBF\xBD");
  const std::string control("\0\x1f\"\\", 4);
  EXPECT_EQ(Json::Parse(Json(control).Write()).AsText(), control);
}

TEST(Json, IsBuiltByHand) {
  Json json;
  json.Set("a", 1);
  json.Set("list", Json::MakeArray()).Add("x");
  json.Set("a", true);
  EXPECT_EQ(json.Write(), "{\"a\":true,\"list\":[\"x\"]}");
  EXPECT_THROW(json.Add(1), JsonError);
}

}  // namespace
}  // namespace engine

TEST(Json, TheLargestExponentsGiveInfinityOrZero) {
  EXPECT_EQ(engine::Json::Parse("10e9223372036854775807").AsNumber(), std::numeric_limits<double>::infinity());
  EXPECT_EQ(engine::Json::Parse("0.01e-9223372036854775808").AsNumber(), 0);
}

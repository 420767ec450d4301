#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "game/presentation/text/GameTextManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

/// Places, sprites, nested ids and tags, in any order: a translation may turn its sentence round.
std::multiset<std::string> MarkupOf(const std::string& text) {
  static const std::regex markup(R"(\{[^}]*\}|\[sprite [^\]]*\]|<[^>]*>)");
  return {std::sregex_token_iterator(text.begin(), text.end(), markup), std::sregex_token_iterator()};
}

TEST(Translations, KeepTheIdsAndTheMarkupOfTheEnglishTexts) {
  TestGame game{{.contentFolder = "content", .randomSeed = 1}};
  const GameTextManager::Table& english = GameTextManager::defaultDictionary();
  for (const auto& file : std::filesystem::directory_iterator("content/texts/Languages")) {
    const std::string language = file.path().stem().string();
    const std::optional<GameTextManager::Table> texts = GameTextManager::ParseTextData(language);
    ASSERT_TRUE(texts && texts->Contains("language-name")) << language;
    std::ifstream source(file.path());
    int entries = 0;
    for (std::string line; std::getline(source, line);) entries += line.find(',') != line.npos;
    EXPECT_EQ(texts->Count(), entries) << language << " has an id twice";
    for (const auto& [id, text] : *texts) {
      if (const std::string* original = english.Find(id))
        EXPECT_EQ(MarkupOf(text), MarkupOf(*original)) << language << ": " << id;
      else
        ADD_FAILURE() << language << " has an id that English lacks: " << id;
    }
  }
}

}  // namespace
}  // namespace gearlock

/*
 * Compares the language files with the English texts, first in the real content and then in a
 * small folder written for the test. The first test parses each file and checks its ids, their
 * uniqueness and the markup in each text. The second checks that FindLanguageFaults reports
 * repeated and missing ids with file and line.
 */
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/text/LanguageFaults.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

/// Places, sprites, nested ids and tags, in any order: a translation may turn its sentence round.
std::multiset<std::string> MarkupOf(const std::string& text) {
  // The three alternatives match {...}, [sprite ...] and <...>. "Hit {0} <b>now</b>" yields {0},
  // <b> and </b>; as a multiset keeps duplicates, a place used twice must also appear twice in the
  // translation.
  static const std::regex markup(R"(\{[^}]*\}|\[sprite [^\]]*\]|<[^>]*>)");
  return {std::sregex_token_iterator(text.begin(), text.end(), markup), std::sregex_token_iterator()};
}

TEST(Translations, KeepTheIdsAndTheMarkupOfTheEnglishTexts) {
  TestGame game{{.contentFolder = "content", .randomSeed = 1}};
  const GameTextManager::Table& english = GameTextManager::defaultDictionary();
  // The path is relative, so the test has to run from the folder that holds content.
  for (const auto& file : std::filesystem::directory_iterator("content/texts/Languages")) {
    const std::string language = file.path().stem().string();
    const std::optional<GameTextManager::Table> texts = GameTextManager::ParseTextData(language);
    ASSERT_TRUE(texts && texts->Contains("language-name")) << language;
    std::ifstream source(file.path());
    int entries = 0;
    // Lines with a comma are counted as entries. An id given twice takes one place in the table,
    // which then holds fewer texts than the file has lines.
    for (std::string line; std::getline(source, line);) entries += line.find(',') != line.npos;
    EXPECT_EQ(texts->Count(), entries) << language << " has an id twice";
    // Only ids present in the language are looked up, so an id that a translation lacks does not
    // fail here.
    for (const auto& [id, text] : *texts) {
      if (const std::string* original = english.Find(id))
        EXPECT_EQ(MarkupOf(text), MarkupOf(*original)) << language << ": " << id;
      else
        ADD_FAILURE() << language << " has an id that English lacks: " << id;
    }
  }
}

TEST(Translations, TheCheckNamesWhatOneLanguageLacksOrHasTwice) {
  // The process id keeps test runs that go on at the same time out of each other's folder.
  const std::string folder = fmt::format("{}languages-{}", testing::TempDir(), getpid());
  std::filesystem::create_directories(folder + "/texts/Languages");
  // Each stream is a temporary that closes at the end of its statement, so the files are complete
  // before the game reads them.
  std::ofstream(folder + "/texts/Languages/English.txt") << "bolt,Bolt\nnut,Nut\nbolt,Rivet";
  std::ofstream(folder + "/texts/Languages/Germany.txt") << "bolt,Bolzen";
  TestGame game({.contentFolder = folder});
  const std::string english = folder + "/texts/Languages/English.txt";
  EXPECT_EQ(FindLanguageFaults(), (std::vector<std::string>{english + ":3: the text \"bolt\" stands in line 1 already",
                                                            english + ":2: the text \"nut\" is missing in " + folder +
                                                                "/texts/Languages/Germany.txt"}));
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace gearlock

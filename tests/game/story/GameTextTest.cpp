/*
 * Checks how lines of a language file become a table of texts, how ids inside a text are expanded,
 * and how labels follow a change of language. The fixture runs on a small content folder with two
 * languages, and the tests go through the static text manager, so the language loaded last is what
 * labels and lookups see.
 */
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct GameTextTest : testing::Test {
  // Members are built before this body runs, so the asset store of the game below is already the
  // current one when the trigger is added.
  GameTextTest() {
    AssetStore::Current().AddData("Game/EventTrigger/Language", R"({ "Trigger_Language_Changed": "GameEvent" })");
  }
  TestGame game{{.contentFolder = "tests/game/story/two-languages", .randomSeed = 1}};
};

TEST_F(GameTextTest, ReadsTheLinesOfAFile) {
  // The first comma ends the id, and quotes go only where they enclose the text: a lone one stays,
  // as do those around a word at the end. Lines without a comma are skipped, and of two lines with
  // the same id the first wins.
  const std::pair<const char*, const char*> cases[] = {{"a,one, two", "one, two"},
                                                       {"a,\"one, two\"\r\n", "one, two"},
                                                       {"a,\"\"deep\"\"", "deep"},
                                                       {"a,\"", "\""},
                                                       {"a,\"\"", ""},
                                                       {"a,say \"hi\"", "say \"hi\""},
                                                       {"no comma\n\na,first\na,second", "first"}};
  for (const auto& [file, text] : cases)
    EXPECT_EQ(GameTextManager::ParseCustomText(file), (GameTextManager::Table{{"a", text}})) << file;
}

TEST_F(GameTextTest, ExpandsNestedIdsAndFallsBackToEnglish) {
  GameTextManager::LoadLanguage("Pirate");
  // Ids within a text are replaced by their own texts. An unknown one leaves a message in its
  // place, and one that contains itself stays as written, so expansion can't run forever.
  const std::pair<const char*, const char*> cases[] = {
      {"hello", "Ahoy"},          {"greeting", "\"Ahoy\", friend"}, {"broken", "a ID[gone] not found! b"},
      {"arrows", "-> <-hello->"}, {"loop", "again <-loop->"},       {"gone", "ID[gone] not found!"}};
  for (const auto& [id, text] : cases) EXPECT_EQ(GameTextManager::GetText(id), text);
  std::string english;
  EXPECT_TRUE(GameTextManager::GetDefaultText("hello", english));
  EXPECT_EQ(english, "Hello");
}

TEST_F(GameTextTest, LabelsFollowTheLanguageAndAMissingOneGivesEnglish) {
  game.Load(R"([ { "name": "Sign", "components": { "Label": {}, "GameTextLektReplacer": { "textId": "hello" } } } ])");
  int changes = 0;
  game.Get<GameTextLektReplacer>("Sign").OnTextUpdated += [&](const std::string&) { ++changes; };
  GameTextManager::LoadLanguage("Pirate");
  // Loading the current language again must not count as a change. Three loads thus give two
  // updates: to Pirate, and to English when Robot isn't found.
  GameTextManager::LoadLanguage("Pirate");
  EXPECT_EQ(game.Get<Label>("Sign").GetText(), "Ahoy");
  game.ExpectError("Can't find Robot");
  GameTextManager::LoadLanguage("Robot");
  EXPECT_EQ(game.Get<Label>("Sign").GetText(), "Hello");
  EXPECT_EQ(*GameTextManager::currentLanguage, "English");
  EXPECT_EQ(changes, 2);
}

TEST_F(GameTextTest, GlyphsKeepTheirNamesWhenTheWordsChangeCase) {
  game.Load(
      R"([ { "name": "Hint", "components": { "Label": {}, "GameTextLektReplacer": { "textId": "hint", "style": "UPPERCASE" } } } ])");
  // Uppercase applies to the words but not to the sprite names, which would no longer match their
  // glyphs. A bracket that is never closed is plain text.
  EXPECT_EQ(game.Get<Label>("Hint").GetText(), "<sprite name=\"Grab\"> OR <sprite name=\"Throw\"> [NOW] [SPRITE");
  game.Get<GameTextLektReplacer>("Hint").SetText("");
  EXPECT_EQ(game.Get<Label>("Hint").GetText(), "");
}

}  // namespace
}  // namespace gearlock

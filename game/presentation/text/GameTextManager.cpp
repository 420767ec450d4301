/*
 * Finds the text of an id in the current language, falls back to English and expands the ids named
 * inside it as "<-ID->". LoadLanguage replaces the translated table, while the English one is
 * loaded on first use and kept apart. Both come from the same parser of "id,text" lines. When
 * GetText fails, it still yields a notice with the id, so callers have something to show.
 */
#include "game/presentation/text/GameTextManager.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

static const NameKind textIds("text", [](std::string_view id) { return GameTextManager::HasText(std::string(id)); });

namespace {

constexpr const char* kEnglish = "English";

std::string NotFound(const std::string& id) { return "ID[" + id + "] not found!"; }

const std::string* FindText(const std::string& id) {
  const std::string* translated = GameTextManager::textDatabase().Find(id);
  return translated ? translated : GameTextManager::defaultDictionary().Find(id);
}

/// `open` holds the ids whose texts are being expanded: one that names itself, however indirectly, stays as written.
std::string Expand(std::string_view text, List<std::string>& open) {
  std::string expanded;
  while (true) {
    const size_t start = text.find("<-"), end = text.find("->");
    // In "<->" the marks share a dash and enclose no id, so the text stays as written from there.
    if (start == text.npos || end == text.npos || end < start + 2) return expanded.append(text);

    // For "Go<-ENTER->on" `start` is 2 and `end` is 9, which leaves the 5 letters of ENTER.
    const std::string id(text.substr(start + 2, end - start - 2));
    expanded += text.substr(0, start);
    if (open.Contains(id)) {
      expanded += text.substr(start, end + 2 - start);
    } else if (const std::string* nested = FindText(id)) {
      open.Add(id);
      expanded += Expand(*nested, open);
      // An id is open only during its own expansion, so a text may name it twice side by side.
      open.Remove(id);
    } else {
      expanded += NotFound(id);
    }
    text.remove_prefix(end + 2);
  }
}

bool Answer(const std::string& id, const std::string* found, std::string& outText) {
  List<std::string> open{id};
  outText = found ? Expand(*found, open) : NotFound(id);
  return found != nullptr;
}

// The carriage return goes first, or the closing quote wouldn't be at the end. A lone quote stays.
std::string_view Unwrap(std::string_view text) {
  while (text.ends_with('\r')) text.remove_suffix(1);
  while (text.size() >= 2 && text.starts_with('"') && text.ends_with('"')) text = text.substr(1, text.size() - 2);
  return text;
}

}  // namespace

std::string GameTextManager::GetText(const std::string& textID) {
  std::string text;
  GetText(textID, text);
  return text;
}

bool GameTextManager::GetText(const std::string& textID, std::string& outText) {
  return Answer(textID, FindText(textID), outText);
}

std::string GameTextManager::GetTextOr(const std::string& textID, const std::string& otherwise) {
  return HasText(textID) ? GetText(textID) : otherwise;
}

bool GameTextManager::HasText(const std::string& textID) { return FindText(textID) != nullptr; }

bool GameTextManager::GetDefaultText(const std::string& textID, std::string& outText) {
  return Answer(textID, defaultDictionary().Find(textID), outText);
}

void GameTextManager::CheckTextForRegex(std::string& text) {
  List<std::string> open;
  text = Expand(text, open);
}

void GameTextManager::LoadLanguage(const std::string& languageid) {
  if (currentLanguage == languageid) return;
  if (languageid == kEnglish) {
    currentLanguage = kEnglish;
    // English needs no table here: with this one empty, FindText goes to the default dictionary.
    _textDatabase->Clear();
    return;
  }

  if (std::optional<Table> table = ParseTextData(languageid)) {
    currentLanguage = languageid;
    _textDatabase = std::move(*table);
  } else {
    LogError("Can't find " + languageid);
    // With English already loaded nothing has changed; from another language the game goes back to
    // English.
    if (currentLanguage == kEnglish) return;
    LoadLanguage(kEnglish);
  }
  RaiseIfSet(VariableGetter::GetLanguageChangeTrigger());
}

GameTextManager::Table& GameTextManager::defaultDictionary() {
  // ENTER and QUOTE keep the table from being empty, so even a missing file isn't sought again at
  // each lookup.
  if (_defaultDictionary->IsEmpty()) LoadDefaultDictionary();
  return _defaultDictionary;
}

void GameTextManager::LoadDefaultDictionary() {
  Table table = ParseTextData(kEnglish).value_or(Table());
  // A text can't hold a line break, since the file is split at each one; it names ENTER instead.
  if (!table.Contains("ENTER")) table.Add("ENTER", " \n");
  if (!table.Contains("QUOTE")) table.Add("QUOTE", "\"");
  _defaultDictionary = std::move(table);
}

std::optional<GameTextManager::Table> GameTextManager::ParseTextData(const std::string& languageid) {
  const Ref<TextAsset> file = AssetStore::Load<TextAsset>("Languages/" + languageid);
  if (!file) return std::nullopt;
  return ParseCustomText(file->text);
}

GameTextManager::Table GameTextManager::ParseCustomText(std::string_view fileText) {
  Table table;
  for (const std::string& line : Split(fileText, "\n")) {
    // Only the first comma divides: HELLO,"Hi, you" gives HELLO the text Hi, you. Lines without a
    // comma are skipped, and of double entries the first stays.
    const size_t comma = line.find(',');
    if (comma == line.npos) continue;
    const std::string id = line.substr(0, comma);
    if (table.Contains(id))
      LogInfo("This dialogue has double entry! => " + id);
    else
      table.Add(id, std::string(Unwrap(std::string_view(line).substr(comma + 1))));
  }
  return table;
}

}  // namespace gearlock

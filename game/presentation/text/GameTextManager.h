#pragma once
#include "engine/data/Text.h"
#include "game/core/Core.h"

namespace gearlock {

/// Every text that players read, by id, from content/texts/Languages. What a language lacks comes in English.
class GameTextManager {
 public:
  using Table = Map<std::string, std::string>;

  /// Shown for the name or description of a definition that has no text.
  static constexpr const char* kMissingName = "!notFound";

  /// Empty until the first language has been loaded.
  static inline GameLocal<std::string> currentLanguage;

  /// For an unknown id a text that says so. Places such as "{0}" are the caller's to fill, with FormatPattern.
  static std::string GetText(const std::string& textID);
  static std::string GetTextValue(const std::string& textID) { return GetText(textID); }
  /// False for an unknown id.
  static bool GetText(const std::string& textID, std::string& outText);
  /// `otherwise` for an unknown id.
  static std::string GetTextOr(const std::string& textID, const std::string& otherwise);
  static bool HasText(const std::string& textID);
  /// In English, whatever the language.
  static bool GetDefaultText(const std::string& textID, std::string& outText);

  /// A language without a file gives English. Asking for English itself raises no event.
  static void LoadLanguage(const std::string& languageid);

  /// The table of the current language; empty in English.
  static Table& textDatabase() { return _textDatabase; }
  static Table& defaultDictionary();
  static void LoadDefaultDictionary();
  /// Nothing when the language has no file.
  static std::optional<Table> ParseTextData(const std::string& languageid);
  /// Lines of an id, a comma and the text.
  static Table ParseCustomText(std::string_view fileText);
  /// Replaces each "<-id->" by the text of that id.
  static void CheckTextForRegex(std::string& text);

 private:
  static inline GameLocal<Table> _textDatabase;
  static inline GameLocal<Table> _defaultDictionary;
};

}  // namespace gearlock

#pragma once
#include <concepts>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Numbers. They look alike on every device.

/// The shortest text that reads back as the same number, always with a fraction: "1.0", "0.1", "1.0e+20".
std::string ExactText(double value);
std::string ExactText(float value);
/// For people: at most 7 digits and no needless fraction, "30", "0.3333333", "1E+07".
std::string GeneralText(float value);

/// Digits with or without a sign and nothing else; nothing when out of range.
std::optional<int> ParseInt(std::string_view text);
/// As above, with or without fraction and exponent.
std::optional<float> ParseFloat(std::string_view text);
/// These allow spaces around the number.
int ReadInt(std::string_view text, int otherwise = 0);
float ReadFloat(std::string_view text, float otherwise = 0);
/// For a text that is a number as JSON writes it. Too large gives infinity, too small 0.
double ParseDouble(std::string_view digits);

// Patterns.

/// A text or value that takes the place of "{0}" to "{9}".
struct PatternArgument {
  std::string text;

  PatternArgument(std::string value) : text(std::move(value)) {}
  PatternArgument(std::string_view value) : text(value) {}
  PatternArgument(const char* value) : text(value) {}
  PatternArgument(bool value) : text(value ? "True" : "False") {}
  template <std::integral T>
  PatternArgument(T value) : text(std::to_string(value)) {}
  PatternArgument(float value) : text(GeneralText(value)) {}
  PatternArgument(double value);
};
/// Places without an argument stay as they are.
std::string FormatPattern(std::string_view pattern, const std::vector<PatternArgument>& arguments);
template <typename... Arguments>
std::string FormatPattern(std::string_view pattern, const Arguments&... arguments) {
  return FormatPattern(pattern, std::vector<PatternArgument>{PatternArgument(arguments)...});
}

struct TextMatch {
  size_t position = 0, length = 0;
  std::vector<std::string> groups;  // what the brackets of the expression matched
};
/// All matches of a regular expression, such as "\\{(.*?)\\}", from left to right. None when the text exceeds 4000
/// bytes; throws std::runtime_error when the expression is wrong.
std::vector<TextMatch> FindMatches(std::string_view text, const std::string& expression);

// Words.

/// By code point: negative, 0 or positive.
int CompareOrdinal(std::string_view a, std::string_view b);
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

/// Keeps empty pieces; an empty text is one empty piece.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
std::string_view Trim(std::string_view text);

// Characters. Texts are UTF-8.

/// Bytes of the valid character that starts at `position`; 0 when there is none.
size_t Utf8Length(std::string_view text, size_t position);
/// The one that starts at `position`, which goes on to the next. U+FFFD for a byte that belongs to no character.
char32_t NextCharacter(std::string_view text, size_t& position);
bool IsUtf8(std::string_view text);
/// With U+FFFD for each byte that belongs to no character.
std::string ToValidUtf8(std::string_view text);
void AppendUtf8(std::string& text, char32_t character);
/// Units that a valid text would have in UTF-16.
size_t Utf16Length(std::string_view text);
/// As many whole characters as fit.
std::string_view CutText(std::string_view text, size_t mostBytes);

}  // namespace engine

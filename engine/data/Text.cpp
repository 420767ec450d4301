#include "engine/data/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>
#include <regex>

namespace engine {

size_t Utf8Length(std::string_view text, size_t position) {
  const auto byte = [&](size_t i) -> unsigned {
    return position + i < text.size() ? static_cast<unsigned char>(text[position + i]) : 0;
  };
  const auto follows = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
  const unsigned first = byte(0);
  if (first < 0x80) return position < text.size() ? 1 : 0;
  if (first >= 0xC2 && first <= 0xDF) return follows(1) ? 2 : 0;
  if (first >= 0xE0 && first <= 0xEF) {
    if (!follows(1) || !follows(2)) return 0;
    if (first == 0xE0 && byte(1) < 0xA0) return 0;  // could be shorter
    if (first == 0xED && byte(1) > 0x9F) return 0;  // half of a UTF-16 pair
    return 3;
  }
  if (first >= 0xF0 && first <= 0xF4) {
    if (!follows(1) || !follows(2) || !follows(3)) return 0;
    if (first == 0xF0 && byte(1) < 0x90) return 0;
    if (first == 0xF4 && byte(1) > 0x8F) return 0;
    return 4;
  }
  return 0;
}

char32_t NextCharacter(std::string_view text, size_t& position) {
  const size_t length = Utf8Length(text, position);
  const auto first = static_cast<unsigned char>(text[position++]);
  if (length == 0) return 0xFFFD;
  if (length == 1) return first;
  char32_t character = first & (0xFF >> (length + 1));
  for (size_t i = 1; i < length; ++i) character = character << 6 | (text[position++] & 0x3F);
  return character;
}

void AppendUtf8(std::string& text, char32_t c) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (c < 0x80) {
    add(c);
  } else if (c < 0x800) {
    add(0xC0 | c >> 6);
    add(0x80 | (c & 0x3F));
  } else if (c < 0x10000) {
    add(0xE0 | c >> 12);
    add(0x80 | (c >> 6 & 0x3F));
    add(0x80 | (c & 0x3F));
  } else {
    add(0xF0 | c >> 18);
    add(0x80 | (c >> 12 & 0x3F));
    add(0x80 | (c >> 6 & 0x3F));
    add(0x80 | (c & 0x3F));
  }
}

namespace {

template <typename T>
std::string Shortest(T value) {
  char buffer[40];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr};
}

std::string WithFraction(std::string text) {
  if (text.find_first_of(".n") != std::string::npos) return text;  // "inf" and "nan" stay
  const size_t exponent = text.find('e');
  text.insert(exponent == std::string::npos ? text.size() : exponent, ".0");
  return text;
}

}  // namespace

std::string ExactText(double value) { return WithFraction(Shortest(value)); }

std::string ExactText(float value) {
  const std::string text = Shortest(value);
  // Readers go through double; rounding twice misses a few floats.
  double read = 0;
  std::from_chars(text.data(), text.data() + text.size(), read);
  return static_cast<float>(read) == value ? WithFraction(text) : ExactText(static_cast<double>(value));
}

double ParseDouble(std::string_view digits) {
  double value = 0;
  if (std::from_chars(digits.data(), digits.data() + digits.size(), value).ec != std::errc::result_out_of_range)
    return value;
  // Out of range, which way? Count where the first digit other than 0 stands.
  const bool isNegative = digits.starts_with('-');
  const size_t mark = digits.find_first_of("eE");
  const std::string_view mantissa = digits.substr(0, mark);
  const size_t point = std::min(mantissa.find('.'), mantissa.size());
  const size_t first = mantissa.find_first_of("123456789");
  int64_t exponent = 0;
  if (mark != std::string_view::npos) {
    std::string_view power = digits.substr(mark + 1);
    if (power.starts_with('+')) power.remove_prefix(1);
    if (std::from_chars(power.data(), power.data() + power.size(), exponent).ec != std::errc())
      exponent = power.starts_with('-') ? INT64_MIN / 2 : INT64_MAX / 2;
  }
  const bool isHuge = exponent > static_cast<int64_t>(first) - static_cast<int64_t>(point);
  const double size = isHuge ? std::numeric_limits<double>::infinity() : 0;
  return isNegative ? -size : size;
}

std::string GeneralText(float value) {
  if (value == 0) return "0";  // also for -0
  char buffer[40];
  std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, 7).ptr);
  return Replace(text, "e", "E");
}

namespace {

template <typename T>
std::optional<T> ParseWhole(std::string_view text) {
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace

std::optional<int> ParseInt(std::string_view text) { return ParseWhole<int>(text); }

std::optional<float> ParseFloat(std::string_view text) {
  const std::optional<float> value = ParseWhole<float>(text);
  return value && std::isfinite(*value) ? value : std::nullopt;
}

int ReadInt(std::string_view text, int otherwise) { return ParseInt(Trim(text)).value_or(otherwise); }
float ReadFloat(std::string_view text, float otherwise) { return ParseFloat(Trim(text)).value_or(otherwise); }

// Patterns

PatternArgument::PatternArgument(double value) : text(Shortest(value)) {}

std::string FormatPattern(std::string_view pattern, const std::vector<PatternArgument>& arguments) {
  std::string text;
  for (size_t i = 0; i < pattern.size(); ++i) {
    const bool isPlace = pattern[i] == '{' && i + 2 < pattern.size() && pattern[i + 2] == '}';
    const size_t index = isPlace ? static_cast<size_t>(pattern[i + 1] - '0') : arguments.size();
    if (index < arguments.size() && index < 10) {
      text += arguments[index].text;
      i += 2;
    } else {
      text += pattern[i];
    }
  }
  return text;
}

std::vector<TextMatch> FindMatches(std::string_view text, const std::string& expression) {
  std::vector<TextMatch> found;
  if (text.size() > 4000) return found;  // std::regex needs stack for each byte
  const std::regex regex(expression);
  for (std::cregex_iterator match(text.data(), text.data() + text.size(), regex), end; match != end; ++match) {
    TextMatch& entry = found.emplace_back();
    entry.position = static_cast<size_t>(match->position());
    entry.length = static_cast<size_t>(match->length());
    for (size_t group = 1; group < match->size(); ++group) entry.groups.push_back(match->str(group));
  }
  return found;
}

// Words

int CompareOrdinal(std::string_view a, std::string_view b) { return a.compare(b); }

namespace {

/// Letters of the Latin, Greek and Cyrillic alphabets; the system's own rules depend on the device.
char32_t ChangeCase(char32_t c, bool toUpper) {
  struct Range {
    char32_t first, last;  // capitals
    char32_t distance;     // to the small letters; 1: capitals and small letters take turns
  };
  static constexpr Range Ranges[] = {
      {'A', 'Z', 32},     {0xC0, 0xD6, 32},    {0xD8, 0xDE, 32},    {0x100, 0x12E, 1},  {0x132, 0x136, 1},
      {0x139, 0x147, 1},  {0x14A, 0x176, 1},   {0x179, 0x17D, 1},   {0x1A0, 0x1A4, 1},  {0x1AF, 0x1AF, 1},
      {0x386, 0x386, 38}, {0x388, 0x38A, 37},  {0x38C, 0x38C, 64},  {0x38E, 0x38F, 63}, {0x391, 0x3A1, 32},
      {0x3A3, 0x3AB, 32}, {0x400, 0x40F, 80},  {0x410, 0x42F, 32},  {0x460, 0x480, 1},  {0x48A, 0x4BE, 1},
      {0x4D0, 0x52E, 1},  {0x1E00, 0x1E94, 1}, {0x1EA0, 0x1EFE, 1},
  };
  if (toUpper && c == 0xFF) return 0x178;
  if (!toUpper && c == 0x178) return 0xFF;
  for (const auto& [first, last, distance] : Ranges) {
    const char32_t capital = toUpper ? c - distance : c;
    if (c < distance || capital < first || capital > last) continue;
    if (distance == 1 && (capital - first) % 2 == 1) continue;
    return toUpper ? capital : c + distance;
  }
  return c;
}

std::string ChangeCase(std::string_view text, bool toUpper) {
  std::string changed;
  changed.reserve(text.size());
  const char firstToChange = toUpper ? 'a' : 'A';
  for (size_t i = 0; i < text.size();) {
    if (const char c = text[i]; static_cast<unsigned char>(c) < 0x80) {  // as in every path of an asset
      changed += c >= firstToChange && c < firstToChange + 26 ? static_cast<char>(c ^ 0x20) : c;
      ++i;
      continue;
    }
    const size_t start = i;
    const char32_t character = NextCharacter(text, i), other = ChangeCase(character, toUpper);
    if (other == character)
      changed.append(text, start, i - start);
    else
      AppendUtf8(changed, other);
  }
  return changed;
}

}  // namespace

std::string ToLower(std::string_view text) { return ChangeCase(text, false); }
std::string ToUpper(std::string_view text) { return ChangeCase(text, true); }
bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return a == b || ToLower(a) == ToLower(b); }

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  while (!separator.empty()) {
    const size_t end = text.find(separator);
    if (end == std::string_view::npos) break;
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i > 0) text += separator;
    text += pieces[i];
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string result;
  for (size_t at; !what.empty() && (at = text.find(what)) != std::string_view::npos;) {
    result.append(text.substr(0, at)).append(with);
    text.remove_prefix(at + what.size());
  }
  return result.append(text);
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view Spaces = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(Spaces);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(Spaces) - first + 1);
}

// Characters

bool IsUtf8(std::string_view text) {
  for (size_t i = 0; i < text.size();) {
    const size_t length = Utf8Length(text, i);
    if (length == 0) return false;
    i += length;
  }
  return true;
}

std::string ToValidUtf8(std::string_view text) {
  std::string valid;
  for (size_t i = 0; i < text.size();) AppendUtf8(valid, NextCharacter(text, i));
  return valid;
}

size_t Utf16Length(std::string_view text) {
  size_t units = 0;
  for (const char c : text) {
    const unsigned char byte = static_cast<unsigned char>(c);
    if ((byte & 0xC0) != 0x80) units += byte >= 0xF0 ? 2 : 1;
  }
  return units;
}

std::string_view CutText(std::string_view text, size_t mostBytes) {
  if (text.size() <= mostBytes) return text;
  size_t end = mostBytes;
  while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
  return text.substr(0, end);
}

}  // namespace engine

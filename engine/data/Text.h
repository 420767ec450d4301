#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

/// Bytes of the valid UTF-8 character that starts at `position`; 0 when there is none.
size_t Utf8Length(std::string_view text, size_t position);
void AppendUtf8(std::string& text, char32_t character);

/// The shortest text that reads back as the same number, always with a fraction: "1.0", "0.1", "1.0e+20".
std::string ExactText(double value);
std::string ExactText(float value);

/// For a text that is a number as JSON writes it. Too large gives infinity, too small 0.
double ParseDouble(std::string_view digits);

}  // namespace engine

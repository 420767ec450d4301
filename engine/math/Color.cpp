/*
 * Converts colours to and from hex text, in both directions by way of the four bytes of a Color32.
 */
#include "engine/math/Color.h"

namespace engine {

std::optional<Color> ParseColor(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  const bool isShort = text.size() == 3 || text.size() == 4;
  if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
  // Alpha stays at 255 when the text has no digits for it.
  uint8_t parts[4] = {0, 0, 0, 255};
  const size_t digits = isShort ? 1 : 2;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    const int digit = c >= '0' && c <= '9'   ? c - '0'
                      : c >= 'a' && c <= 'f' ? c - 'a' + 10
                      : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                             : -1;
    if (digit < 0) return std::nullopt;
    // In "FF8000" digits 2 and 3 both belong to part 1; in "F80" each digit has its own.
    uint8_t& part = parts[i / digits];
    // A short digit counts as if written twice: 8 gives 8 * 17 = 136, which is 0x88.
    if (isShort)
      part = static_cast<uint8_t>(digit * 17);
    else
      part = static_cast<uint8_t>(i % 2 == 0 ? digit * 16 : part + digit);
  }
  return Color32(parts[0], parts[1], parts[2], parts[3]);
}

std::string ColorToHex(const Color& color, bool withAlpha) {
  // The conversion clamps, so a part of 1.5 is written as FF.
  const Color32 bytes = color;
  std::string text;
  for (const uint8_t part : {bytes.r, bytes.g, bytes.b, bytes.a}) {
    text += "0123456789ABCDEF"[part / 16];
    text += "0123456789ABCDEF"[part % 16];
  }
  if (!withAlpha) text.resize(6);
  return text;
}

}  // namespace engine

/*
 * Packs numbers and word lists into few bytes and reads them back. Words are written as
 * differences from a list both sides hold, so the reader must pass the same `known` and count as
 * the writer, or it restores other values.
 */
#include "engine/net/Packing.h"

namespace engine {

void WriteNumber(BinaryWriter& writer, uint32_t value) {
  // Seven bits a byte, lowest first, the top bit meaning that more follow: 300 becomes AC 02.
  for (; value >= 0x80; value >>= 7) writer.WriteUInt8(static_cast<uint8_t>(value | 0x80));
  writer.WriteUInt8(static_cast<uint8_t>(value));
}

uint32_t ReadNumber(BinaryReader& reader) {
  uint32_t value = 0;
  // Five bytes cover 32 bits; if the fifth still announces another, the input is refused.
  for (int shift = 0; shift < 35; shift += 7) {
    uint8_t byte = reader.ReadUInt8();
    value |= static_cast<uint32_t>(byte & 0x7f) << shift;
    if (byte < 0x80) return value;
  }
  throw BinaryError("a number without an end");
}

uint32_t Difference(uint32_t to, uint32_t from) {
  uint32_t difference = to - from;
  // A step of 1 gives 2, a step of -1 gives 1, so small steps either way stay small.
  return difference << 1 ^ (difference & 0x80000000 ? ~0u : 0u);
}
uint32_t Restore(uint32_t difference, uint32_t from) { return from + (difference >> 1 ^ (difference & 1 ? ~0u : 0u)); }

// First a bit for each word, followed by two for the length of a changed one; then the changed ones' bytes.
void PackWords(BinaryWriter& writer, std::span<const uint32_t> words, std::span<const uint32_t> known) {
  uint32_t bits = 0;
  int used = 0;
  auto put = [&](uint32_t value, int count) {
    bits |= value << used;
    // Whole bytes leave at once, so fewer than eight bits remain between calls.
    for (used += count; used >= 8; used -= 8, bits >>= 8) writer.WriteUInt8(static_cast<uint8_t>(bits));
  };
  auto differenceAt = [&](size_t i) { return Difference(words[i], i < known.size() ? known[i] : 0); };
  auto lengthOf = [](uint32_t difference) {
    return difference < 1 << 8 ? 1 : difference < 1 << 16 ? 2 : difference < 1 << 24 ? 3 : 4;
  };
  for (size_t i = 0; i < words.size(); i++) {
    uint32_t difference = differenceAt(i);
    if (difference == 0)
      put(0, 1);
    else
      put(1 | static_cast<uint32_t>(lengthOf(difference) - 1) << 1, 3);
  }
  // Fills up the last byte with zero bits, so the differences start on a byte of their own.
  if (used > 0) writer.WriteUInt8(static_cast<uint8_t>(bits));
  for (size_t i = 0; i < words.size(); i++) {
    uint32_t difference = differenceAt(i);
    if (difference == 0) continue;
    for (int length = lengthOf(difference); length > 0; length--, difference >>= 8)
      writer.WriteUInt8(static_cast<uint8_t>(difference));
  }
}

std::vector<uint32_t> UnpackWords(BinaryReader& reader, size_t count, std::span<const uint32_t> known) {
  // Each word costs at least one bit: 10 bytes can't announce more than 80. Checked before memory
  // is taken for them.
  if (count > reader.Left() * 8) throw BinaryError("more words than there can be");
  std::vector<uint32_t> words(count);
  uint32_t bits = 0;
  int held = 0;
  auto take = [&](int wanted) {
    while (held < wanted) {
      bits |= static_cast<uint32_t>(reader.ReadUInt8()) << held;
      held += 8;
    }
    uint32_t value = bits & ((1u << wanted) - 1);
    bits >>= wanted;
    held -= wanted;
    return value;
  };
  // For now `words` holds byte lengths, 0 for an unchanged word; the next loop replaces them with
  // values.
  for (uint32_t& word : words) word = take(1) == 0 ? 0 : take(2) + 1;
  for (size_t i = 0; i < count; i++) {
    uint32_t difference = 0;
    for (uint32_t byte = 0; byte < words[i]; byte++)
      difference |= static_cast<uint32_t>(reader.ReadUInt8()) << 8 * byte;
    words[i] = Restore(difference, i < known.size() ? known[i] : 0);
  }
  return words;
}

}  // namespace engine

/*
 * Writes and reads the parts of the binary format that need a count or a check. The reader's span
 * shrinks from the front, and ReadRaw alone takes bytes off it, so its test of the size guards the
 * other reads too. Values must be read in the order in which they were written, since the bytes
 * don't say what they hold.
 */
#include "engine/data/Binary.h"

#include "engine/data/Text.h"

namespace engine {

void BinaryWriter::WriteUtf16CountedText(std::string_view text) {
  // What can't be counted can't be read back.
  const std::string valid = ToValidUtf8(text);
  // Units and bytes differ: "é" is 1 unit in 2 bytes, a character of 4 bytes is 2 units.
  WriteUInt32(static_cast<uint32_t>(Utf16Length(valid)));
  WriteRaw({reinterpret_cast<const uint8_t*>(valid.data()), valid.size()});
}

bool BinaryReader::ReadBool() {
  const uint8_t value = ReadUInt8();
  if (value > 1) throw BinaryError("expected 0 or 1, found " + std::to_string(value));
  return value == 1;
}

size_t BinaryReader::ReadCount(size_t leastBytesPerEntry) {
  const int32_t count = ReadInt32();
  if (count < 0) throw BinaryError("a count is negative");
  // Dividing can't overflow as a product could. It stops a huge count before a caller makes room
  // for it.
  if (leastBytesPerEntry > 0 && static_cast<size_t>(count) > Left() / leastBytesPerEntry)
    throw BinaryError("a count of " + std::to_string(count) + " exceeds the data");
  return static_cast<size_t>(count);
}

std::span<const uint8_t> BinaryReader::ReadRaw(size_t size) {
  if (size > _bytes.size()) throw BinaryError("the data ends too early");
  const std::span<const uint8_t> taken = _bytes.first(size);
  _bytes = _bytes.subspan(size);
  return taken;
}

std::string BinaryReader::ReadText() {
  const std::span<const uint8_t> bytes = ReadBytes();
  std::string text(bytes.begin(), bytes.end());
  if (!IsUtf8(text)) throw BinaryError("a text is not valid UTF-8");
  return text;
}

std::string BinaryReader::ReadUtf16CountedText() {
  const int32_t units = ReadInt32();
  if (units < 0) throw BinaryError("the length of a text is negative");
  const std::string_view left(reinterpret_cast<const char*>(_bytes.data()), _bytes.size());
  size_t end = 0;
  for (int32_t unit = 0; unit < units && end < left.size();) {
    const size_t length = Utf8Length(left, end);
    if (length == 0) throw BinaryError("a text is not valid UTF-8");
    unit += length == 4 ? 2 : 1;
    // Happens when a character of two units begins at the last unit counted.
    if (unit > units) throw BinaryError("a text ends within a character");
    end += length;
  }
  // Moves the reader on; `left` still views the same bytes.
  ReadRaw(end);
  return std::string(left.substr(0, end));
}

}  // namespace engine

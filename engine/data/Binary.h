#pragma once
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct BinaryError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Little-endian, without padding.
class BinaryWriter {
 public:
  void WriteUInt8(uint8_t value) { _bytes.push_back(value); }
  void WriteInt8(int8_t value) { WriteUInt8(static_cast<uint8_t>(value)); }
  void WriteUInt16(uint16_t value) { WriteWhole(value, 2); }
  void WriteInt16(int16_t value) { WriteWhole(static_cast<uint16_t>(value), 2); }
  void WriteUInt32(uint32_t value) { WriteWhole(value, 4); }
  void WriteInt32(int32_t value) { WriteWhole(static_cast<uint32_t>(value), 4); }
  void WriteFloat(float value) {
    uint32_t bits;
    std::memcpy(&bits, &value, sizeof bits);
    WriteUInt32(bits);
  }
  /// Also says whether an optional value follows.
  void WriteBool(bool value) { WriteUInt8(value ? 1 : 0); }

  /// Without a length.
  void WriteRaw(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }
  /// After their number in 32 bits.
  void WriteBytes(std::span<const uint8_t> bytes) {
    WriteUInt32(static_cast<uint32_t>(bytes.size()));
    WriteRaw(bytes);
  }
  /// UTF-8 after its number of bytes in 32 bits.
  void WriteText(std::string_view text) { WriteBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()}); }
  /// UTF-8 after the number of units that it would have in UTF-16.
  void WriteUtf16CountedText(std::string_view text);

  const std::vector<uint8_t>& Bytes() const { return _bytes; }
  std::vector<uint8_t> Take() { return std::move(_bytes); }

 private:
  void WriteWhole(uint32_t value, int size) {
    for (int byte = 0; byte < size; ++byte) _bytes.push_back(static_cast<uint8_t>(value >> byte * 8));
  }

  std::vector<uint8_t> _bytes;
};

/// Trusts nothing: throws a BinaryError when the bytes end early or can't be what is asked for.
/// The bytes must outlive it.
class BinaryReader {
 public:
  explicit BinaryReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  size_t Left() const { return _bytes.size(); }

  uint8_t ReadUInt8() { return ReadRaw(1)[0]; }
  int8_t ReadInt8() { return static_cast<int8_t>(ReadUInt8()); }
  uint16_t ReadUInt16() { return static_cast<uint16_t>(ReadWhole(2)); }
  int16_t ReadInt16() { return static_cast<int16_t>(ReadUInt16()); }
  uint32_t ReadUInt32() { return ReadWhole(4); }
  int32_t ReadInt32() { return static_cast<int32_t>(ReadUInt32()); }
  float ReadFloat() {
    const uint32_t bits = ReadUInt32();
    float value;
    std::memcpy(&value, &bits, sizeof value);
    return value;
  }
  bool ReadBool();

  /// The number of entries that follow. Fails when they could not fit into what is left.
  size_t ReadCount(size_t leastBytesPerEntry = 1);
  std::span<const uint8_t> ReadRaw(size_t size);
  std::span<const uint8_t> ReadBytes() { return ReadRaw(ReadCount()); }
  /// Fails when it is not valid UTF-8.
  std::string ReadText();
  /// Comes back shorter when the bytes end before the text does.
  std::string ReadUtf16CountedText();

 private:
  uint32_t ReadWhole(size_t size) {
    uint32_t value = 0;
    int shift = 0;
    for (const uint8_t byte : ReadRaw(size)) {
      value |= uint32_t{byte} << shift;
      shift += 8;
    }
    return value;
  }

  std::span<const uint8_t> _bytes;  // what is left
};

}  // namespace engine

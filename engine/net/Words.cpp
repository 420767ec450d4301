#include "engine/net/Words.h"

#include <cmath>
#include <cstring>

#include "engine/data/Text.h"
#include "engine/net/Player.h"
#include "engine/object/Log.h"

namespace engine {

void ThrowBadValue(const char* what) { throw MessageError(what); }

void WordWriter::Bytes(std::span<const uint8_t> bytes) {
  Word(static_cast<uint32_t>(bytes.size()));
  size_t start = words.size();
  words.resize(start + (bytes.size() + 3) / 4);
  if (!bytes.empty()) std::memcpy(words.data() + start, bytes.data(), bytes.size());
}

uint32_t WordReader::Word() {
  if (_left.empty()) ThrowBadValue("it ends early");
  uint32_t word = _left[0];
  _left = _left.subspan(1);
  return word;
}

int WordReader::Count() {
  uint32_t count = Word();
  if (count > _left.size()) ThrowBadValue("a count that can't be true");
  return static_cast<int>(count);
}

std::vector<uint8_t> WordReader::Bytes() {
  uint64_t length = Word();
  if ((length + 3) / 4 > _left.size()) ThrowBadValue("a length that can't be true");
  std::vector<uint8_t> bytes(length);
  if (length > 0) std::memcpy(bytes.data(), _left.data(), length);
  _left = _left.subspan((length + 3) / 4);
  return bytes;
}

std::string WordReader::Text() {
  auto bytes = Bytes();
  std::string text(bytes.begin(), bytes.end());
  if (!IsUtf8(text)) ThrowBadValue("a text that isn't UTF-8");
  return text;
}

float CheckedFloat(uint32_t bits, bool mustBeFinite) {
  auto value = std::bit_cast<float>(bits);
  if (mustBeFinite && !std::isfinite(value)) ThrowBadValue("a number that is none");
  return value;
}

std::string CutToCharacters(std::string_view text, int characters) {
  size_t end = 0;
  for (; end < text.size(); end++) {
    bool begins = (text[end] & 0xc0) != 0x80;
    if (begins && characters-- == 0) {
      LogWarning("A network text is too long and was cut: " + std::string(text));
      break;
    }
  }
  return std::string(text.substr(0, end));
}

void PlayerRef::WriteWords(WordWriter& writer) const { writer.Word(static_cast<uint32_t>(id)); }
void PlayerRef::ReadWords(WordReader& reader) { id = static_cast<int>(reader.Word()); }

}  // namespace engine

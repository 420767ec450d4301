#pragma once
#include <compare>
#include <cstdint>
#include <string>

namespace engine {

class WordReader;
class WordWriter;

/// A member of a session, or none.
struct PlayerRef {
  static constexpr int kHostId = 1;  // the others follow

  int id = 0;

  explicit operator bool() const { return id != 0; }
  auto operator<=>(const PlayerRef&) const = default;
  std::string ToText() const { return std::to_string(id); }

  void WriteWords(WordWriter& writer) const;
  void ReadWords(WordReader& reader);
};

/// Names a spawned network object on every peer; 0 is none.
using NetworkId = uint32_t;

}  // namespace engine

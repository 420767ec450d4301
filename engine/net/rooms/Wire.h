// What games and a room server say to each other, one message a datagram. A server's answer is never longer than the
// question, so that nobody can use it to flood others.
#pragma once
#include <array>
#include <bit>
#include <compare>
#include <cstdint>
#include <cstring>
#include <span>

namespace engine::rooms {

constexpr uint16_t UsualPort = 47300;
/// Seconds for a guest and a host to agree on keys. To try another code a guest needs another seat.
constexpr double GreetingLimit = 8;

/// An IPv4 address stands in an IPv6 one, as ::ffff:1.2.3.4.
struct Address {
  std::array<uint8_t, 16> host{};
  uint16_t port = 0;
  auto operator<=>(const Address&) const = default;
};

enum class Kind : uint8_t { Ask = 1, Reply, Who, Share, Carry, Gone };
enum class Action : uint8_t { Host = 1, Find, Join, Leave };

/// A number as it lies in a datagram, where nothing is aligned.
template <class Value>
class Packed {
 public:
  Packed(Value value = 0) { std::memcpy(_bytes.data(), &value, sizeof value); }
  operator Value() const {
    Value value;
    std::memcpy(&value, _bytes.data(), sizeof value);
    return value;
  }

 private:
  static_assert(std::endian::native == std::endian::little);
  std::array<uint8_t, sizeof(Value)> _bytes;
};
using Number = Packed<uint64_t>;

/// By these digits a link is known where its whole number would weigh too much. No two on a server share them.
using ShortLink = uint32_t;
constexpr ShortLink ShortOf(uint64_t link) { return static_cast<ShortLink>(link); }

/// A game's question, and with another kind the server's reply.
struct Request {
  Kind kind = Kind::Ask;
  Action action = Action::Host;
  uint8_t index = 0;  // Find: which of the rooms that are drawn from the list; Join: 1 once the guest plays there
  uint8_t count = 0;  // reply: how many rooms have been drawn; else whether it is done
  Number pass;        // from the last `Who`
  Number link;        // made up by who asks; others must not learn it
  Number list;        // Host, Find: the open part of a private room's code, or a public room's build; 0 for none
  Number room;        // Join; reply to Host and Find. Everybody may learn it
};

/// "I don't know you at this address." Answers anything that needs a pass; the sender asks again with the new one.
struct Who {
  Kind kind = Kind::Who;
  uint8_t unused = 0;
  Packed<ShortLink> link;  // from the question
  Number pass;
  Address you;  // as the server sees it
};

/// A side's part in the agreement on keys. The server carries it between a guest and the host.
struct Share {
  Kind kind = Kind::Share;
  Number link;       // the guest's, in both directions
  Number household;  // the server's word to the host: all links of one have the same
  std::array<uint8_t, 32> share{};
};

/// Stands before a sealed datagram, which the server carries too. Thirty a second go each way, so it is short.
struct Carry {
  Kind kind = Kind::Carry;
  Packed<ShortLink> link;  // the guest's, in both directions
};

/// The other side's machine says that nobody listens there any more.
struct Gone {
  Kind kind = Kind::Gone;
  Packed<ShortLink> link;
};

static_assert(sizeof(Request) == 36 && sizeof(Who) == 32 && sizeof(Share) == 49 && sizeof(Carry) == 5);

/// Whether the datagram is a message of this kind and no longer or shorter.
template <class Message>
bool Read(std::span<const uint8_t> datagram, Message& message) {
  if (datagram.size() != sizeof message || datagram[0] != static_cast<uint8_t>(message.kind)) return false;
  std::memcpy(&message, datagram.data(), sizeof message);
  return true;
}

template <class Message>
std::span<const uint8_t> BytesOf(const Message& message) {
  return {reinterpret_cast<const uint8_t*>(&message), sizeof message};
}

}  // namespace engine::rooms

#pragma once
#include <array>
#include <bitset>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine::rooms {

using Key = std::array<uint8_t, 32>;

/// The last two characters of a room's code find the room among all; the others never leave the device.
uint64_t ListOf(std::string_view code);

/// For a link: nobody can guess it.
uint64_t MakeNumber();
/// The number by which everybody may know the room of a host with this link. It doesn't tell the link, so nobody else
/// can claim the room.
uint64_t RoomOf(uint64_t hostLink);

/// Seals datagrams for the other side, and opens each of theirs at most once.
class Seal {
 public:
  static constexpr size_t Overhead = 2 + 16;  // the end of a counter and a proof that nothing was changed

  Seal(const Key& forMe, const Key& forThem) : _forMe(forMe), _forThem(forThem) {}
  // Two copies would use the same numbers for different datagrams, which gives them away.
  Seal(Seal&&) = default;
  Seal& operator=(Seal&&) = default;
  /// Appends the sealed text to the datagram.
  void Close(std::span<const uint8_t> text, std::vector<uint8_t>& datagram);
  /// False when it was bent, came before, or is more than a thousand datagrams late.
  bool Open(std::span<const uint8_t> sealed, std::vector<uint8_t>& text);

 private:
  Key _forMe, _forThem;
  uint32_t _sent = 0, _newest = 0;
  std::bitset<1024> _seen;  // by number, for the newest ones
};

/// One side's part in agreeing on keys. Only those who know the same code get the same keys. Whoever doesn't can test
/// one guess of it with each agreement, while it lasts, and nothing afterwards.
class Agreement {
 public:
  /// One of the numbers comes from the host, the other from the guest.
  Agreement(std::string_view code, uint64_t room, uint64_t link);
  ~Agreement();
  Agreement(const Agreement&) = delete;
  Agreement& operator=(const Agreement&) = delete;

  /// For the other side.
  const Key& Share() const { return _share; }
  /// Works once. None when theirs is no proper share.
  std::optional<Seal> Finish(const Key& theirs, bool isHost);

 private:
  std::string _session;
  Key _secret, _share;
};

/// The steps of the agreement: CPace with ristretto255 and SHA-512 for an initiator and a responder, in the words of
/// its draft, draft-irtf-cfrg-cpace.
namespace cpace {

using Hash = std::array<uint8_t, 64>;

/// Each part after its length.
std::string Join(std::initializer_list<std::string_view> parts);
std::string GeneratorString(std::string_view password, std::string_view channel, std::string_view session);
Key Generator(std::string_view password, std::string_view channel, std::string_view session);
/// None when the point is not valid or the result says nothing.
std::optional<Key> Multiply(const Key& scalar, const Key& point);
struct Message {
  Key share;
  std::string_view data;
};
Hash SessionKey(std::string_view session, const Key& common, const Message& initiator, const Message& responder);

}  // namespace cpace
}  // namespace engine::rooms

/*
 * Turns a room's code into keys for both directions and seals datagrams with them. An Agreement
 * hashes the code, the room and the link to a point and multiplies it by a random scalar, which
 * makes its share; Finish multiplies the other side's share by the same scalar and hashes the
 * result with both shares. The Seal that this gives numbers what it closes and remembers which
 * numbers it has opened.
 */
#include "engine/net/rooms/Secret.h"

#include <sodium.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine::rooms {

namespace cpace {
namespace {

constexpr std::string_view kSuite = "CPaceRistretto255";
constexpr size_t kBlock = 128;  // bytes that SHA-512 takes at a time

std::string_view Text(const Key& key) { return {reinterpret_cast<const char*>(key.data()), key.size()}; }

Hash HashOf(const std::string& text) {
  Hash hash;
  crypto_hash_sha512(hash.data(), reinterpret_cast<const uint8_t*>(text.data()), text.size());
  return hash;
}

}  // namespace

std::string Join(std::initializer_list<std::string_view> parts) {
  std::string joined;
  for (std::string_view part : parts) {
    // A length of 200 becomes the bytes 0xC8 and 0x01. With lengths in front, "ab", "c" and "a",
    // "bc" give different strings.
    size_t length = part.size();
    // Seven bits a byte, the lowest first.
    for (; length >= 0x80; length >>= 7) joined += static_cast<char>(length | 0x80);
    joined += static_cast<char>(length);
    joined += part;
  }
  return joined;
}

std::string GeneratorString(std::string_view password, std::string_view channel, std::string_view session) {
  // The password has the hash's first block to itself: what others know or choose must not meet it there.
  const size_t used = Join({kSuite, password}).size() + 1;
  // A password of 8 characters uses 1 + 17 + 1 + 8 bytes, and the padding's own length one more:
  // 28, so 100 zeros fill the block. From 128 on the padding is empty.
  const std::string padding(used < kBlock ? kBlock - used : 0, '\0');
  return Join({kSuite, password, padding, channel, session});
}

Key Generator(std::string_view password, std::string_view channel, std::string_view session) {
  Key point;
  crypto_core_ristretto255_from_hash(point.data(), HashOf(GeneratorString(password, channel, session)).data());
  return point;
}

std::optional<Key> Multiply(const Key& scalar, const Key& point) {
  Key product;
  if (crypto_scalarmult_ristretto255(product.data(), scalar.data(), point.data()) != 0) return {};
  return product;
}

Hash SessionKey(std::string_view session, const Key& common, const Message& initiator, const Message& responder) {
  return HashOf(Join({std::string(kSuite) + "_ISK", session, Text(common)}) +
                Join({Text(initiator.share), initiator.data}) + Join({Text(responder.share), responder.data}));
}

}  // namespace cpace

uint64_t ListOf(std::string_view code) {
  uint64_t list = 0;
  constexpr size_t kOpen = 2;
  // Code ABCDEF gives 'E' and 'F', 0x4645 as a little-endian number. A code of two characters or
  // fewer gives 0, which stands for no list.
  if (code.size() > kOpen) std::memcpy(&list, code.data() + code.size() - kOpen, kOpen);
  return list;
}

uint64_t MakeNumber() {
  uint64_t number;
  randombytes_buf(&number, sizeof number);
  return number;
}

uint64_t RoomOf(uint64_t hostLink) {
  std::array<uint8_t, crypto_generichash_BYTES> hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const uint8_t*>(&hostLink), sizeof hostLink, nullptr,
                     0);
  uint64_t room;
  std::memcpy(&room, hash.data(), sizeof room);
  return room;
}

// The agreement.

Agreement::Agreement(std::string_view code, uint64_t room, uint64_t link) {
  if (sodium_init() < 0) throw std::runtime_error("No source of random numbers");
  for (uint64_t number : {room, link}) _session.append(reinterpret_cast<const char*>(&number), sizeof number);
  crypto_core_ristretto255_scalar_random(_secret.data());
  _share = cpace::Multiply(_secret, cpace::Generator(code, "Gearlock room", _session)).value();
}

Agreement::~Agreement() { sodium_memzero(_secret.data(), _secret.size()); }

std::optional<Seal> Agreement::Finish(const Key& theirs, bool isHost) {
  const std::optional<Key> common = cpace::Multiply(_secret, theirs);
  sodium_memzero(_secret.data(), _secret.size());  // a second share would be a second guess
  // A second call ends here too: the wiped scalar is zero, its product is the identity, and
  // libsodium reports that as a failure.
  if (!common) return {};
  // The guest counts as the initiator on both sides, so both hash the shares in the same order.
  const cpace::Message guest{isHost ? theirs : _share, "guest"}, host{isHost ? _share : theirs, "host"};
  const cpace::Hash secret = cpace::SessionKey(_session, *common, guest, host);
  // Each reader has its own key, so both sides can count from 1 without using a number twice with
  // one key.
  auto keyFor = [&](std::string_view reader) {
    Key key;
    crypto_generichash(key.data(), key.size(), reinterpret_cast<const uint8_t*>(reader.data()), reader.size(),
                       secret.data(), secret.size());
    return key;
  };
  return isHost ? Seal(keyFor("host"), keyFor("guest")) : Seal(keyFor("guest"), keyFor("host"));
}

// Sealed datagrams.

namespace {

using Nonce = std::array<uint8_t, crypto_aead_chacha20poly1305_ietf_NPUBBYTES>;

Nonce NonceOf(uint32_t number) {
  Nonce nonce{};
  std::memcpy(nonce.data(), &number, sizeof number);
  return nonce;
}

}  // namespace

void Seal::Close(std::span<const uint8_t> text, std::vector<uint8_t>& datagram) {
  // The number is the nonce. One more step would wrap it to 0 and then repeat nonces under the
  // same key.
  if (_sent == UINT32_MAX) throw std::runtime_error("A link has lasted for too many datagrams");
  ++_sent;
  const size_t start = datagram.size();
  datagram.resize(start + Overhead + text.size());
  const auto end = static_cast<uint16_t>(_sent);
  std::memcpy(&datagram[start], &end, sizeof end);
  crypto_aead_chacha20poly1305_ietf_encrypt(&datagram[start + sizeof end], nullptr, text.data(), text.size(), nullptr,
                                            0, nullptr, NonceOf(_sent).data(), _forThem.data());
}

bool Seal::Open(std::span<const uint8_t> sealed, std::vector<uint8_t>& text) {
  if (sealed.size() < Overhead) return false;
  // Only the lower 16 bits travel, and the signed difference restores the rest: with 65,530 as the
  // newest, 3 is 9 ahead and means 65,539, while 65,520 is 10 behind.
  uint16_t end;
  std::memcpy(&end, sealed.data(), sizeof end);
  // The one that ends so and lies nearest to the newest.
  const uint32_t number = _newest + static_cast<uint32_t>(static_cast<int16_t>(end - static_cast<uint16_t>(_newest)));
  const bool isLate = number <= _newest;
  // With 5000 as the newest, 3977 can still be opened once, and 3976 is too late, since its bit
  // now belongs to 5000.
  if (isLate && (_newest - number >= _seen.size() || _seen[number % _seen.size()])) return false;
  text.resize(sealed.size() - Overhead);
  sealed = sealed.subspan(sizeof end);
  if (crypto_aead_chacha20poly1305_ietf_decrypt(text.data(), nullptr, nullptr, sealed.data(), sealed.size(), nullptr, 0,
                                                NonceOf(number).data(), _forMe.data()) != 0)
    return false;
  // The window moves only after the proof has held, so a forged number can't push real ones out.
  // From 10 to 13 the bits of 11 and 12 are cleared, as these may still come.
  if (!isLate) {
    if (number - _newest >= _seen.size())
      _seen.reset();
    else
      while (++_newest != number) _seen.reset(_newest % _seen.size());
    _newest = number;
  }
  _seen.set(number % _seen.size());
  return true;
}

}  // namespace engine::rooms

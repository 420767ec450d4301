/*
 * Checks the key agreement and the sealing that RoomLine's messages rely on. The cpace functions
 * are held against published numbers, from the joining of byte strings up to the session key. Then
 * two Agreements swap their shares, Finish turns each into a Seal, and what one Seal closes the
 * other has to open. Forged, cut, repeated and returned datagrams have to fail.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "engine/net/rooms/Secret.h"

namespace engine::rooms {
namespace {

// Two digits make a byte: "0431" gives the byte 4 and the character '1'. Anything but hex digits
// makes stoi throw or stop early.
std::string FromHex(std::string_view digits) {
  std::string bytes;
  for (size_t at = 0; at < digits.size(); at += 2)
    bytes += static_cast<char>(std::stoi(std::string(digits.substr(at, 2)), nullptr, 16));
  return bytes;
}

// The digits have to fill the array exactly, 64 of them for a Key, since neither a shorter nor a
// longer string is caught here.
template <class Array = Key>
Array ArrayOf(std::string_view digits) {
  Array array;
  const std::string bytes = FromHex(digits);
  std::copy(bytes.begin(), bytes.end(), array.begin());
  return array;
}

std::vector<uint8_t> BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

// The numbers are the test vectors that the draft gives for ristretto255 and SHA-512.
TEST(RoomSecret, TheAgreementFollowsItsDraft) {
  std::string counting(128, '\0');
  std::iota(counting.begin(), counting.end(), '\0');
  // Each part follows its length: 04 and "1234", 01 and "5", 00 for the empty one, 03 and "678".
  EXPECT_EQ(cpace::Join({"1234", "5", "", "678"}), FromHex("043132333401350003363738"));
  // A length takes seven bits a byte, the lowest first, and the top bit says that more follow. So
  // 127 is 7f, and 128 becomes 80 01.
  EXPECT_EQ(cpace::Join({counting.substr(0, 127)}), "\x7f" + counting.substr(0, 127));
  EXPECT_EQ(cpace::Join({counting}), "\x80\x01" + counting);

  const std::string session = FromHex("7e4b4791d6a8ef019b936c79fb7f2c57");
  // The literal is cut after \x11 because the C that follows would be read as a hex digit. The
  // lengths are 17, 8, 100, 22 and 16. The zeros fill up the first 128 bytes, one block of
  // SHA-512: 1 + 17 + 1 + 8 + 1 + 100.
  EXPECT_EQ(cpace::GeneratorString("Password", "\nAinitiator\nBresponder", session),
            "\x11"
            "CPaceRistretto255\x08"
            "Password\x64" +
                std::string(100, '\0') + "\x16\nAinitiator\nBresponder\x10" + session);
  EXPECT_EQ(cpace::Generator("Password", "\nAinitiator\nBresponder", session),
            ArrayOf("5e25411ca1ad7c9debfd0b33ad987a95cefef2d3f15dcc8bd26415a5dfe2e15a"));
  EXPECT_EQ(cpace::Generator("Password", "\vA_initiator\vB_responder", session),
            ArrayOf("222b6b195fe84b1652badb6f6a3ae3d24341e7306967f0b8115b40d5698c7e56"));

  // From here on, a whole agreement.
  const Key generator = cpace::Generator("Password", "oc\vB_responder\vA_initiator", session);
  EXPECT_EQ(generator, ArrayOf("a6fc82c3b8968fbb2e06fee81ca858586dea50d248f0c7ca6a18b0902a30b36b"));
  const Key a = ArrayOf("da3d23700a9e5699258aef94dc060dfda5ebb61f02a5ea77fad53f4ff0976d08");
  const Key b = ArrayOf("d2316b454718c35362d83d69df6320f38578ed5984651435e2949762d900b80d");
  const Key fromA = ArrayOf("d40fb265a7abeaee7939d91a585fe59f7053f982c296ec413c624c669308f87a");
  const Key fromB = ArrayOf("08bcf6e9777a9c313a3db6daa510f2d398403319c2341bd506a92e672eb7e307");
  const Key common = ArrayOf("e22b1ef7788f661478f3cddd4c600774fc0f41e6b711569190ff88fa0e607e09");
  EXPECT_EQ(cpace::Multiply(a, generator), fromA);
  EXPECT_EQ(cpace::Multiply(b, generator), fromB);
  EXPECT_EQ(cpace::Multiply(a, fromB), common);
  EXPECT_EQ(cpace::Multiply(b, fromA), common);
  EXPECT_EQ(cpace::SessionKey(session, common, {fromA, "ADa"}, {fromB, "ADb"}),
            ArrayOf<cpace::Hash>("4c5469a16b2364c4b944ebc1a79e51d1674ad47db26e8718154f59faebfaa52d"
                                 "8346f30aa58377117eb20d527f2cbc5c76381f7fd372e89df8239f87f2e02ed1"));

  const Key scalar = ArrayOf("7cd0e075fa7955ba52c02759a6c90dbbfc10e6d40aea8d283e407d88cf538a05");
  EXPECT_EQ(cpace::Multiply(scalar, ArrayOf("2c3c6b8c4f3800e7aef6864025b4ed79bd599117e427c41bd47d93d654b4a51c")),
            ArrayOf("7c13645fe790a468f62c39beb7388e541d8405d1ade69d1778c5fe3e7f6b600e"));
  // Only the first byte differs from the share above. An odd one is no valid ristretto255
  // encoding, so there is no result.
  EXPECT_FALSE(cpace::Multiply(scalar, ArrayOf("2b3c6b8c4f3800e7aef6864025b4ed79bd599117e427c41bd47d93d654b4a51c")));
  EXPECT_FALSE(cpace::Multiply(scalar, Key{}));
}

TEST(RoomSecret, OnlyTheSameCodeInTheSameRoomOpensWhatTheOtherSealed) {
  struct Case {
    const char* code;
    uint64_t room, link;
    bool opens;
  };
  for (const Case& each : {Case{"3FA95912", 1, 2, true},
                           {"3FB95912", 1, 2, false},
                           {"3FA95912", 2, 2, false},
                           {"3FA95912", 1, 3, false},
                           {"", 1, 2, false}}) {
    SCOPED_TRACE(fmt::format("{} {} {}", each.code, each.room, each.link));
    Agreement host("3FA95912", 1, 2), guest(each.code, each.room, each.link);
    std::optional<Seal> hosts = host.Finish(guest.Share(), true), guests = guest.Finish(host.Share(), false);
    // A wrong code, room or link doesn't show yet: both sides get a Seal, and only Open tells that
    // the keys differ.
    ASSERT_TRUE(hosts && guests);
    for (auto [from, to] : {std::pair(&*hosts, &*guests), std::pair(&*guests, &*hosts)}) {
      std::vector<uint8_t> sealed, opened;
      from->Close(BytesOf("fire"), sealed);
      EXPECT_EQ(to->Open(sealed, opened), each.opens);
      if (each.opens) EXPECT_EQ(opened, BytesOf("fire"));
      EXPECT_FALSE(from->Open(sealed, opened)) << "sent back to its sender";
    }
    EXPECT_FALSE(host.Finish(guest.Share(), true)) << "a second guess";
  }
}

TEST(RoomSecret, SealedDatagramsOpenOnceInAnyOrderAndUnchanged) {
  Agreement host("", 1, 2), guest("", 1, 2);
  Seal out = host.Finish(guest.Share(), true).value(), in = guest.Finish(host.Share(), false).value();
  std::vector<std::vector<uint8_t>> sealed(3000);
  for (size_t i = 0; i < sealed.size(); ++i) out.Close(BytesOf(std::to_string(i)), sealed[i]);
  std::vector<uint8_t> opened;
  auto opens = [&](size_t i) { return in.Open(sealed[i], opened) && opened == BytesOf(std::to_string(i)); };

  // At each position one copy has a bit flipped and another ends there, from the empty datagram up
  // to one byte short.
  for (size_t at = 0; at < sealed[0].size(); ++at) {
    std::vector<uint8_t> bent = sealed[0], cut(bent.begin(), bent.begin() + static_cast<std::ptrdiff_t>(at));
    bent[at] ^= 0x10;
    EXPECT_FALSE(in.Open(bent, opened) || in.Open(cut, opened)) << at;
  }
  // Nothing of that has used up a number.
  for (size_t i : {0, 5, 3, 1023, 4, 1100, 1027, 77, 2500, 1477, 1999}) EXPECT_TRUE(opens(i)) << i;
  // These were opened before, except 1476. It is refused because it lies 2500 - 1476 = 1024 behind
  // the newest, while 1477, at 1023, could still be opened above.
  for (size_t i : {0, 5, 1100, 1476, 1477, 1999, 2500}) EXPECT_FALSE(opens(i)) << i;
}

}  // namespace engine::rooms

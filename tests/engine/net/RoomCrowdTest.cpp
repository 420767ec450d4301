/*
 * Simulates 80 players in 20 rooms and their server, with no sockets and no real time. World::Step
 * moves the clock by a sixtieth of a second, delivers the parcels that are due, adds forged ones
 * and lets the players work. Whatever they or the server send goes through Post, which loses it or
 * makes it arrive in a later step. One seeded generator feeds both the world and libsodium, so a
 * run can be repeated. Guests send, hosts echo, and the gaps between echoes show how well the line
 * held.
 */
#include <gtest/gtest.h>
#include <sodium.h>

#include <memory>
#include <queue>
#include <random>

#include "engine/net/rooms/RoomLine.h"
#include "engine/net/rooms/RoomServer.h"

namespace engine::rooms {
namespace {

// The keys and numbers that the players make up repeat too, so that the crowd does the same each time.
std::mt19937_64 chance;
// With uniform left null, libsodium builds its bounded numbers from random.
randombytes_implementation repeatable{
    .implementation_name = [] { return "repeatable"; },
    .random = [] { return uint32_t(chance()); },
    .stir = [] {},
    .uniform = nullptr,
    .buf = [](void* bytes, size_t size) { std::generate_n(static_cast<uint8_t*>(bytes), size, std::ref(chance)); },
    .close = [] { return 0; },
};

// An IPv4 address in its IPv6-mapped form, with the number in the last four bytes.
Address Home(uint32_t number, uint16_t port) {
  Address address{.port = port};
  address.host[10] = address.host[11] = 0xff;
  std::memcpy(&address.host[12], &number, sizeof number);
  return address;
}

const Address kServer = Home(0, UsualPort);

struct Player {
  bool isHost = false;
  double beganAt = 0, heardAt = 0;
  std::optional<double> joinedAt;
  double longestSilence = 0;
  LinkId host = 0;
  std::unique_ptr<RoomLine> line;

  /// The router lets in only what comes from where something went. To the outside, one of the strict kind shows another
  /// port for each target.
  bool isStrict = false;
  uint32_t home = 0;       // its address
  uint16_t firstPort = 0;  // of 100
  std::vector<Address> targets;
  // Player 3 starts at port 5300 and is strict, so its third target sees 5302; a player that isn't
  // strict shows 5300 to all.
  uint16_t PortFor(size_t target) const { return uint16_t(firstPort + (isStrict ? target : 0)); }
};

struct Parcel {
  double arrivesAt;
  Address from, to;
  std::vector<uint8_t> datagram;
  // Turned round, because a priority_queue puts the greatest on top and the earliest has to come
  // first.
  bool operator<(const Parcel& other) const { return arrivesAt > other.arrivesAt; }
};

/// Crews of four on a bad line: 100 ms there and back, and every twentieth datagram is lost.
struct World {
  World(int rooms, bool isOneHousehold) {
    for (int i = 0; i < 4 * rooms; ++i) {
      Player& player = players.emplace_back();
      player.isHost = i % 4 == 0;
      player.isStrict = i % 3 == 0;
      player.home = isOneHousehold ? 1 : uint32_t(i + 1);
      player.firstPort = uint16_t(5000 + 100 * i);
      player.beganAt = now + (player.isHost ? 0 : 1 + Draw() * 5);
      // With 20 rooms the last four digits repeat every 5 rooms and the first four tell them
      // apart: room 0 is "1EEF0000" and room 5 "B99A0000". Fewer than 4 rooms would divide by
      // zero.
      const std::string code = fmt::format("{:04X}{:04}", 7919 * (i / 4 + 1) % 65536, i / 4 % (rooms / 4));
      // Keeps the index and not the player, since the vector moves its players while it grows.
      player.line = std::make_unique<RoomLine>(player.isHost, code, 1, [this, i](const Address& to, auto datagram) {
        Player& sender = players[size_t(i)];
        const auto target = std::ranges::find(sender.targets, to);
        // For a new target this is the size before it is added, which is the place it then gets.
        const auto index = size_t(target - sender.targets.begin());
        if (target == sender.targets.end()) sender.targets.push_back(to);
        Post(Home(sender.home, sender.PortFor(index)), to, datagram);
      });
      player.line->AddServer(kServer);
    }
  }

  double Draw() { return double(chance() % 1'000'000) / 1e6; }
  void Post(const Address& from, const Address& to, std::span<const uint8_t> datagram) {
    // One way takes 45 to 55 ms, so there and back takes about 100.
    if (Draw() >= 0.05) parcels.push({now + 0.045 + Draw() * 0.01, from, to, {datagram.begin(), datagram.end()}});
  }

  void RunServer() {
    server =
        std::make_unique<RoomServer>([this](const Address& to, auto datagram) { Post(kServer, to, datagram); }, 1e7);
  }
  void Pass(double seconds) {
    for (const double end = now + seconds; now < end;) Step();
  }
  void Step() {
    now += 1 / 60.0;
    ++step;
    for (; !parcels.empty() && parcels.top().arrivesAt <= now; parcels.pop()) Deliver(parcels.top());
    // Each call posts two datagrams, so about 2,400 forged ones a second go out.
    for (int i = 0; i < 20; ++i) Forge();
    if (server && step % 60 == 0) server->ForgetTheSilent(now);
    for (Player& player : players)
      if (now >= player.beganAt) Play(player);
  }

  void Deliver(const Parcel& parcel) {
    if (parcel.to == kServer) {
      if (server) server->Receive(now, parcel.from, parcel.datagram);
      return;
    }
    // Each player owns 100 ports, so port 5302 leads back to player 3.
    if (parcel.to.port < 5000 || parcel.to.port >= 5000 + 100 * players.size()) return;
    Player& player = players[(parcel.to.port - 5000u) / 100];
    if (parcel.to != Home(player.home, parcel.to.port)) return;
    // The router's rule: a datagram passes only if the player has written to its sender from this
    // very port. Anything else is dropped without a word.
    for (size_t i = 0; i < player.targets.size(); ++i)
      if (player.targets[i] == parcel.from && player.PortFor(i) == parcel.to.port)
        return player.line->Receive(now, parcel.from, parcel.datagram);
  }

  void Play(Player& player) {
    player.line->Tick(now);
    for (const SessionFound& room : player.line->TakeFound())
      if (player.host == 0) player.host = player.line->Connect(room.address);
    for (TransportEvent event; player.line->Poll(event);) {
      if (event.kind != TransportEvent::Kind::Received) continue;
      // The host echoes everything, so a guest's silence covers both directions and the host's own
      // work.
      if (player.isHost) {
        player.line->Send(event.link, event.bytes);
        continue;
      }
      // The first echo counts as joining. Setting heardAt with it keeps the time before from
      // counting as silence.
      if (!player.joinedAt) player.joinedAt = player.heardAt = now;
      player.longestSilence = std::max(player.longestSilence, now - player.heardAt);
      player.heardAt = now;
    }
    if (player.host != 0 && step % 2 == 0) player.line->Send(player.host, std::array<uint8_t, 40>());
  }

  /// Strangers write in the server's name to players, and in theirs to the server.
  void Forge() {
    const Player& player = players[chance() % players.size()];
    const Address home = Home(player.home, player.PortFor(0));
    // Mostly the sizes of real messages, so that the length alone doesn't give these away.
    constexpr std::array kSizes{sizeof(Request), sizeof(Share), sizeof(Gone), size_t(100)};
    std::vector<uint8_t> datagram(kSizes[chance() % kSizes.size()]);
    randombytes_buf(datagram.data(), datagram.size());
    datagram[0] = uint8_t(chance() % 8);
    Post(home, kServer, datagram);
    Post(kServer, home, datagram);
  }

  double now = 100;
  uint64_t step = 0;
  std::vector<Player> players;
  std::priority_queue<Parcel> parcels;
  std::unique_ptr<RoomServer> server;
};

}  // namespace

struct RoomCrowd : testing::TestWithParam<bool> {};

TEST_P(RoomCrowd, EverybodyJoinsSoonAndPlaysOnWhileTheServerRestarts) {
  const bool isOneHousehold = GetParam();
  chance.seed(1);
  // Has to come before the world is built, as its lines may draw random numbers from the start.
  randombytes_set_implementation(&repeatable);
  World world(20, isOneHousehold);
  world.RunServer();
  world.Pass(14);
  // The last guest begins by second 6, so each has had at least 8 seconds to join. The next server
  // starts with nothing known of the rooms.
  world.server.reset();
  world.Pass(1);
  world.RunServer();
  world.Pass(10);
  // Other tests in this program need real random numbers again.
  randombytes_set_implementation(&randombytes_sysrandom_implementation);

  double slowest = 0, silence = 0;
  int direct = 0;
  for (const Player& player : world.players) {
    if (player.isHost) continue;
    ASSERT_TRUE(player.joinedAt) << player.home;
    slowest = std::max(slowest, *player.joinedAt - player.beganAt);
    // The time since the last echo counts too; otherwise a guest cut off for good would go
    // unnoticed.
    silence = std::max({silence, player.longestSilence, world.now - player.heardAt});
    direct += player.line->IsDirect(player.host);
  }
  EXPECT_LE(slowest, 3);
  EXPECT_LE(silence, 2.5);
  EXPECT_GE(direct, 20);  // the others' routers don't let them
}

// A school may be one household to the server, and so may a town with one mobile carrier.
INSTANTIATE_TEST_SUITE_P(, RoomCrowd, testing::Bool(),
                         [](const auto& info) { return info.param ? "BehindOneAddress" : "AtTheirHomes"; });

}  // namespace engine::rooms

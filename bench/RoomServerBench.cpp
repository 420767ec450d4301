// What the room server costs whoever runs it, and how much longer players wait for each other through it.
#include <arpa/inet.h>
#include <malloc.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "bench/Bar.h"
#include "engine/net/rooms/RoomServer.h"
#include "engine/net/rooms/Secret.h"

namespace engine::rooms {
namespace {

using Clock = std::chrono::steady_clock;
constexpr uint32_t kServer = INADDR_LOOPBACK;

// Takes both numbers in the machine's byte order and turns them into the network's.
sockaddr_in At(uint32_t address, uint16_t port) {
  return {.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(address)}, .sin_zero = {}};
}

/// One that nobody uses, not even a server that an earlier run has left behind.
uint16_t FreePort() {
  const int probe = socket(AF_INET, SOCK_DGRAM, 0);
  // Port 0 lets the system choose, and getsockname then tells which it took.
  sockaddr_in place = At(INADDR_ANY, 0);
  socklen_t size = sizeof place;
  const bool isFound = bind(probe, reinterpret_cast<const sockaddr*>(&place), size) == 0 &&
                       getsockname(probe, reinterpret_cast<sockaddr*>(&place), &size) == 0;
  close(probe);
  if (!isFound) throw std::runtime_error("no free port");
  return ntohs(place.sin_port);
}

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

/// The program itself, on this machine.
class Program {
 public:
  Program() {
    // The server's program has to lie in the same folder as this one.
    const std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename("gearlock-rooms");
    // Made before the fork, so the child has nothing to allocate.
    const std::string number = std::to_string(port);
    _process = fork();
    if (_process != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGTERM);  // also when a benchmark fails
    execl(path.c_str(), path.c_str(), "--port", number.c_str(), "--traffic", "100000", nullptr);
    // Reached only when the program can't be started. It leaves without running the destructors
    // that the child has copied from its parent.
    _exit(1);
  }
  ~Program() { Stop(); }
  /// Returns how many seconds of a core it has used.
  double Stop() {
    // Also the case when the destructor comes after a Stop, or when the fork failed and left -1
    // only in name: 0 means nothing is left to end.
    if (_process == 0) return 0;
    const pid_t process = std::exchange(_process, 0);
    kill(process, SIGTERM);
    rusage used{};
    // The usage is complete only once the process has ended, and this also clears it from the
    // process table.
    wait4(process, nullptr, 0, &used);
    auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    // The system's share counts too, since sending and receiving happen there.
    return seconds(used.ru_utime) + seconds(used.ru_stime);
  }

  // Initialized before the constructor's body, which hands it to the child.
  const uint16_t port = FreePort();

 private:
  pid_t _process = 0;
};

/// A socket of a household of its own.
class Player {
 public:
  Player(const Program& program, uint32_t household) {
    _socket = socket(AF_INET, SOCK_DGRAM, 0);
    // Each household has a loopback address of its own, so the server sees them as different homes
    // though all are on this machine.
    const sockaddr_in own = At(kServer + household, 0), server = At(kServer, program.port);
    // Connecting a datagram socket sends nothing. It fixes where `send` goes and keeps out
    // datagrams from elsewhere.
    if (bind(_socket, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0 ||
        connect(_socket, reinterpret_cast<const sockaddr*>(&server), sizeof server) != 0)
      throw std::runtime_error("no socket");
  }
  // The vector of streets moves them as it grows. The -1 keeps the old one from closing the
  // socket.
  Player(Player&& other) : _socket(std::exchange(other._socket, -1)) {}
  ~Player() {
    if (_socket >= 0) close(_socket);
  }
  // Asks until the server confirms. An answer may first bring a pass, which the next question
  // carries along. The reply that ends it must name the same link and a count of 1, and after 100
  // tries it gives up.
  void Ask(Request question) {
    for (int i = 0; i < 100; ++i) {
      Send(BytesOf(question));
      std::array<uint8_t, 1500> answer;
      const size_t size = Receive(answer, 100);
      // While nobody listens on the port the socket reports an error at once instead of waiting,
      // so without a pause the tries would be used up quickly.
      if (size == 0) usleep(10'000);  // the program may still be starting
      if (Who who; Read({answer.data(), size}, who)) question.pass = who.pass;
      Request reply{.kind = Kind::Reply};  // on a busy machine an earlier question's may come late
      if (Read({answer.data(), size}, reply) && reply.link == question.link && reply.count == 1) return;
    }
    throw std::runtime_error("the server has no place");
  }
  void Send(std::span<const uint8_t> datagram) { send(_socket, datagram.data(), datagram.size(), 0); }
  // Gives 0 when nothing has come and also on an error. With 0 milliseconds it never waits.
  size_t Receive(std::span<uint8_t> datagram, int milliseconds = 0) {
    pollfd waiting{_socket, POLLIN, 0};
    if (milliseconds > 0 && poll(&waiting, 1, milliseconds) == 0) return 0;
    return size_t(std::max<ssize_t>(0, recv(_socket, datagram.data(), datagram.size(), MSG_DONTWAIT)));
  }

 private:
  int _socket;
};

/// Twenty full rooms: their hosts share one socket, and so do their guests.
struct Street {
  // Three guests and their host make a full room, so a street has 80 players.
  static constexpr uint64_t kRooms = 20, kGuests = 3 * kRooms;
  Street(const Program& server, uint32_t number)
      : hosts(server, 2 * number + 1), guests(server, 2 * number + 2), firstLink(number * 1000) {
    // The hosts come first, because a guest names the room of a host's link. Guests 0 to 2 join
    // room 0, guests 3 to 5 room 1. Street 1 uses links 1000 to 1019 for hosts and 1100 to 1159
    // for guests, so no two streets share one.
    for (uint64_t room = 0; room < kRooms; ++room) hosts.Ask({.action = Action::Host, .link = firstLink + room});
    for (uint64_t guest = 0; guest < kGuests; ++guest)
      guests.Ask({.action = Action::Join, .index = 1, .link = LinkOf(guest), .room = RoomOf(firstLink + guest / 3)});
  }
  uint64_t LinkOf(uint64_t guest) const { return firstLink + 100 + guest; }
  /// A thirtieth of a second: what a battle sends. Returns how many datagrams have arrived.
  size_t Play() {
    std::array<uint8_t, 1500> datagram;
    size_t arrived = 0;
    // For each guest the host sends 1,000 bytes and the guest 150, both under the guest's link,
    // which makes 120 datagrams a turn. Both sockets are emptied after each pair without waiting,
    // and what is still on its way counts in a later turn.
    for (uint64_t guest = 0; guest < kGuests; ++guest) {
      std::memcpy(datagram.data(), BytesOf(Carry{.link = LinkOf(guest)}).data(), sizeof(Carry));
      hosts.Send(std::span(datagram).first(1000));
      guests.Send(std::span(datagram).first(150));
      while (hosts.Receive(datagram) > 0) ++arrived;
      while (guests.Receive(datagram) > 0) ++arrived;
    }
    return arrived;
  }
  Player hosts, guests;
  uint64_t firstLink;
};

/// Lets them play side by side, at the pace of the game. Returns how many datagrams were carried.
size_t Play(std::vector<Street>& streets, double seconds) {
  size_t carried = 0;
  const Clock::time_point start = Clock::now();
  for (size_t turn = 0; SecondsSince(start) < seconds; ++turn) {
    // With 30 streets turn 30 is due after 1/30 of a second, so each street has 30 turns a second,
    // spread evenly. A turn that is late doesn't sleep, and the next ones catch up.
    const double due = double(turn) / double(streets.size()) / 30;
    std::this_thread::sleep_for(std::chrono::duration<double>(due - SecondsSince(start)));
    carried += streets[turn % streets.size()].Play();
  }
  return carried;
}

std::vector<Street> MakeStreets(const Program& server, uint32_t count) {
  std::vector<Street> streets;
  // Starting from 1 leaves the links below 1000 free, which WaitForTheRelay uses for its own two
  // players.
  for (uint32_t number = 1; number <= count; ++number) streets.emplace_back(server, number);
  return streets;
}

void CarryForFullRooms(benchmark::State& state) {
  for (auto _ : state) {
    Program server;
    // 30 streets are 600 rooms, which send up to 108,000 datagrams a second.
    std::vector<Street> streets = MakeStreets(server, 30);
    const size_t carried = Play(streets, 3);
    state.counters["CarriedASecond"] = double(carried) / 3;
    // Stopping the server yields its time, that for filling the rooms included. 0.9 seconds for
    // 300,000 datagrams make 0.3.
    state.counters["CoreSecondsFor100000"] = server.Stop() / double(carried) * 100'000;
  }
}

/// From one player to another, while a hundred full rooms play.
void WaitForTheRelay(benchmark::State& state) {
  for (auto _ : state) {
    Program server;
    std::vector<Street> streets = MakeStreets(server, 5);
    // Households far above those of the streets, which end at 12 here.
    Player host(server, 10'000), guest(server, 10'001);
    host.Ask({.action = Action::Host, .link = 1});
    guest.Ask({.action = Action::Join, .index = 1, .link = 2, .room = RoomOf(1)});
    // Plays half a second longer than the measuring below, so the load lasts to its end. The two
    // threads share no socket.
    std::thread others([&] { Play(streets, 3); });
    std::vector<double> delays;
    std::array<uint8_t, 150> datagram;
    std::memcpy(datagram.data(), BytesOf(Carry{.link = 2}).data(), sizeof(Carry));
    for (const Clock::time_point start = Clock::now(); SecondsSince(start) < 2.5;) {
      const Clock::time_point sent = Clock::now();
      guest.Send(datagram);
      // One way only, from guest to host. A datagram that is lost costs a second of waiting and
      // leaves no delay in the list.
      if (host.Receive(datagram, 1000) > 0) delays.push_back(SecondsSince(sent) * 1000);
      host.Send(BytesOf(Carry{.link = 2}));  // nobody gets much who never answers
      guest.Receive(datagram);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    others.join();
    std::ranges::sort(delays);
    // Of 1,000 sorted delays these are the indices 500 and 990. If none arrived, `at` throws.
    state.counters["RelayMilliseconds"] = delays.at(delays.size() / 2);
    state.counters["RelayMillisecondsWorstOf100"] = delays.at(delays.size() * 99 / 100);
  }
}

void RememberFullRooms(benchmark::State& state) {
  constexpr uint32_t kRooms = 5000;
  for (auto _ : state) {
    // Taken before the server is made, so what it needs without a room is shared out among the
    // 5,000.
    const size_t before = mallinfo2().uordblks;
    Number pass;
    // Runs in this process without a socket: answers go to this function, which keeps the pass
    // from the latest one that has any.
    RoomServer server(
        [&](const Address&, std::span<const uint8_t> answer) {
          if (Who who; Read(answer, who)) pass = who.pass;
        },
        1e12);
    // The first question earns the pass and the second uses it, which works because the answer
    // arrives before Receive returns.
    auto ask = [&](uint32_t player, Request question) {
      Address home{.port = 5000};
      // The player's number becomes its address, so each has a home of its own.
      std::memcpy(home.host.data(), &player, sizeof player);
      question.link = player;
      server.Receive(1, home, BytesOf(question));
      question.pass = pass;
      server.Receive(1, home, BytesOf(question));
    };
    for (uint32_t player = 0; player < 4 * kRooms; ++player) {
      // Players 4 to 7 belong to host 4, who comes first and so has a room when the others join.
      const uint32_t host = player / 4 * 4;
      if (player == host)
        ask(player, {.action = Action::Host, .list = player});
      else
        ask(player, {.action = Action::Join, .index = 1, .room = RoomOf(host)});
    }
    // Guests who were turned away would make a room look smaller than it is.
    if (server.Now().guests != 3 * kRooms) throw std::runtime_error("the rooms are not full");
    // Read while the server still holds its rooms.
    state.counters["BytesARoom"] = double(mallinfo2().uordblks - before) / kRooms;
  }
}

BENCHMARK(CarryForFullRooms)->Iterations(1);
BENCHMARK(WaitForTheRelay)->Iterations(1);
BENCHMARK(RememberFullRooms)->Iterations(1);
const Bar core("Seconds of a core for the room server to carry 100,000 datagrams", "CoreSecondsFor100000", "", 1);
const Bar delay("Milliseconds that the relay adds, half of the time", "RelayMilliseconds", "", 0.5);
const Bar memory("Bytes that a full room takes on its server", "BytesARoom", "", 1000);

}  // namespace
}  // namespace engine::rooms

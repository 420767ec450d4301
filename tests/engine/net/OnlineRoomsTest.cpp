/*
 * Opens and joins a room once with a room server that answers and once with one that stays silent.
 * The games run on the session's simulated time, but datagrams to the server pass through real
 * sockets. The wait loop therefore steps the games, hands their time to the server and then sleeps
 * briefly.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/net/OnlineRooms.h"
#include "engine/net/rooms/RoomServer.h"
#include "engine/net/rooms/UdpSocket.h"
#include "tests/support/TestSession.h"

using namespace engine;

namespace {

/// A room server on this machine, or only the port of one that never answers.
class Server {
 public:
  explicit Server(bool answers) : _answers(answers) {}
  std::string Address() const { return "127.0.0.1:" + std::to_string(_socket.Port()); }
  void Work(double now) {
    rooms::Address from;
    // A silent server still takes the datagrams and drops them. Its port stays bound, so the games
    // meet silence and not a refusal.
    for (auto datagram = _socket.Receive(from); !datagram.empty(); datagram = _socket.Receive(from))
      if (_answers) _server.Receive(now, from, datagram);
  }

 private:
  const bool _answers;
  rooms::UdpSocket _socket;
  rooms::RoomServer _server{[this](auto& to, auto datagram) { _socket.Send(to, datagram); }, 1e9};
};

TEST(OnlineRooms, ARoomOpensWithoutAServerTooAndItsHostKnows) {
  for (const bool answers : {true, false}) {
    Server server(answers);
    double now = 0;
    TestSession session;
    // The games read now by reference, so they and the server share one clock.
    session.AddGames(3, [&] { NetworkServices::Current() = OnlineRooms({server.Address()}, [&now] { return now; }); });
    auto wait = [&](const SessionStart& start) {
      while (!start.IsDone()) {
        session.Step();
        now = session.network.Now();
        server.Work(now);
        usleep(1000);  // the machine delivers what was sent
      }
      return start.Result();
    };
    const std::string name = "ROOM" + std::to_string(getpid());
    EXPECT_EQ(wait(session.Start(0, {.isHost = true, .name = name, .isVisible = false})), SessionEnd::Normal);
    EXPECT_EQ(session.Runner(0).IsLocalOnly(), !answers);
    EXPECT_EQ(wait(session.Start(1, {.name = name})), SessionEnd::Normal) << "it is in the same network";
    // Only a server can say that there is no such room; without one the search just runs out of
    // time.
    EXPECT_EQ(wait(session.Start(2, {.name = "X" + name})),
              answers ? SessionEnd::SessionNotFound : SessionEnd::TimedOut);
  }
}

}  // namespace

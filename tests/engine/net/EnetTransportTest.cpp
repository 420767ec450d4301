/*
 * Checks that greetings from senders who never answer can't keep real players out. Each Forger
 * greets from a loopback address and then only holds its socket open, which also collects what the
 * host sends back. The first test aims them at a session run by NetworkRunner, the second at a
 * bare transport. Everything shares one thread, so a loop that waits for an answer must also step
 * or poll the host.
 */
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <deque>

#include "engine/net/Discovery.h"
#include "engine/net/EnetTransport.h"
#include "engine/net/NetworkRunner.h"
#include "engine/net/SessionCore.h"
#include "tests/support/TestGame.h"

namespace engine {
namespace {

/// Greets as ENet does and never answers, like one who writes another's address on the envelope.
struct Forger {
  // The number becomes the last part of the loopback address, so forgers with different numbers
  // look like different machines. With meanwhile given, the greeting carries a ticket fetched
  // first, else 0.
  Forger(int number, uint16_t port, const std::function<void()>& meanwhile = {}) {
    ENetAddress own{.host = 0}, target{.port = port};
    enet_address_set_host_ip(&own, ("127.0.0." + std::to_string(number)).c_str());
    enet_address_set_host_ip(&target, "127.0.0.1");
    host = enet_host_create(&own, 1, 1, 0, 0);
    enet_host_connect(host, &target, 1, meanwhile ? AskForTicket(target, meanwhile) : 0);
    // Nothing services this ENet host later, so the greeting has to leave now.
    enet_host_flush(host);
    sent = host->totalSentData;
  }
  ~Forger() { enet_host_destroy(host); }
  // Empties the socket, so a second call counts only what came since. Errors give a negative
  // length, which adds nothing; 0 means that nothing is left.
  size_t Received() const {
    char bytes[2048];
    size_t sum = 0;
    ENetBuffer buffer{.data = bytes, .dataLength = sizeof bytes};
    while (const int length = enet_socket_receive(host->socket, nullptr, &buffer, 1))
      sum += static_cast<size_t>(std::max(length, 0));
    return sum;
  }

  // Waits as long as it takes, so meanwhile has to let the asked host work. The ticket is the
  // third word of the answer.
  uint32_t AskForTicket(const ENetAddress& target, const std::function<void()>& meanwhile) const {
    uint32_t question[3] = {0x514c4e47}, answer[3] = {};
    ENetBuffer out{.data = question, .dataLength = sizeof question}, in{.data = answer, .dataLength = sizeof answer};
    enet_socket_send(host->socket, &target, &out, 1);
    while (enet_socket_receive(host->socket, nullptr, &in, 1) <= 0) meanwhile();
    return answer[2];
  }

  ENetHost* host;
  size_t sent = 0;
};

TEST(EnetTransport, TwoAddressesThatFallSilentDontHoldAllPlacesOfASession) {
  const std::string name = std::to_string(MakeNonce()[0]);
  TestGame games[2];
  SessionStart starts[2];
  const auto start = [&](int game) {
    games[game]->Do(
        [&] { starts[game] = NewObject("Runner")->Add<NetworkRunner>()->Start({.isHost = game == 0, .name = name}); });
  };
  const auto step = [&] {
    for (TestGame& game : games) game.Step();
    usleep(10'000);
  };
  start(0);
  const auto discovery = MakeLocalDiscovery();
  std::vector<SessionFound> found;
  // Asks anew in each round, since the host may not have opened its session yet. The comma makes
  // the step follow the poll.
  for (; found.empty(); found = discovery->Poll(), step()) discovery->Ask({name, BuildNumber({})});
  const std::string& address = found[0].address;

  const auto port = static_cast<uint16_t>(std::stoi(address.substr(address.find(':') + 1)));
  // A Forger destroys its ENet host at its end, so it must not be copied; a deque grows without
  // moving its elements.
  std::deque<Forger> forgers;
  // The remainder gives the numbers 2 and 3 in turn, so each address sends seven greetings.
  for (int number = 0; number < 14; number++) forgers.emplace_back(2 + number % 2, port, step);
  start(1);
  while (!starts[1].IsDone()) step();
  EXPECT_TRUE(starts[1].Succeeded());
}

TEST(EnetTransport, AGreetingTakesNoPlaceUntilItsAddressHasAnswered) {
  const auto host = MakeEnetTransport(), client = MakeEnetTransport();
  ASSERT_TRUE(host->Listen(3));
  const std::string address = host->Address();
  const auto port = static_cast<uint16_t>(std::stoi(address.substr(address.find(':') + 1)));
  std::deque<Forger> forgers;
  // Eight forgers are more than the 3 passed to Listen.
  for (int number = 2; number < 10; number++) forgers.emplace_back(number, port);

  bool isConnected = false;
  TransportEvent event;
  const auto wait = [&](int milliseconds) {
    for (; milliseconds > 0; milliseconds--, usleep(1000)) {
      while (host->Poll(event)) {
      }
      while (client->Poll(event)) isConnected |= event.kind == TransportEvent::Kind::Connected;
    }
  };
  // Lets the host hear all the greetings before the real client comes.
  wait(1000);
  EXPECT_NE(client->Connect(address), 0u);
  wait(1000);
  EXPECT_TRUE(isConnected);
  // A host that sent more than it got could be used to flood the owner of a forged address.
  for (const Forger& forger : forgers) EXPECT_LE(forger.Received(), forger.sent);
}

}  // namespace
}  // namespace engine

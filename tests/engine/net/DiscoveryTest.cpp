/*
 * Plays both sides of the local session search on one machine, over real UDP sockets and in one
 * thread. Find lets hosts and a new client take turns for a short while and gathers what the
 * client hears. Two tests put a bare socket in the place of one side and build its datagrams by
 * hand, to lie as a host or to guess as a client. Other programs may use the same ports meanwhile,
 * so names or builds are random and answers of strangers are filtered out. The last test needs no
 * network and passes made-up times to Guesses.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/Discovery.h"
#include "engine/net/Guesses.h"

namespace engine {
namespace {

// Asks once and then spends all 30 rounds of at least a millisecond, even after an answer, so an
// empty result means that nothing came in that time. Hosts are polled before the client, so an
// answer can be picked up in the round in which it was sent.
std::vector<SessionFound> Find(std::vector<Discovery*> hosts, const SessionWanted& wanted) {
  auto client = MakeLocalDiscovery();
  client->Ask(wanted);
  std::vector<SessionFound> found;
  for (int i = 0; i < 30; i++) {
    usleep(1000);
    for (auto* host : hosts) host->Poll();
    for (auto& one : client->Poll()) found.push_back(one);
  }
  return found;
}

TEST(LocalDiscovery, FindsSessionsOfThisMachineByNameOrAnyVisibleOne) {
  auto open = MakeLocalDiscovery(), hidden = MakeLocalDiscovery();
  uint64_t build = MakeNonce()[0];  // others may play on this network
  open->Offer({"OPEN", "127.0.0.1:5001", build});
  // The last two values are whether it is open and whether it is visible; an invisible one must
  // not turn up in a search without a name.
  hidden->Offer({"SECRET", "127.0.0.1:5002", build, true, false});
  std::vector<Discovery*> hosts{open.get(), hidden.get()};

  // The prefix has 10 characters, so substr(10) leaves the port, as in "5001 ". A session found
  // twice would give "5001 5001 " and fail the comparison.
  auto ports = [](const std::vector<SessionFound>& found) {
    std::string text;
    for (auto& one : found)
      if (one.address.starts_with("127.0.0.1:")) text += one.address.substr(10) + " ";
    return text;
  };
  EXPECT_EQ(ports(Find(hosts, {"", build})), "5001 ");
  EXPECT_EQ(ports(Find(hosts, {"SECRET", build})), "5002 ");
  EXPECT_EQ(ports(Find(hosts, {"SECRE", build})), "");
  // An answer from another build carries an empty address, which ports leaves out.
  EXPECT_EQ(ports(Find(hosts, {"OPEN", build + 1})), "") << "another build of the game";

  // A new offer replaces the earlier one. The closed session is gone from the search without a
  // name, but who asks for it by name still learns that it is there and closed.
  open->Offer({"OPEN", "127.0.0.1:5001", build, false});
  EXPECT_EQ(ports(Find(hosts, {"", build})), "");
  auto closed = Find(hosts, {"OPEN", build});
  // A stranger's session may also be called OPEN; its build differs from the random one used here.
  std::erase_if(closed, [](const SessionFound& one) { return one.isOtherBuild; });
  ASSERT_FALSE(closed.empty());
  EXPECT_FALSE(closed[0].isOpen);
}

TEST(LocalDiscovery, AnotherBuildLearnsOnlyThatItIsOneAndOnlyWithTheRightName) {
  auto host = MakeLocalDiscovery();
  const std::string name = std::to_string(MakeNonce()[0]);
  host->Offer({name, "127.0.0.1:5003", 1, true, false});

  auto found = Find({host.get()}, {name, 2});
  ASSERT_FALSE(found.empty());
  EXPECT_TRUE(found[0].isOtherBuild);
  EXPECT_EQ(found[0].address, "");
  EXPECT_TRUE(Find({host.get()}, {name + "x", 2}).empty());
}

TEST(LocalDiscovery, WhoDoesntKnowTheNameCantCallItsSessionClosed) {
  const int liar = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
  sockaddr_in place{};
  place.sin_family = AF_INET;
  // Takes the first free port from the top of the range. Without one the socket would hear no
  // questions, and the count of answers below would fail.
  for (uint16_t port = 47325; port >= 47310; port--) {  // where hosts are looked for
    place.sin_port = htons(port);
    if (bind(liar, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0) break;
  }

  auto client = MakeLocalDiscovery();
  const uint64_t build = MakeNonce()[0];  // other tests look for sessions too
  client->Ask({std::to_string(build), build});
  std::vector<SessionFound> found;
  int answers = 0;
  for (int i = 0; i < 30; i++) {
    usleep(1000);
    char question[64], answer[17] = "GLSA\x91\x13\0\1";  // a port, closed, full, and the number of the question
    socklen_t length = sizeof place;
    while (recvfrom(liar, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&place), &length) > 0) {
      // The build stands at byte 24 of a question, after 8 bytes of mark and 16 of nonce. It tells
      // this client's questions from those of other programs.
      if (std::memcmp(question + 24, &build, sizeof build) != 0) continue;
      // The number is copied from the question, so the answer fits it; only the knowledge of the
      // name is lacking.
      std::memcpy(answer + 8, question + 8, 8);
      answers += sendto(liar, answer, 16, 0, reinterpret_cast<sockaddr*>(&place), length) == 16;
    }
    for (auto& one : client->Poll()) found.push_back(one);
  }
  close(liar);
  // Without this the test would also pass if the liar had never been asked.
  EXPECT_GT(answers, 0);
  EXPECT_TRUE(found.empty());
}

TEST(LocalDiscovery, WhoHasGuessedManyNamesWaitsForAnAnswer) {
  auto host = MakeLocalDiscovery();
  const std::string name = std::to_string(MakeNonce()[0]);
  host->Offer({name, "127.0.0.1:5004", 1, true, false});

  // From an address of its own, also while this test runs twice: all hosts on this machine hear the guesses.
  const int guesser = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
  sockaddr_in place{};
  place.sin_family = AF_INET;
  // Process 1000 gets the offset 256 * 1001. The highest offset, 256 * 65,000 = 16,640,000, is
  // below 2^24, so the address stays within the loopback network.
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 256 * (1 + static_cast<in_addr_t>(getpid()) % 65'000));
  ASSERT_EQ(bind(guesser, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  auto isAnswered = [&](const std::string& guess) {
    const Nonce nonce = MakeNonce();
    // Mark, two halves of the nonce, build, and a proof that ties the guessed name to this nonce,
    // so each question needs a new proof.
    const uint64_t question[5] = {0x51534c47, nonce[0], nonce[1], 1, ProveName(nonce, guess)};
    for (uint16_t port = 47310; port < 47326; port++) {
      place.sin_port = htons(port);
      sendto(guesser, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&place), sizeof place);
    }
    host->Poll();
    uint16_t answer[8];
    while (recv(guesser, answer, sizeof answer, 0) > 0)
      if (answer[2] == 5004) return true;  // not somebody else's
    return false;
  };
  // Shows first that a question built by hand is answered at all; otherwise the refusal below
  // would prove nothing.
  for (int asked = 0; !isAnswered(name); asked++) ASSERT_LT(asked, 1000);
  for (int i = 0; i < 100; i++) isAnswered("guess " + std::to_string(i));
  EXPECT_FALSE(isAnswered(name));
  EXPECT_FALSE(Find({host.get()}, {name, 1}).empty()) << "others are answered as before";
  close(guesser);
}

TEST(Guesses, QuestionsFromMadeUpAddressesMakeNobodysGuessesForgotten) {
  Guesses guesses;
  uint64_t guess = 0;
  const auto guessWrong = [&](uint64_t origin, double now) { guesses.Hears(origin, ++guess, false, now); };
  for (int i = 0; i < 60; i++) guessWrong(1, 0);
  // The origins 100 to 40,099 guess once each, 20,000 a second, until just before second 2. Origin
  // 1 has made 60 wrong guesses before them and makes 30 after them, so even its right one is then
  // refused.
  for (int i = 0; i < 40'000; i++) guessWrong(100 + i, i / 20e3);
  for (int i = 0; i < 30; i++) guessWrong(1, 2);
  EXPECT_FALSE(guesses.Hears(1, 0, true, 2));
  EXPECT_TRUE(guesses.Hears(2, 0, true, 3));
}

}  // namespace
}  // namespace engine

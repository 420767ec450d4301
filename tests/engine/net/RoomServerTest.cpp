/*
 * Drives a RoomServer directly, without sockets or real time, and after it the UdpSocket that
 * carries datagrams on a real machine. Town hands a datagram to the server and collects what the
 * server sends during that call; its helpers build the exchanges for hosting, joining and talking
 * on top of that. Most tests set a game between one host and one guest against strangers who want
 * rooms, seats, guesses or bandwidth, and check that the game goes on. The clock moves only when a
 * test moves it, so allowances refill and silent players are forgotten at known moments. The
 * socket tests use the loopback interface.
 */
#include <gtest/gtest.h>
#include <netinet/ip.h>
#include <netinet/ip_icmp.h>
#include <netinet/udp.h>
#include <unistd.h>

#include <bit>
#include <fstream>
#include <map>
#include <random>
#include <set>

#include "engine/net/rooms/RoomServer.h"
#include "engine/net/rooms/Secret.h"
#include "engine/net/rooms/UdpSocket.h"

namespace engine::rooms {
namespace {

// An IPv4 address written as IPv6: Home(300) is 10.0.1.44. The server takes one number with
// several ports for one household.
Address Home(int number, uint16_t port = 5000) {
  Address address{.port = port};
  address.host = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff, 10, 0, uint8_t(number >> 8), uint8_t(number)};
  return address;
}

struct Sent {
  Address to;
  std::vector<uint8_t> datagram;
};

/// A server, and players who do as it asks.
struct Town {
  /// What the server sends when it gets this.
  std::vector<Sent> Post(const Address& from, std::span<const uint8_t> datagram) {
    sent.clear();
    server.Receive(now, from, datagram);
    return sent;
  }
  // The first question has no pass. If a Who comes back, the question is asked again with the pass
  // from it, which proves that the asker gets mail at this address. at(0) throws if the server
  // stays silent, so this is only for questions that have to be answered.
  Request Ask(const Address& from, Request question) {
    Who who;
    Request reply{.kind = Kind::Reply};
    if (Read(Post(from, BytesOf(question)).at(0).datagram, who)) {
      question.pass = who.pass;
      Post(from, BytesOf(question));
    }
    EXPECT_TRUE(Read(sent.at(0).datagram, reply));
    return reply;
  }
  bool Host(const Address& from, uint64_t link, uint64_t list = 1234) {
    return Ask(from, {.action = Action::Host, .link = link, .list = list}).count == 1;
  }
  // The room's number follows from the host's link. Index 1 asks for a seat to play; a guest who
  // is only searching sends 0.
  bool Join(const Address& from, uint64_t link, uint64_t hostLink) {
    return Ask(from, {.action = Action::Join, .index = 1, .link = link, .room = RoomOf(hostLink)}).count == 1;
  }
  /// Who gets what somebody says on a link, if anybody does.
  std::optional<Address> Say(const Address& from, uint64_t link, size_t length = 100) {
    std::vector<uint8_t> datagram(length);
    // The rest of the datagram stays zero. It can't be shorter than a Carry, or the copy would run
    // past its end.
    std::memcpy(datagram.data(), BytesOf(Carry{.link = link}).data(), sizeof(Carry));
    Post(from, datagram);
    // Only an unchanged copy counts as carried. An answer such as Gone gives nothing here, but
    // stays in sent for the test to read.
    if (sent.empty() || sent[0].datagram != datagram) return {};
    return sent[0].to;
  }
  void Pass(double seconds) {
    // Moves in whole seconds and lets the server forget the silent after each, so half a second
    // would become a whole one. Tests with finer steps change now themselves.
    for (const double end = now + seconds; now < end; server.ForgetTheSilent(now)) ++now;
  }

  // Comes before server, whose initializer reads traffic. A test can thus write Town{.traffic =
  // 1e6} for a narrow line.
  double now = 1000, traffic = 1e9;
  std::vector<Sent> sent;
  RoomServer server{[this](const Address& to, std::span<const uint8_t> datagram) {
                      sent.push_back({to, {datagram.begin(), datagram.end()}});
                    },
                    traffic};
};

const Address host = Home(1), guest = Home(2), friendly = Home(3), stranger = Home(4);
constexpr uint64_t kHost = 11, kGuest = 22, kFriend = 33;

}  // namespace

TEST(RoomServer, CarriesBetweenAHostAndItsGuestsOnly) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost) && town.Join(friendly, kFriend, kHost));
  EXPECT_EQ(town.Say(guest, kGuest), host);
  // The guest's link serves both directions, and the server tells them apart by the sender's
  // address. The host's own link carries nothing.
  EXPECT_EQ(town.Say(host, kGuest), guest);
  EXPECT_EQ(town.Say(host, kFriend), friendly);
  EXPECT_EQ(town.Say(guest, kFriend), std::nullopt);
  EXPECT_EQ(town.Say(stranger, kGuest), std::nullopt);
  EXPECT_EQ(town.Say(stranger, kHost), std::nullopt);

  ASSERT_TRUE(town.Host(stranger, 44));
  EXPECT_FALSE(town.Join(guest, kGuest, 44)) << "in two rooms by one link";

  // A phone changes the network. Others may have overheard its number, so it has to fall silent at its old address.
  const Address elsewhere = Home(5);
  EXPECT_EQ(town.Say(elsewhere, kGuest), std::nullopt);
  EXPECT_FALSE(town.Join(elsewhere, kGuest, kHost) || town.Host(elsewhere, kHost));
  // Leave from the wrong address must change nothing, or whoever overheard a number could throw
  // its owner out.
  for (const uint64_t link : {kGuest, kHost}) town.Ask(elsewhere, {.action = Action::Leave, .link = link});
  town.Pass(1);
  EXPECT_EQ(town.Say(host, kGuest), guest);
  // The guest last spoke two seconds ago, and that silence frees the link for the new address.
  town.Pass(1);
  EXPECT_TRUE(town.Join(elsewhere, kGuest, kHost));
  EXPECT_EQ(town.Say(host, kGuest), elsewhere);
  EXPECT_EQ(town.Say(guest, kGuest), std::nullopt);

  // The host sleeps, and with him goes the room.
  for (int second = 0; second < 40; ++second) {
    town.Pass(1);
    town.Say(elsewhere, kGuest);
  }
  EXPECT_EQ(town.server.Now().rooms + town.server.Now().guests, 0u);
  EXPECT_FALSE(town.Join(elsewhere, kGuest, kHost));
}

TEST(RoomServer, AHostLearnsWhichGuestsAreOfOneHousehold) {
  Town town;
  const Address housemate = Home(2, 6000);
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost) && town.Join(friendly, kFriend, kHost) &&
              town.Join(housemate, 44, kHost));
  auto householdOf = [&](const Address& from, uint64_t link) {
    // The server has to put its own number in place of the 1, because the host limits guesses by
    // household.
    Share share{.link = link, .household = 1};  // his own word doesn't count
    EXPECT_TRUE(Read(town.Post(from, BytesOf(share)).at(0).datagram, share));
    return uint64_t(share.household);
  };
  EXPECT_EQ(householdOf(guest, kGuest), householdOf(housemate, 44));
  EXPECT_NE(householdOf(guest, kGuest), householdOf(friendly, kFriend));
}

TEST(RoomServer, DrawsTheRoomsOfAListForEachQuestion) {
  Town town;
  constexpr int kRooms = 128, kAskers = 400;
  // Each of these rooms has a household of its own, while the 40 rooms added to list 8 below share
  // one.
  for (uint64_t link = 1; link <= kRooms; ++link) town.Host(Home(int(link)), link, 7);
  town.Host(Home(200), 200, 8);
  for (uint64_t link = 300; link < 340; ++link) town.Host(Home(300, uint16_t(link)), link, 8);
  town.Host(Home(201), 201, 8);
  // Hosting again on the same link with list 0 takes the room out of list 7. With the Leave below,
  // 126 of the 128 remain.
  town.Host(Home(19), 19, 0);  // is full now
  town.Ask(Home(18), {.action = Action::Leave, .link = 18});

  uint64_t asker = 1000;
  auto find = [&](uint64_t list) {
    std::vector<uint64_t> rooms;
    // Each search has a new link and so gets a new draw, while all indexes of one search read from
    // the same draw.
    ++asker;
    // The count starts at 1 so that the first question gets asked; from then on the server's reply
    // says how many rooms there are to ask for.
    for (int index = 0, count = 1; index < count; ++index) {
      const Request reply =
          town.Ask(stranger, {.action = Action::Find, .index = uint8_t(index), .link = asker, .list = list});
      count = reply.count;
      if (count > 0) rooms.push_back(reply.room);
    }
    return rooms;
  };
  std::map<uint64_t, int> seen;
  for (int i = 0; i < kAskers; ++i) {
    const std::vector<uint64_t> rooms = find(7);
    ASSERT_EQ(std::set(rooms.begin(), rooms.end()).size(), 64u);
    for (const uint64_t room : rooms) ++seen[room];
  }
  EXPECT_EQ(seen.size(), size_t(kRooms - 2));
  // A search shows 64 of 126 rooms, so with even chances 400 searches show each about 203 times. A
  // room that comes up 100 times or less is put behind others.
  for (const auto& [room, times] : seen) EXPECT_GT(times, kAskers / 4) << "others stand before it";

  const std::vector<uint64_t> rooms = find(8);
  EXPECT_EQ(rooms.size(), 42u);
  // The first room of each household comes before any second one, so the 40 rooms of Home(300)
  // can't push the two single ones back.
  EXPECT_EQ(std::set(rooms.begin(), rooms.begin() + 3), (std::set{RoomOf(200), RoomOf(201), RoomOf(300)}))
      << "households with one room first";
  EXPECT_TRUE(find(0).empty());
  town.Pass(40);
  EXPECT_TRUE(find(8).empty()) << "their hosts are silent";
}

TEST(RoomServer, HostileDatagramsChangeNothing) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost));
  const RoomServer::Figures before = town.server.Now();
  // The fixed seed makes each run send the same datagrams.
  std::mt19937_64 random(1);
  // Some of it fits: the room's number and list, which everybody can learn, and forged senders.
  auto pick = [&](std::initializer_list<uint64_t> known) {
    // Half of the values are drawn at random and half from what an outsider can know. The links of
    // host and guest, 11 and 22, aren't among them.
    return random() % 2 ? random() : known.begin()[random() % known.size()];
  };
  size_t answers = 0;
  for (int i = 0; i < 300'000; ++i) {
    const Request question{.kind = Kind(random() % 8),
                           .action = Action(random() % 6),
                           .index = uint8_t(random()),
                           .pass = pick({0, RoomOf(kHost)}),
                           .link = pick({0, RoomOf(kHost)}),
                           .list = pick({0, 1234}),
                           .room = RoomOf(kHost)};
    std::vector<uint8_t> datagram(BytesOf(question).begin(), BytesOf(question).end());
    if (random() % 2) datagram.resize(random() % 80, uint8_t(random()));
    const Address from = std::array{host, guest, stranger, Home(int(random() % 60'000))}[random() % 4];
    for (const Sent& answer : town.Post(from, datagram)) {
      ++answers;
      // An answer goes to nobody but the sender, is no longer than the question and only offers a
      // pass. So the server can't be used to flood somebody whose address was forged.
      ASSERT_EQ(answer.to, from);
      ASSERT_LE(answer.datagram.size(), datagram.size());
      ASSERT_EQ(answer.datagram[0], uint8_t(Kind::Who));
    }
  }
  // Shows that enough of the datagrams made sense to the server; otherwise the checks above would
  // prove little.
  EXPECT_GT(answers, 50'000u);
  EXPECT_EQ(town.server.Now().rooms, before.rooms);
  EXPECT_EQ(town.server.Now().guests, before.guests);
  EXPECT_EQ(town.Say(host, kGuest), guest);
  EXPECT_EQ(town.Say(guest, kGuest), host);
}

// Strangers who do as the server asks: what one household can take is limited, and never what others need.
TEST(RoomServer, NobodyCanCrowdOthersOut) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost));
  // A second passes, then each side speaks once. That keeps both alive and shows that the game
  // still runs.
  auto playOn = [&] {
    town.Pass(1);
    return town.Say(host, kGuest) == guest && town.Say(guest, kGuest) == host;
  };
  for (uint16_t i = 1; i <= 300; ++i) {
    // The stranger renews his old rooms each time and tries one more, up to 300. The server holds
    // 50 for his household, beside the host's one.
    for (uint16_t port = 1; port <= i; ++port) town.Host(Home(4, port), 1000 + port);
    if (i % 4 == 0) ASSERT_TRUE(playOn());
  }
  EXPECT_EQ(town.server.Now().rooms, 1u + 50u);

  // Many households sit in the room, and none of the strangers there knows the code.
  uint64_t link = 10'000;
  for (int second = 0; second < 30; ++second) {
    for (int home = 10; home < 70; ++home)
      for (uint16_t port = 1; port < 10; ++port) town.Join(Home(home, port), ++link, kHost);
    EXPECT_LE(town.server.Now().guests, 100u);
    ASSERT_TRUE(playOn());
    EXPECT_TRUE(town.Join(friendly, kFriend, kHost));
    // Home(10) is also one of the crowd's households, so the seats its strangers hold must not
    // cost him his.
    EXPECT_TRUE(town.Join(Home(10, 99), 44, kHost)) << "a friend who shares an address with strangers";
    EXPECT_EQ(town.Say(host, 44), Home(10, 99));
  }
  for (int second = 0; second < 12; ++second) ASSERT_TRUE(playOn());
  // For 12 s the host has spoken only to the guest, so the others have lost their seats.
  EXPECT_EQ(town.server.Now().guests, 1u) << "a host ignores the others";

  // One floods the room; his line is full then, and the others' aren't.
  ASSERT_TRUE(town.Join(stranger, 44, kHost));
  // The host answers him first, so what stops him is the limit on a line in use and not the one on
  // unanswered guests.
  for (int i = 0; i < 20; ++i) town.Say(host, 44);
  size_t carried = 0;
  for (int i = 0; i < 10'000; ++i) carried += town.Say(stranger, 44, 1200).has_value() ? 1248 : 0;
  // With 48 bytes added to each datagram, this lets through 400 of the 10,000. All come at one
  // moment, so nothing refills in between.
  EXPECT_LE(carried, 500'000u);
  EXPECT_EQ(town.Say(guest, kGuest), host);
}

TEST(RoomServer, AHostWhoDoesntAnswerGetsAFewKilobytesASecond) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost));
  size_t flood = 0;
  int heard = 0;
  uint64_t link = 1000;
  constexpr int kSeconds = 60, kTicks = 30;
  for (int second = 0; second < kSeconds; ++second) {
    // Called by hand once a second, because Pass would jump over the ticks.
    town.server.ForgetTheSilent(town.now);
    for (uint16_t port = 1; port < 50; ++port) town.Join(Home(4, port), ++link, kHost);
    for (int tick = 0; tick < kTicks; ++tick) {
      town.now += 1.0 / kTicks;
      // Covers the last two rounds of 49 joins. The port is worked back from the link: 1001
      // belongs to port 1, 1049 to port 49, and 1050 to port 1 again.
      for (uint64_t each = link - 100; each <= link; ++each)
        for (const size_t length : {1200, 100})
          flood += town.Say(Home(4, uint16_t((each - 1001) % 49 + 1)), each, length) == host ? length + 48 : 0;
      // The host speaks to the guest six times a second and never to the others. That alone sets
      // the friend apart from the flood.
      if (tick % 5 == 0) town.Say(host, kGuest);
      heard += town.Say(guest, kGuest, 250) == host;
    }
  }
  EXPECT_LT(flood / kSeconds, 20'000u);
  EXPECT_EQ(heard, kSeconds * kTicks) << "a friend, whom he answers";
}

// He is at many doors at once, and behind each may be somebody who floods him.
TEST(RoomServer, AGuestGetsLittleFromAHostBeforeHePlaysThere) {
  Town town;
  // The index stays 0 here, unlike in Town::Join: the guest only looks at the room and hasn't
  // chosen it.
  const Request search{.action = Action::Join, .link = kGuest, .room = RoomOf(kHost)};
  ASSERT_TRUE(town.Host(host, kHost) && town.Ask(guest, search).count == 1);
  auto flood = [&] {
    size_t bytes = 0;
    // The host sends 500 bytes every 10 ms for 10 s. Before the guest plays, fewer than ten of
    // these datagrams may arrive; afterwards all 1000.
    for (int i = 0; i < 1000; ++i) {
      town.now += 0.01;
      bytes += town.Say(host, kGuest, 500) == guest ? 500 : 0;
    }
    return bytes;
  };
  EXPECT_LT(flood(), 5000u);
  ASSERT_TRUE(town.Join(guest, kGuest, kHost));
  EXPECT_EQ(flood(), 500'000u);
}

TEST(RoomServer, ASeatIsGoodForOneGuessOfTheCode) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost));
  int guesses = 0;
  for (int i = 0; i < 600; ++i) {
    // The same link joins again each time, since a new guess needs a new seat. The host answers
    // every time, so he isn't held back as one who is ignored.
    town.Join(stranger, kGuest, kHost);
    guesses += !town.Post(stranger, BytesOf(Share{.link = kGuest})).empty();
    town.Say(host, kGuest);
    town.now += 0.1;
  }
  // That allows 80 of the 600 tries in a minute.
  EXPECT_LE(guesses, 80);
}

TEST(RoomServer, AWholeClassComesToARoomFromOneAddress) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost));
  // All come in the same moment, so the limits for one household have to leave room for 36 seats
  // and a first word from each.
  for (uint16_t pupil = 1; pupil <= 36; ++pupil) ASSERT_TRUE(town.Join(Home(4, pupil), 100 + pupil, kHost));
  int heard = 0;
  for (uint16_t pupil = 1; pupil <= 36; ++pupil) heard += town.Say(Home(4, pupil), 100 + pupil) == host;
  EXPECT_EQ(heard, 36);
}

TEST(RoomServer, WhoeverHasAProvidersAddressesNeitherFillsItNorHidesOthers) {
  Town town;
  ASSERT_TRUE(town.Host(Home(5), 55));
  int guesses = 0;
  for (uint16_t i = 0; i < 12'000; ++i) {
    // The counter fills the fifth and sixth byte, so each address lies in another /48 network, all
    // within 2001:db8::/32.
    const Address home{.host = {0x20, 0x01, 0x0d, 0xb8, uint8_t(i >> 8), uint8_t(i)}, .port = 5000};
    town.Host(home, 1000 + i);
    guesses += town.Join(home, 50'000 + i, 55);
  }
  // The whole range gets no more than 500 rooms, beside the one of Home(5), and below at most a
  // quarter of its 12,000 joins.
  EXPECT_LE(town.server.Now().rooms, 501u);
  EXPECT_LE(guesses, 3000);
  ASSERT_TRUE(town.Host(host, kHost));
  std::set<uint64_t> found;
  // The host has to be among the first three of the draw, although up to 500 rooms of the range
  // are on the same list.
  for (uint8_t index = 0; index < 3; ++index)
    found.insert(town.Ask(guest, {.action = Action::Find, .index = index, .link = kGuest, .list = 1234}).room);
  EXPECT_TRUE(found.contains(RoomOf(kHost)));
}

TEST(RoomServer, WhoeverAsksWithoutEndKeepsNobodyWaiting) {
  Town town{.traffic = 1e6};
  int answered = 0;
  for (int i = 0; i < 100'000; ++i) {
    // The stranger asks 20,000 times a second for 5 s. Meanwhile 100 others ask once each, and
    // nearly all have to get an answer at once.
    town.now += 1 / 20'000.0;
    town.Post(stranger, BytesOf(Request{.link = 1}));
    if (i % 1000 == 0) answered += town.Post(Home(5 + i / 1000), BytesOf(Request{.link = 1})).size() == 1;
  }
  EXPECT_GE(answered, 98);  // by chance, one may share the stranger's allowance
}

TEST(RoomServer, QuestionsAloneDontMakeItTooBusyForRooms) {
  Town town{.traffic = 1e6};
  for (uint64_t i = 0; i < 30'000; ++i) {
    // These are 10,000 questions a second for 3 s, each with a link of its own, and the server's
    // once-a-second work comes along as usual.
    if (i % 1000 == 0) town.now += 0.1;
    if (i % 10'000 == 0) town.server.ForgetTheSilent(town.now);
    town.Post(stranger, BytesOf(Request{.link = i}));
  }
  town.Pass(1);
  EXPECT_TRUE(town.Host(host, kHost));
}

TEST(RoomServer, AHouseholdThatFillsTheLineGivesWayToOthers) {
  struct Case {
    const char* name;
    size_t length;  // of ten datagrams a tick to and from each guest
  };
  for (const Case& each : {Case{"more than a game sends", 1000}, {"no guest sends more than a game", 250}}) {
    SCOPED_TRACE(each.name);
    Town town{.traffic = 1e6};
    ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost));
    constexpr uint16_t kLinks = 24;
    for (uint16_t i = 0; i < kLinks; ++i) {
      // Four rooms of six guests each, all in one household. The first guest of each six opens the
      // room.
      const uint64_t room = 100 + i / 6;
      ASSERT_TRUE(i % 6 || town.Host(Home(4, i / 6), room));
      ASSERT_TRUE(town.Join(Home(4, 100 + i), 200 + i, room));
    }
    int carried = 0;
    size_t strangers = 0;
    for (int tick = 0; tick < 300; ++tick) {
      town.now += 1 / 30.0;
      if (tick % 30 == 0) town.server.ForgetTheSilent(town.now);
      // Each link speaks five times from either side, so 240 datagrams a tick. At 1000 bytes that
      // is 7.2 MB a second and at 250 bytes 1.8 MB, both more than the 1 MB the server may send.
      for (uint16_t i = 0; i < kLinks * 5; ++i) {
        const uint16_t link = i % kLinks;
        strangers += town.Say(Home(4, link / 6), 200 + link, each.length).has_value() * each.length;
        strangers += town.Say(Home(4, 100 + link), 200 + link, each.length).has_value() * each.length;
      }
      town.Say(host, kGuest, 1000);
      carried += town.Say(guest, kGuest, 1200) == host;
    }
    // The friend's game may lose fewer than 5 of its 300 datagrams.
    EXPECT_GT(carried, 295);
    // Over the 10 s the household still has to get more than 150,000 bytes a second.
    EXPECT_GT(strangers, 10 * 150'000u) << "what nobody else needs is theirs";
    EXPECT_TRUE(town.Host(friendly, kFriend));
  }
}

TEST(RoomServer, TellsWhoseMachineRefuses) {
  Town town;
  ASSERT_TRUE(town.Host(host, kHost) && town.Join(guest, kGuest, kHost));
  auto refuse = [&](const Address& from, uint64_t link) {
    town.server.HearRefusal(town.now, from, BytesOf(Carry{.link = link}));
  };
  auto isGone = [&] {
    // The guest's datagram isn't passed on, and a Gone with his link comes back instead.
    Gone gone;
    return !town.Say(guest, kGuest) && Read(town.sent.at(0).datagram, gone) && gone.link == kGuest;
  };
  // Neither counts: the stranger isn't an end of this link, and link 77 doesn't exist.
  refuse(stranger, kGuest);
  refuse(host, 77);
  town.now += 4;
  EXPECT_FALSE(isGone());

  refuse(host, kGuest);  // a firewall started anew, or a forged message: the host is still heard
  EXPECT_FALSE(isGone());
  // One word from the host cancels the refusal, so 4 s later the link still works.
  town.Say(host, kGuest);
  town.now += 4;
  EXPECT_FALSE(isGone());

  refuse(host, kGuest);
  town.now += 3.4;
  // A second refusal doesn't start the wait anew: the link is still there 3.4 s after the first
  // one, and gone after 3.6 s.
  refuse(host, kGuest);
  EXPECT_FALSE(isGone());
  town.now += 0.2;
  EXPECT_TRUE(isGone());
}

TEST(UdpSocket, ReachesBothKindsOfAddressesAndTellsWhoRefuses) {
  for (const std::string loopback : {"127.0.0.1:", "[::1]:"}) {
    SCOPED_TRACE(loopback);
    // Without IPv6 the list of interfaces is missing or empty, and either way the first read gives
    // EOF.
    if (loopback[0] == '[' && std::ifstream("/proc/net/if_inet6").peek() == EOF) continue;  // this machine has no IPv6
    UdpSocket here;
    auto there = std::make_unique<UdpSocket>();
    auto addressOf = [&](const UdpSocket& one) { return LookUp(loopback + std::to_string(one.Port())).get().at(0); };
    const Address own = addressOf(here), target = addressOf(*there);
    const std::vector<uint8_t> datagram(1300, 7);
    Address from;
    here.Send(target, datagram);
    there->Wait(60'000);
    EXPECT_TRUE(std::ranges::equal(there->Receive(from), datagram));
    EXPECT_EQ(from, own);
    // An empty span means that nothing is waiting.
    EXPECT_TRUE(there->Receive(from).empty());

    there.reset();
    // Nobody has the port any more, so the system answers with refusals. However many there are,
    // they must not keep the socket from receiving its own datagram next.
    for (int i = 0; i < 30'000; ++i) here.Send(target, datagram);
    here.Send(own, datagram);
    here.Wait(60'000);
    EXPECT_EQ(here.Receive(from).size(), datagram.size()) << "deaf after many refusals";

    here.KeepRefused();
    here.Send(target, datagram);
    here.Wait(60'000);
    here.Send(own, datagram);  // the refusal must not cost others their datagrams
    here.Wait(60'000);
    EXPECT_EQ(here.Receive(from).size(), datagram.size());
    // ReceiveRefused gives back the start of the datagram that was refused, at least nine bytes of
    // it here, and sets from to the address it was meant for.
    EXPECT_EQ(here.ReceiveRefused(from).first(9)[0], 7);
    EXPECT_EQ(from, target);
  }
}

/// Anybody on the local network can claim so.
TEST(UdpSocket, NewsThatSomebodyIsOutOfReachCostsNoDatagram) {
  const int forger = socket(AF_INET, SOCK_RAW | SOCK_CLOEXEC, IPPROTO_ICMP);
  if (forger < 0) GTEST_SKIP() << "only root may forge it";
  UdpSocket here;
  here.KeepRefused();
  // An ICMP message quotes the headers of the datagram it is about. The system finds the socket by
  // them, so the quoted source port has to be that of here. The three structs take 8 + 20 + 8
  // bytes without gaps, which bit_cast below relies on.
  struct {
    icmphdr news{.type = ICMP_DEST_UNREACH, .code = ICMP_HOST_UNREACH, .checksum = 0, .un = {}};
    iphdr lost{};
    udphdr to{};
  } lie;
  lie.lost.version = 4;
  lie.lost.ihl = 5;
  lie.lost.protocol = IPPROTO_UDP;
  lie.lost.saddr = lie.lost.daddr = htonl(INADDR_LOOPBACK);
  lie.to.source = htons(here.Port());
  uint32_t sum = 0;
  for (const uint16_t word : std::bit_cast<std::array<uint16_t, sizeof lie / 2>>(lie)) sum += word;
  // The remainder by 0xffff adds the carries back in, as the Internet checksum wants: 0xffff + 2
  // gives 0x10001, and that becomes 2. The field itself was 0 while the sum was made.
  lie.news.checksum = static_cast<uint16_t>(~(sum % 0xffff));
  const sockaddr_in target{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};

  // The real datagram is already waiting when the forged news comes, so Receive meets both at
  // once.
  here.Send(LookUp("127.0.0.1:" + std::to_string(here.Port())).get().at(0), std::vector<uint8_t>(9));
  EXPECT_EQ(sendto(forger, &lie, sizeof lie, 0, reinterpret_cast<const sockaddr*>(&target), sizeof target), sizeof lie);
  close(forger);
  Address from;
  EXPECT_EQ(here.Receive(from).size(), 9u);
}

TEST(UdpSocket, EmptyDatagramsCountLikeOthers) {
  UdpSocket here, there;
  const Address target = LookUp("127.0.0.1:" + std::to_string(there.Port())).get().at(0);
  for (int i = 0; i < 3; ++i) here.Send(target, {});
  there.Wait(60'000);
  Address from;
  // Receive gives an empty span when nothing waits, so an empty datagram has to come back as
  // something else. Otherwise the loop would stop at 0 with the rest still waiting.
  int count = 0;
  while (!there.Receive(from).empty()) ++count;
  EXPECT_EQ(count, 3);
}

TEST(UdpSocket, UnderstandsHowServersAreWritten) {
  struct Case {
    const char* server;
    int port;  // 0 for none
  };
  // Without a port it is 47300. An IPv6 address needs brackets before a port, since "::1" alone is
  // read as all address. A missing host, an empty port or one above 65535 gives no address at all.
  for (const Case& each : {Case{"203.0.113.5", 47300},
                           {"203.0.113.5:99", 99},
                           {"::1", 47300},
                           {"[::1]", 47300},
                           {"[2001:db8::5]:99", 99},
                           {"203.0.113.5:", 0},
                           {"203.0.113.5:70000", 0},
                           {":99", 0},
                           {"", 0}}) {
    SCOPED_TRACE(each.server);
    const std::vector<Address> found = LookUp(each.server).get();
    EXPECT_EQ(found.empty() ? 0 : found[0].port, each.port);
  }
}

}  // namespace engine::rooms

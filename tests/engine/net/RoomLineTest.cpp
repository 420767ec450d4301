/*
 * Runs host and guest lines against a RoomServer in one process, on a clock that the tests move
 * themselves. Internet plays the network: a RoomLine's datagrams enter Post, wait in a queue until
 * their arrival time and leave through Deliver, while Run advances the clock and ticks the lines.
 * Other tests play the server by hand: a lambda catches what the line sends, and forged answers go
 * to Receive. Talker and Fight play one game over a local transport and over RoomLine to compare
 * the traffic. A test has to let time pass before it looks at events, since nothing arrives at
 * once.
 */
#include <gtest/gtest.h>

#include <deque>
#include <map>
#include <memory>
#include <set>

#include "engine/net/Channel.h"
#include "engine/net/MemoryTransport.h"
#include "engine/net/rooms/RoomLine.h"
#include "engine/net/rooms/RoomServer.h"

namespace engine::rooms {
namespace {

constexpr Address kServer{.port = UsualPort}, kSilentServer{.port = 1}, kFullServer{.port = 2};

/// Devices and a room server that hear each other after 50 ms. The devices know two servers more, which don't help.
class Internet {
 public:
  // Internet keeps each Device behind a pointer, so the references that Add returns, and the
  // pointer in the line's own sender, stay valid as more devices join. A test may change the
  // address or the flags in the middle of a game; the next datagram already goes by them.
  struct Device {
    Address address;
    std::unique_ptr<RoomLine> line;
    size_t bytes = 0;  // sent and received, with what the network adds
    bool isOn = true;
    bool isReachable = true;  // without asking the server
    // Without it, Post drops whatever the device sends or should get, and nobody hears a refusal.
    // With isOn false, datagrams still arrive, and those from the server are refused.
    bool hasLine = true;
    double delay = 0.05;
  };

  Device& Add(bool isHost, const std::string& code, uint64_t build = 1) {
    auto device = std::make_unique<Device>();
    // Ports count up from 10, clear of the 1 and 2 of the useless servers: the first device gets
    // 10, the second 11.
    device->address.port = static_cast<uint16_t>(_devices.size() + 10);
    device->line = std::make_unique<RoomLine>(
        isHost, code, build, [this, own = device.get()](auto& to, auto datagram) { Post(own->address, to, datagram); });
    // The server that works comes last, so a line that relied on the first one alone would find
    // nothing.
    for (const Address& server : {kSilentServer, kFullServer, kServer}) device->line->AddServer(server);
    _devices.push_back(std::move(device));
    return *_devices.back();
  }

  void Run(double seconds) {
    // A step is a frame of 1/60 s. What has arrived is delivered before the lines tick, so a line
    // can act on it in the same frame.
    for (const double end = now + seconds; now < end; now += 1 / 60.0) {
      // Deliver may add parcels to the queue. They arrive later than now, so the one in hand stays
      // first until it is erased, and a multimap keeps the reference to it valid meanwhile.
      for (; !_underWay.empty() && _underWay.begin()->first <= now; _underWay.erase(_underWay.begin()))
        Deliver(_underWay.begin()->second);
      for (auto& device : _devices)
        if (device->isOn) device->line->Tick(now);
      // True only in the frame where the clock passes a whole second, so the server looks for
      // silent players once a second.
      if (static_cast<int>(now) != static_cast<int>(now + 1 / 60.0)) _server.ForgetTheSilent(now);
    }
  }
  /// What a guest finds, and what it then plays on.
  std::vector<SessionFound> Search(Device& guest) {
    Run(1.5);
    return guest.line->TakeFound();
  }
  // Gives 0 if the search found nothing. The second after Connect leaves time for several
  // exchanges at 50 ms a way before a test looks at the events.
  LinkId Join(Device& guest) {
    const std::vector<SessionFound> found = Search(guest);
    const LinkId link = found.empty() ? 0 : guest.line->Connect(found[0].address);
    Run(1);
    return link;
  }

  double now = 1000;
  bool isServerOn = true;

 private:
  struct Parcel {
    Address from, to;
    std::vector<uint8_t> bytes;
  };

  void Post(const Address& from, const Address& to, std::span<const uint8_t> datagram) {
    constexpr size_t kHeaders = 28;
    // The tests send just these words as messages, so one of them in a datagram would show that it
    // left unsealed.
    for (const std::string_view word : {"hello", "welcome"})
      EXPECT_TRUE(std::ranges::search(datagram, word).empty()) << "anybody on the way can read it";
    double delay = 0.05;
    // Both ends count the datagram, 128 bytes for one of 100, and the faster end sets the delay of
    // the whole way: between devices with 0.001 and 0.01 it takes 1 ms.
    for (auto& device : _devices) {
      if (device->address != from && device->address != to) continue;
      if (!device->hasLine) return;
      device->bytes += datagram.size() + kHeaders;
      delay = std::min(delay, device->delay);
    }
    _underWay.emplace(now + delay, Parcel{from, to, {datagram.begin(), datagram.end()}});
  }
  void Deliver(const Parcel& parcel) {
    if (parcel.to == kServer && !isServerOn) return;
    if (parcel.to == kServer) return _server.Receive(now, parcel.from, parcel.bytes);
    // The full server hands out a pass first, then echoes the question as its reply, with the
    // count the asker put there. So it takes part properly but adds no room of its own.
    if (Request question; parcel.to == kFullServer && Read(parcel.bytes, question)) {
      const Who who{.link = ShortOf(question.link), .pass = 1};
      question.kind = Kind::Reply;
      Post(kFullServer, parcel.from, question.pass == 0 ? BytesOf(who) : BytesOf(question));
    }
    for (auto& device : _devices) {
      if (device->address != parcel.to || (parcel.from != kServer && !device->isReachable)) continue;
      // A device that is off still has a machine that refuses datagrams. The server hears of the
      // refusal, while a datagram from another player is lost without a word.
      if (device->isOn)
        device->line->Receive(now, parcel.from, parcel.bytes);
      else if (parcel.from == kServer)
        _server.HearRefusal(now, parcel.to, parcel.bytes);
    }
  }

  // The sender holds a pointer to this Internet, so the object has to stay where it was made. The
  // allowance of 1e9 keeps the server's traffic limit out of these tests.
  RoomServer _server{[this](auto& to, auto datagram) { Post(kServer, to, datagram); }, 1e9};
  std::multimap<double, Parcel> _underWay;  // by arrival
  std::vector<std::unique_ptr<Device>> _devices;
};

// Takes the events out of the line, so the next call tells only what came since. Some tests call
// it just to throw away the first "connected ".
std::string EventsOf(RoomLine& line) {
  std::string text;
  for (TransportEvent event; line.Poll(event);)
    text += event.kind == TransportEvent::Kind::Connected ? "connected "
            : event.kind == TransportEvent::Kind::Closed  ? "closed "
                                                          : std::string(event.bytes.begin(), event.bytes.end()) + " ";
  return text;
}

std::vector<uint8_t> Bytes(std::string_view text) { return {text.begin(), text.end()}; }

// With a shared code, a guest is told that the room is closed, full or of another build. With the
// empty code, such a room isn't found at all.
TEST(RoomLine, WhoKnowsTheCodeLearnsWhyARoomCantBeJoined) {
  struct Case {
    std::string hosts, guests;
    uint64_t build;
    bool isOpen, isFull;
    std::string outcome;
  };
  const std::vector<Case> cases{
      {"ABCD1234", "ABCD1234", 1, true, false, "open"},
      {"ABCD1234", "ABCE1234", 1, true, false, "nothing"},
      {"ABCD1234", "ABCD1234", 1, false, false, "closed"},
      {"ABCD1234", "ABCD1234", 1, true, true, "full"},
      {"ABCD1234", "ABCD1234", 2, true, false, "other build"},
      {"ABCD1234", "", 1, true, false, "nothing"},
      {"", "", 1, true, false, "open"},
      {"", "", 1, false, false, "nothing"},  // strangers pass by
      {"", "", 1, true, true, "nothing"},
      {"", "", 2, true, false, "nothing"},
  };
  for (const Case& each : cases) {
    Internet internet;
    Internet::Device& host = internet.Add(true, each.hosts);
    // Offered before the second of Run, so that the room is known to the server when the guest
    // starts to search.
    host.line->Offer(each.isOpen, each.isFull);
    internet.Run(1);
    EXPECT_TRUE(host.line->HasServer());
    const std::vector<SessionFound> found = internet.Search(internet.Add(false, each.guests, each.build));
    const std::string outcome = found.empty()           ? "nothing"
                                : found[0].isOtherBuild ? "other build"
                                : !found[0].isOpen      ? "closed"
                                : found[0].isFull       ? "full"
                                                        : "open";
    EXPECT_EQ(outcome, each.outcome) << each.hosts << " " << each.guests << " " << each.build;
  }
}

TEST(RoomLine, AServerMayAnswerLateOrFallSilentAndIsNotPesteredUntilThen) {
  Internet internet;
  Internet::Device& host = internet.Add(true, "ABCD1234");
  internet.isServerOn = false;
  // A minute without the server that works. The limit of 15,000 bytes allows 250 a second on
  // average, for all three servers together.
  internet.Run(60);
  EXPECT_FALSE(host.line->HasServer());
  EXPECT_LT(host.bytes, 15'000u);
  // The rounds are the late answer, the silence and the return. For each, 16 s have to be enough
  // for the line to notice.
  for (const bool isOn : {true, false, true}) {
    internet.isServerOn = isOn;
    internet.Run(16);
    EXPECT_EQ(host.line->HasServer(), isOn);
  }
}

TEST(RoomLine, FriendsTalkDirectlyWhileTheyCanAndThroughTheServerOtherwise) {
  for (const std::string code : {"ABCD1234", ""}) {
    Internet internet;
    Internet::Device &host = internet.Add(true, code), &guest = internet.Add(false, code);
    // The host's own number for its first guest. The guest's number for the same connection is
    // what Connect returns.
    const LinkId back = RoomLine::FirstLink + 1;
    internet.Search(guest);
    // The guest has searched but not called Connect yet, so nothing the host says now may show up
    // among its events.
    host.line->Send(back, Bytes("come in"));
    internet.Run(0.2);
    EXPECT_EQ(EventsOf(*guest.line), "") << "who searches chooses the room";
    const LinkId link = internet.Join(guest);
    EXPECT_EQ(EventsOf(*host.line), "connected ");
    EXPECT_EQ(EventsOf(*guest.line), "connected ");
    EXPECT_NE(host.line->Origin(RoomLine::FirstLink + 1), 0u);
    EXPECT_EQ(guest.line->IsDirect(link), !code.empty()) << "strangers don't learn each other's address";

    // The direct way opens and closes under a running game: 1.2 s are allowed for the change, and
    // both messages have to arrive either way. Strangers stay on the way through the server in
    // both rounds.
    for (const bool isReachable : {true, false}) {
      guest.isReachable = isReachable;
      internet.Run(1.2);
      EXPECT_EQ(guest.line->IsDirect(link), isReachable && !code.empty());
      guest.line->Send(link, Bytes("hello"));
      host.line->Send(back, Bytes("welcome"));
      internet.Run(0.2);
      EXPECT_EQ(EventsOf(*host.line), "hello ");
      EXPECT_EQ(EventsOf(*guest.line), "welcome ");
    }
    if (!code.empty()) {  // a phone changes the network while the server is gone
      guest.isReachable = true;
      internet.Run(1.2);
      internet.isServerOn = false;
      // The line's sender reads the address anew for each datagram, so the guest now speaks from
      // port 77. With the server off, the host can learn that only from the guest's own datagrams.
      // Hence 2 s of empty messages (60 times 1/30 s) go first, and the host's answer then has to
      // find the new port.
      guest.address.port = 77;
      for (int i = 0; i < 60; i++) {
        guest.line->Send(link, {});
        internet.Run(1 / 30.0);
      }
      host.line->Send(back, Bytes("hello again"));
      internet.Run(0.2);
      EXPECT_EQ(EventsOf(*guest.line), "hello again ");
      internet.isServerOn = true;
      internet.Run(1.2);
    }
    host.line->Close(back);
    internet.Run(0.2);
    EXPECT_EQ(EventsOf(*guest.line), "closed ");
  }
}

TEST(RoomLine, WhoWasTurnedAwayFindsTheOtherRooms) {
  Internet internet;
  for (int i = 0; i < 5; ++i) {
    Internet::Device& host = internet.Add(true, "");
    // Half a second lets the server list the room before its host may go.
    internet.Run(0.5);
    host.isOn = i < 3;  // the newest have crashed
  }
  Internet::Device& guest = internet.Add(false, "");
  std::set<std::string> rooms;
  // A round takes at most one room that wasn't seen before, and leaves it at once. Three of the
  // four rounds have to bring a new one, as many as there are live hosts.
  for (int i = 0; i < 4; ++i) {
    for (const SessionFound& found : internet.Search(guest)) {
      if (!rooms.insert(found.address).second) continue;
      guest.line->Close(guest.line->Connect(found.address));
      break;
    }
  }
  EXPECT_EQ(rooms.size(), 3u);
}

// Behind each door may be a false host, who learns from a greeting whether one guess of the code was right.
TEST(RoomLine, AHostBesideTheServerDoesntGetAllWhoLookForAPublicRoom) {
  Internet internet;
  internet.Add(true, "");
  Internet::Device& quick = internet.Add(true, "");
  quick.address.host.back() = 1;  // another household's rooms have equal chances
  quick.delay = 0.001;
  internet.Run(1);
  constexpr int kGuests = 20;
  int atQuick = 0;
  for (int i = 0; i < kGuests; ++i) {
    Internet::Device& guest = internet.Add(false, "");
    guest.delay = 0.01;
    std::vector<SessionFound> found;
    // The guest looks after each frame and takes the first room it is shown. If the line reported
    // rooms in the order of their answers, the quick host would win each time.
    for (int frame = 0; frame < 60 && found.empty(); ++frame) {
      internet.Run(1 / 60.0);
      found = guest.line->TakeFound();
    }
    ASSERT_FALSE(found.empty());
    guest.line->Connect(found[0].address);
    internet.Run(0.5);
    atQuick += EventsOf(*quick.line).starts_with("connected");
  }
  // With even chances, all 20 guests end up at the quick host about once in a million runs (1 in
  // 2^20).
  EXPECT_LT(atQuick, kGuests);
}

TEST(RoomLine, AFalseServerGetsFewGreetingsOutOfASearch) {
  // Receive can make the line send, which appends here while the front is still being read. A
  // deque keeps references to its elements valid then.
  std::deque<std::vector<uint8_t>> said;
  RoomLine line(false, "ABCD1234", 1,
                [&](auto&, auto datagram) { said.emplace_back(datagram.begin(), datagram.end()); });
  line.AddServer(kServer);
  std::set<Key> shares;
  uint64_t rooms = 0;
  for (double now = 1000; now < 1060; now += 0.1) {
    line.Tick(now);
    for (; !said.empty(); said.pop_front()) {
      if (Request question; Read(said.front(), question)) {
        question.kind = Kind::Reply;
        question.count = 1;
        // Each search finds a new room, and each share below is answered with Gone. So the line
        // always has another door to try, and only its own limit can stop it.
        if (question.action == Action::Find) question.room = ++rooms;
        line.Receive(now, kServer, BytesOf(question));
      } else if (Share share; Read(said.front(), share)) {
        shares.insert(share.share);
        line.Receive(now, kServer, BytesOf(Gone{.link = ShortOf(share.link)}));
      }
    }
  }
  // A share that is sent again counts once. The search has to reach 64 different ones within the
  // minute and then stop.
  EXPECT_EQ(shares.size(), 64u);
}

TEST(RoomLine, AFalseServerThatClaimsARoomDoesntHideIt) {
  std::set<Address> joined;
  uint64_t own = 0;
  RoomLine line(false, "ABCD1234", 1, [&](auto& to, auto datagram) {
    if (Request question; Read(datagram, question)) {
      if (question.action == Action::Join) joined.insert(to);
      if (question.action == Action::Find) own = question.link;
    }
  });
  for (const Address& server : {kFullServer, kServer}) {  // the false one answers first
    line.AddServer(server);
    line.Tick(1000);
    // Both servers claim room 7 and answer the line's own link, so a line that told rooms apart by
    // number alone would ask only the first one to join.
    Request reply{.kind = Kind::Reply, .action = Action::Find, .count = 1, .link = own, .room = 7};
    line.Receive(1000, server, BytesOf(reply));
  }
  EXPECT_EQ(joined.size(), 2u);
}

TEST(RoomLine, ManyFalseHostsOnTheLocalNetworkDontHideTheTrueOne) {
  std::set<Address> asked;
  RoomLine line(
      false, "ABCD1234", 1, [&](auto& to, auto) { asked.insert(to); }, true);
  // The 1900 false addresses come first and the true one last: a list that fills up and then turns
  // newcomers away would lose it.
  for (uint16_t port = 100; port < 2000; ++port) line.AddServer({.port = port});
  line.AddServer(kServer);
  line.Tick(1000);
  EXPECT_TRUE(asked.contains(kServer));
  EXPECT_LE(asked.size(), 256u) << "nobody can make it busy";
}

TEST(RoomLine, AFewHouseholdsCanNeitherTryManyCodesNorKeepFriendsOut) {
  // The host's share for each link it answered, friends included. Each entry is one guess that the
  // host let somebody make.
  std::map<uint64_t, Key> answers;
  uint64_t room = 0;
  RoomLine line(true, "ABCD1234", 1, [&](auto&, auto datagram) {
    if (Request question; Read(datagram, question)) room = question.room;
    if (Share share; Read(datagram, share)) answers[share.link] = share.share;
  });
  line.AddServer(kServer);
  line.Tick(1000);
  const Agreement stranger("ABCE1234", 1, 2);
  constexpr uint64_t kHouseholds = 9, kSchool = 100;
  size_t friends = 0;
  uint64_t link = 0;
  for (int i = 0; i < 6000; ++i) {
    const double now = 1000 + i / 100.0;
    // These are 300 wrong guesses a second, spread over households 1 to 9 by the link's number.
    for (int guess = 0; guess < 3; ++guess)
      line.Receive(now, kServer,
                   BytesOf(Share{.link = ++link, .household = 1 + link % kHouseholds, .share = stranger.Share()}));
    line.Tick(now);
    // A friend comes every 50 steps, which is every half second: 120 in the 6000 steps, and not
    // one may be left unanswered.
    if (i % 50 != 0) continue;
    // One after the other comes from the same address, and knows the code.
    Agreement agreement("ABCD1234", room, ++link);
    line.Receive(now, kServer, BytesOf(Share{.link = link, .household = kSchool, .share = agreement.Share()}));
    if (!answers.contains(link)) continue;
    ++friends;
    const Carry head{.link = link};
    std::vector<uint8_t> greeting(BytesOf(head).begin(), BytesOf(head).end());
    // Both sides get the same keys only if their codes agree, so this greeting shows the host that
    // the share was no wrong guess.
    agreement.Finish(answers[link], false)->Close(std::array<uint8_t, 1>{}, greeting);
    line.Receive(now, kServer, greeting);
  }
  EXPECT_EQ(friends, 120u);
  // For each household the bound reckons with 24 answers at once, one more every 4 s and one to
  // spare: 24 + 15 + 1 = 40. For nine that is 360, out of 18,000 guesses.
  EXPECT_LT(answers.size() - friends, kHouseholds * (24 + 60 / 4 + 1));
}

// Who looks for any public room asks at many doors, and goes in at one of them.
TEST(RoomLine, AClassThatLooksIntoAPublicRoomDoesntWearItsHostOut) {
  std::set<uint64_t> greeted;
  RoomLine line(true, "", 1, [&](auto&, auto datagram) {
    if (Share share; Read(datagram, share)) greeted.insert(share.link);
  });
  line.AddServer(kServer);
  // All 36 come at the same moment from one household, more than the 24 at once that the test
  // above grants to guesses at a code.
  for (uint64_t pupil = 1; pupil <= 36; ++pupil)
    line.Receive(1000, kServer, BytesOf(Share{.link = pupil, .household = 1, .share = Agreement("", 1, 2).Share()}));
  EXPECT_EQ(greeted.size(), 36u);
}

TEST(RoomLine, AFalseGuestPointsTheHostAtNobodyElse) {
  size_t forVictim = 0;
  uint64_t room = 0;
  Key hosts{};
  const Address victim{.port = 99};
  RoomLine line(true, "ABCD1234", 1, [&](auto& to, auto datagram) {
    if (to == victim) forVictim += datagram.size();
    if (Request question; Read(datagram, question)) room = question.room;
    if (Share share; Read(datagram, share)) hosts = share.share;
  });
  line.AddServer(kServer);
  line.Tick(1000);
  // This guest knows the code, so its seal is genuine. Only the address it seems to send from is
  // false.
  Agreement guest("ABCD1234", room, 7);
  line.Receive(1000, kServer, BytesOf(Share{.link = 7, .share = guest.Share()}));
  Seal seal = guest.Finish(hosts, false).value();
  for (double now = 1000; now < 1010; now += 0.05) {
    const Carry head{.link = 7};
    std::vector<uint8_t> forged(BytesOf(head).begin(), BytesOf(head).end());
    seal.Close(std::array<uint8_t, 2>{2, 0}, forged);  // "I hear you directly"
    line.Receive(now, victim, forged);
    line.Tick(now);
    // The host has 1000 bytes to say in each of some 200 rounds, so even one datagram sent
    // straight to the claimed address would show in forVictim.
    line.Send(RoomLine::FirstLink + 1, std::vector<uint8_t>(1000));
  }
  EXPECT_EQ(forVictim, 0u);
}

/// One side of a game, on any transport.
struct Talker {
  template <class Transport>
  Talker(Transport& transport, LinkId link)
      : send([&transport, link](auto datagram) { transport.Send(link, datagram); }),
        poll([&transport](TransportEvent& event) { return transport.Poll(event); }) {}

  // Datagrams go in first, then whole messages are taken out and counted, and last the channel
  // sends its own. Events other than Received are passed over.
  void Work(double now) {
    for (TransportEvent event; poll(event);)
      if (event.kind == TransportEvent::Kind::Received) EXPECT_TRUE(channel.Receive(now, event.bytes));
    for (Channel::Bytes message; channel.Next(message);) ++heard;
    channel.Flush(now, send);
  }

  Channel channel;
  Channel::Sender send;
  std::function<bool(TransportEvent&)> poll;
  int heard = 0;
};

/// What host and guest say in a second: how many messages, and how long they are.
struct Battle {
  const char* name;
  // Messages a second, at most 30, as Fight sends no more than one a tick.
  int hosts;
  size_t hostsLength;
  int guests;
  size_t guestsLength;
};

/// `pass` lets a time go by, and tells what time it is.
void Fight(const Battle& battle, Talker& host, Talker& guest, const std::function<double(double)>& pass) {
  constexpr int kTicks = 30, kSeconds = 20;
  for (int tick = 0; tick < kTicks * kSeconds; ++tick) {
    // Spreads the messages evenly over the ticks by whole-number division. With a pace of 18, tick
    // 0 compares 0 with 18/30 = 0 and sends nothing, tick 1 compares 0 with 36/30 = 1 and sends:
    // 18 of 30 ticks are due. A pace of 30 is due at each tick, 0 at none.
    auto isDue = [&](int pace) { return tick * pace / kTicks != (tick + 1) * pace / kTicks; };
    if (isDue(battle.hosts)) host.channel.Send(std::vector<uint8_t>(battle.hostsLength));
    if (isDue(battle.guests)) guest.channel.Send(std::vector<uint8_t>(battle.guestsLength));
    const double now = pass(1.0 / kTicks);
    host.Work(now);
    guest.Work(now);
  }
  // The last second's messages may still be on their way: for a pace of 18, 342 of the 360 have to
  // be heard.
  EXPECT_GE(guest.heard, battle.hosts * (kSeconds - 1));
  EXPECT_GE(host.heard, battle.guests * (kSeconds - 1));
}

// As measured between real games: `tools/evenings internet_traffic` does it again.
TEST(RoomLine, ABattleThroughTheServerCostsLittleMoreThanOnTheLocalNetwork) {
  for (const Battle& battle :
       {Battle{"quiet", 18, 20, 0, 0}, Battle{"light", 28, 55, 17, 30}, Battle{"busy", 30, 400, 30, 60}}) {
    constexpr size_t kLocalHeaders = 38;
    MemoryNetwork network;  // so quick that nothing is said twice
    const auto here = network.MakeTransport(), there = network.MakeTransport();
    here->Listen(1);
    const LinkId toHost = there->Connect(here->Address());
    Talker localHost(*here, 1), localGuest(*there, toHost);
    Fight(battle, localHost, localGuest, [&](double seconds) { return network.Step(seconds), network.Now(); });
    // This holds both directions. So does guest.bytes below, since the guest is one end of each
    // datagram that Internet counts for it.
    const size_t local = network.bytesSent + kLocalHeaders * network.datagramsSent;

    Internet internet;
    Internet::Device &host = internet.Add(true, ""), &guest = internet.Add(false, "");
    const LinkId link = internet.Join(guest);
    // The search and the greeting aren't part of the battle.
    guest.bytes = 0;
    Talker farHost(*host.line, RoomLine::FirstLink + 1), farGuest(*guest.line, link);
    for (Talker* talker : {&farHost, &farGuest}) talker->channel.BeThrifty();
    Fight(battle, farHost, farGuest, [&](double seconds) { return internet.Run(seconds), internet.now; });
    EXPECT_LT(double(guest.bytes), 1.15 * double(local)) << battle.name;
  }
}

TEST(RoomLine, ACrashIsNoticedInSecondsAndSilenceWaits) {
  for (const bool hasCrashed : {true, false}) {
    Internet internet;
    Internet::Device &host = internet.Add(true, "ABCD1234"), &guest = internet.Add(false, "ABCD1234");
    internet.Join(guest);
    EventsOf(*guest.line);
    // Once off, the host's machine refuses what the server sends, and the guest has to hear of it
    // within 5 s. Without a refusal, even 50 s of silence must not end the game.
    host.isOn = !hasCrashed;
    if (!hasCrashed) host.address.port = 99;  // as if all that is sent to it were lost
    internet.Run(hasCrashed ? 5 : 50);
    EXPECT_EQ(EventsOf(*guest.line), hasCrashed ? "closed " : "");
    // The clock moves without Run, so a minute passes in which no line ticks, as on a device that
    // sleeps.
    internet.now += 60;
    internet.Run(0.1);
    EXPECT_EQ(EventsOf(*guest.line), hasCrashed ? "" : "closed ") << "the guest has slept, and was given up";
  }
}

TEST(RoomLine, WhoseLineWasDownAsTheHostLeftIsToldOnceItIsBack) {
  for (const double gap : {2, 20}) {
    Internet internet;
    Internet::Device &host = internet.Add(true, "ABCD1234"), &guest = internet.Add(false, "ABCD1234");
    internet.Join(guest);
    EventsOf(*guest.line);
    guest.hasLine = false;
    host.line->Leave();
    internet.Run(0.1);
    // Without a line, what is sent to the host vanishes in Post and causes no refusal. So the
    // guest can't learn from a refusal that the host has gone.
    host.isOn = host.hasLine = false;
    internet.Run(gap);
    guest.hasLine = true;
    internet.Run(1);
    EXPECT_EQ(EventsOf(*guest.line), "closed ") << gap;
  }
}

}  // namespace
}  // namespace engine::rooms

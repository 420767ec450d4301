/*
 * Lets hosts and guests of the local line meet on this machine, mostly over real UDP sockets. A
 * Device wraps one line; each Step works it, collects the rooms found and appends its events to
 * one string, so that a test can compare the whole story at once. A guest usually asks, finds a
 * room, connects to its address and then talks over the link, while Await steps both sides. The
 * crash test needs a second process, and the last three tests look at the datagrams themselves.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <map>

#include "engine/net/BootClock.h"
#include "engine/net/rooms/LocalLine.h"

namespace engine::rooms {
namespace {

/// Others may play on this network meanwhile.
std::string MakeCode() { return fmt::format("{:06}", MakeNumber() % 1'000'000) + "77"; }

/// A device in the local network, 60 frames a second.
struct Device {
  Device(bool isHost, const std::string& code, uint64_t build = 1) : line(isHost, code, build) {}

  void Step(bool isAsking = false) {
    if (isAsking) line.Ask();
    // A test can raise ahead to let time jump for this device alone.
    line.Work(SecondsSinceBoot() + ahead);
    for (SessionFound& room : line.Line().TakeFound()) found.push_back(std::move(room));
    for (TransportEvent event; line.Line().Poll(event);) {
      // Say writes to the link of the latest event, so a host answers whoever it heard last.
      link = event.link;
      heard += event.kind == TransportEvent::Kind::Connected ? "connected "
               : event.kind == TransportEvent::Kind::Closed  ? "closed "
                                                             : std::string(event.bytes.begin(), event.bytes.end());
    }
  }
  void Say(const std::string& text) { line.Line().Send(link, std::vector<uint8_t>(text.begin(), text.end())); }

  LocalLine line;
  std::vector<SessionFound> found;
  std::string heard;
  LinkId link = 0;
  double ahead = 0;
};

/// Steps all of them until it is so; gives the seconds that it took.
double Await(std::initializer_list<Device*> devices, const std::function<bool()>& isSo, double longest = 5) {
  const double begin = SecondsSinceBoot();
  // Running out of time ends the loop as well, so the caller has to check the condition again.
  while (!isSo() && SecondsSinceBoot() < begin + longest) {
    usleep(16'000);
    for (Device* device : devices) device->Step();
  }
  return SecondsSinceBoot() - begin;
}

TEST(LocalLine, FindsARoomByItsCodeAndTellsWhyItCantBeJoined) {
  struct Case {
    const char* name;
    bool hasCode, knowsCode;
    uint64_t build;
    bool isOpen;
    const char* outcome;
  };
  for (const Case& each : {Case{"private", true, true, 1, true, "open"},
                           {"wrong code", true, false, 1, true, "nothing"},
                           {"closed", true, true, 1, false, "closed"},
                           {"other build", true, true, 2, true, "other build"},
                           {"public", false, true, 1, true, "open"},
                           {"public of another build", false, true, 2, true, "other build"}}) {
    const std::string code = each.hasCode ? MakeCode() : "";
    const uint64_t build = MakeNumber();
    // Build 1 of a case means the host's own and 2 the next one, as 1 is taken off. The wrong code
    // differs only in its first two characters: "00004277" becomes "XX004277".
    Device host(true, code, build), guest(false, each.knowsCode ? code : "XX" + code.substr(2), build + each.build - 1);
    host.line.Line().Offer(each.isOpen, false);
    host.Step();
    guest.Step(true);
    // Gives the wanted outcome if any room found shows it, else that of the last room, or
    // "nothing".
    auto outcome = [&] {
      std::string worst = "nothing";
      for (const SessionFound& room : guest.found) {
        worst = room.isOtherBuild ? "other build" : room.isOpen ? "open" : "closed";
        if (worst == each.outcome) break;  // another test's public room may be found too
      }
      return worst;
    };
    // With a wrong code the condition never holds, so the whole second passes to show that no
    // answer comes.
    Await(
        {&host, &guest}, [&] { return outcome() == each.outcome && each.knowsCode; }, 1);
    EXPECT_EQ(outcome(), each.outcome) << each.name;
  }
}

TEST(LocalLine, FriendsTalkWithinMoments) {
  const std::string code = MakeCode();
  Device host(true, code), guest(false, code);
  host.Step();
  guest.Step(true);
  double seconds = Await({&host, &guest}, [&] { return !guest.found.empty(); });
  ASSERT_FALSE(guest.found.empty());
  // The guest needs the link to speak first; the host gets its own from the "connected" event.
  guest.link = guest.line.Line().Connect(guest.found[0].address);
  seconds += Await({&host, &guest}, [&] { return !host.heard.empty(); });
  EXPECT_LT(seconds, 0.3);
  host.Say("welcome");
  guest.Say("hello");
  // "connected " has 10 characters, so more than 10 means that part of the message has come too.
  Await({&host, &guest}, [&] { return host.heard.size() > 10 && guest.heard.size() > 10; });
  EXPECT_EQ(host.heard, "connected hello");
  EXPECT_EQ(guest.heard, "connected welcome");
}

TEST(LocalLine, WhoMissedTheEndOfARoomHearsOfItFromTheHostsNextOne) {
  const std::string code = MakeCode();
  // Optional, so that the host can end in the middle of the test and another take its place.
  std::optional<Device> host(std::in_place, true, code);
  Device guest(false, code);
  host->Step();
  guest.Step(true);
  Await({&*host, &guest}, [&] { return !guest.found.empty(); });
  ASSERT_FALSE(guest.found.empty());
  guest.link = guest.line.Line().Connect(guest.found[0].address);
  Await({&*host, &guest}, [&] { return !host->heard.empty(); });
  host.reset();
  host.emplace(true, MakeCode());
  // For the guest 4 seconds pass at once. It wasn't stepped since the old host ended, and the new
  // one has another code.
  guest.ahead = 4;
  Await(
      {&*host, &guest}, [&] { return guest.heard.ends_with("closed "); }, 2);
  EXPECT_EQ(guest.heard, "connected closed ");
}

TEST(LocalLine, ACrashIsNoticedSoonOnBothSides) {
  for (const bool isHost : {true, false}) {
    const std::string code = MakeCode();
    auto play = [&](bool hosts, const std::function<bool(Device&)>& isOver) {
      // Made after the fork, so that each process has a line and sockets of its own.
      Device device(hosts, code);
      device.line.Line().Offer(true, false);
      for (int frame = 0; frame < 600 && !isOver(device); ++frame) {
        // The guest asks in each frame until it has found the room, and connects once. The 600
        // frames of 16 ms end the play after about 10 seconds if nothing else does.
        device.Step(!hosts && device.found.empty());
        if (!hosts && device.link == 0 && !device.found.empty())
          device.link = device.line.Line().Connect(device.found[0].address);
        if (device.link != 0) device.Say(".");
        usleep(16'000);
      }
      return device.heard.ends_with("closed ");
    };
    // The child plays the other side and kills itself once it has heard four dots in a row.
    // SIGKILL runs no destructors, so its line can't say goodbye.
    const pid_t other = fork();
    if (other == 0)
      play(!isHost, [](Device& device) { return device.heard.ends_with("....") && kill(getpid(), SIGKILL) == 0; });
    double heardAt = 0;
    size_t length = 0;
    EXPECT_TRUE(play(isHost, [&](Device& device) {
      // The exchange gives the former length, so heardAt changes only in a frame that brought
      // something new, and ends up as the time of the last sign of life.
      if (std::exchange(length, device.heard.size()) != device.heard.size() && device.heard.ends_with("."))
        heardAt = SecondsSinceBoot();
      return device.heard.ends_with("closed ");
    }));
    EXPECT_LT(SecondsSinceBoot() - heardAt, 6) << "silence alone would take half a minute";
    waitpid(other, nullptr, 0);
  }
}

// What goes out to everybody could be tried against all codes at leisure.
TEST(LocalLine, AQuestionTellsNothingOfTheSecretPartOfACode) {
  std::set<std::string> questions;
  // The codes share only their last two characters. If anything of the first six went into a
  // question, the set would hold two different datagrams instead of one.
  for (const std::string code : {"3FA95912", "00000012"}) {
    RoomLine line(
        false, code, 1,
        [&](auto&, auto datagram) {
          Request question;
          ASSERT_TRUE(Read(datagram, question));
          // The link differs by chance between the two lines, so it is levelled before the bytes
          // are compared.
          question.link = 0;  // made up
          questions.emplace(reinterpret_cast<const char*>(&question), sizeof question);
        },
        true);
    line.AskAt({});
    line.Tick(1000);
  }
  EXPECT_EQ(questions.size(), 1u);
}

TEST(LocalLine, AGameServesNoRoomsOfOthers) {
  const std::string code = MakeCode();
  Device host(true, code);
  UdpSocket stranger;
  // The host takes one of 16 ports and the stranger doesn't know which, so it writes to all.
  std::vector<Address> places(16, Neighbourhood()[0]);
  for (uint16_t i = 0; i < 16; ++i) places[i].port = 47310 + i;
  auto ask = [&](Action action) {
    int count = 0;
    // The first request to a place goes out with pass 0. A pass that comes back is sent along in
    // the next round, which is why one round isn't enough.
    std::map<Address, uint64_t> passes;
    for (int round = 0; round < 10; ++round) {
      for (const Address& place : places)
        stranger.Send(place,
                      BytesOf(Request{.action = action, .pass = passes[place], .link = 99, .list = ListOf(code)}));
      host.Step();
      stranger.Wait(10);
      Address from;
      for (auto datagram = stranger.Receive(from); !datagram.empty(); datagram = stranger.Receive(from)) {
        Request reply{.kind = Kind::Reply};
        if (Who who; Read(datagram, who)) passes[from] = who.pass;
        if (Read(datagram, reply)) count = std::max<int>(count, reply.count);
      }
    }
    return count;
  };
  // Hosting is tried first, so that a room wrongly taken in would be there for the search after
  // it.
  EXPECT_EQ(ask(Action::Host), 0);
  EXPECT_EQ(ask(Action::Find), 1);
}

TEST(LocalLine, OlderGamesLearnThatThereIsAnotherVersion) {
  Device host(true, MakeCode());
  UdpSocket old;
  std::array<uint8_t, 40> question{'G', 'L', 'S', 'Q', 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8};
  Address place = Neighbourhood()[0];
  for (place.port = 47310; place.port < 47326; ++place.port) old.Send(place, question);
  host.Step();
  old.Wait(5000);
  Address from;
  const std::span<const uint8_t> answer = old.Receive(from);
  // The older form of an answer: its mark, zeros where the port would stand, and the number 1 to 8
  // copied from the question.
  const std::array<uint8_t, 16> expected{'G', 'L', 'S', 'A', 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8};
  EXPECT_TRUE(std::ranges::equal(answer, expected));
}

}  // namespace
}  // namespace engine::rooms

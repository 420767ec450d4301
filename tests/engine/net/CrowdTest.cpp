// Whole sessions: bad lines, leavers, hostile clients and real processes.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>

#include "engine/net/BuildNumber.h"
#include "engine/net/Packing.h"
#include "engine/net/SessionCore.h"
#include "tests/engine/net/Crowd.h"
#include "tests/support/TestSession.h"

using namespace crowd;

namespace {

void PrepareQuietly() {
  Log::Current().SetPrinted(false);  // calls that cross with their object's end are many here
  crowd::Prepare();
}

void Enter(TestSession& session, int game) {
  SessionStart start = session.Start(game, {.isHost = game == 0, .name = "TEST"});
  ASSERT_TRUE(session.StepUntil([&] { return start.IsDone(); }) && start.Succeeded());
}

class CrowdOnABadLine : public testing::TestWithParam<uint32_t> {};

TEST_P(CrowdOnABadLine, AllAgreeAfterAMinuteWithALateJoinerAndALeaver) {
  TestSession session(kBadLine, GetParam());
  session.AddGames(5, PrepareQuietly);
  std::mt19937 random(GetParam());
  auto play = [&](int seconds, std::vector<int> games) {
    for (int frame = 0; frame < seconds * 60; frame++) {
      for (int game : games) session.On(game, [&] { Act(session.Runner(game), random); });
      session.Step();
    }
  };
  for (int game : {0, 1, 2}) Enter(session, game);
  play(20, {0, 1, 2});
  session.Start(3, {.name = "TEST"});
  play(20, {0, 1, 2, 3});
  session.On(2, [&] { session.Runner(2).Shutdown(); });
  play(2, {0, 1, 3});
  session.Start(4, {.name = "TEST"});
  play(18, {0, 1, 3, 4});
  session.StepSeconds(2);

  const std::string picture = session.On(0, WorldState);
  EXPECT_GT(std::ranges::count(picture, '\n'), 10);
  for (int game : {1, 3, 4}) EXPECT_EQ(session.On(game, WorldState), picture) << "game " << game;
  EXPECT_EQ(session.On(2, [] { return SceneManager::FindAll<Token>().Count(); }), 2)
      << "the leaver keeps its scene's own";
}
INSTANTIATE_TEST_SUITE_P(, CrowdOnABadLine, testing::Values(1, 2, 3));

TEST(Crowd, ALostClientDisturbsNobodyAndALostHostIsToldOnce) {
  TestSession session(kBadLine);
  session.AddGames(3, [] {
    PrepareQuietly();
    NetworkServices::Current().silenceLimit = 3;
  });
  session.Join();
  std::vector<SessionEnd> ends;
  session.Runner(1).Ended += [&](Ref<NetworkRunner>, SessionEnd reason) { ends.push_back(reason); };
  session.Kill(2);
  session.StepSeconds(4);
  EXPECT_EQ(session.Runner(1).ActivePlayers().Count(), 2);
  EXPECT_TRUE(ends.empty());
  session.Kill(0);
  session.StepSeconds(8);
  EXPECT_EQ(ends, std::vector{SessionEnd::TimedOut});
}

/// Speaks the protocol by hand, up to the welcome.
struct Intruder {
  explicit Intruder(TestSession& session) : session(session), transport(session.network.MakeTransport()) { Join(); }
  void Join(uint32_t device = 0) {
    auto discovery = session.network.MakeDiscovery();
    discovery->Ask({"TEST", BuildNumber({})});
    channel = {};
    isDropped = false;
    link = transport->Connect(discovery->Poll().at(0).address);
    BinaryWriter hello = Begin(Message::Hello);
    for (uint64_t word : {BuildNumber({}), BuildNumber({}) >> 32, uint64_t(0), uint64_t(0)})
      hello.WriteUInt32(uint32_t(word));
    hello.WriteRaw(Channel::Bytes(sizeof(Nonce)));
    for (uint32_t word : {device, 0u}) hello.WriteUInt32(word);
    Step(10);
    Say(hello.Bytes());
    Step(20);
  }
  void Say(std::span<const uint8_t> message) { channel.Send(message); }
  void Call(NetworkId id, uint8_t operation, uint32_t argument) {
    BinaryWriter call = Begin(Message::Call);
    WriteNumber(call, id);
    call.WriteUInt8(0);
    call.WriteUInt8(operation);
    WriteNumber(call, 1);
    PackWords(call, {&argument, 1}, {});
    Say(call.Bytes());
  }
  void TellPlayer(uint8_t player, size_t length) {
    BinaryWriter data = Begin(Message::Data);
    data.WriteUInt8(player);
    data.WriteRaw(Channel::Bytes(sizeof(DataKey) + length));
    Say(data.Bytes());
  }
  void Step(int frames) {
    for (int i = 0; i < frames; i++) {
      for (TransportEvent event; transport->Poll(event);) {
        if (event.kind == TransportEvent::Kind::Received) channel.Receive(session.network.Now(), event.bytes);
        isDropped |= event.kind == TransportEvent::Kind::Closed;
      }
      channel.Flush(session.network.Now(), [&](auto datagram) { transport->Send(link, datagram); });
      session.Step();
    }
  }

  TestSession& session;
  std::unique_ptr<Transport> transport;
  LinkId link = 0;
  Channel channel;
  bool isDropped = false;
};

TEST(Crowd, WhoDoesNotSayItsNameEntersNoHiddenSession) {
  TestSession session;
  session.AddGames(1, PrepareQuietly);
  session.Join();
  session.On(0, [&] { session.Runner(0).SetVisible(false); });
  const Intruder intruder(session);
  EXPECT_EQ(session.Runner(0).ActivePlayers().Count(), 1);
}

/// How the start ends of one who looks for the session "TEST" and finds a host who says just this, and then maybe the
/// real one.
SessionEnd JoinFalseHost(const Channel::Bytes& message, bool hasRealHost = false) {
  TestSession session;
  session.AddGames(2, PrepareQuietly);
  const auto host = session.network.MakeTransport();
  const auto discovery = session.network.MakeDiscovery();
  host->Listen(1);
  discovery->Offer({"TEST", host->Address(), BuildNumber({})});
  Channel channel;
  channel.Send(message);

  if (hasRealHost) Enter(session, 0);
  const SessionStart start = session.Start(1, {.name = "TEST"});
  EXPECT_TRUE(session.StepUntil([&] {
    for (TransportEvent event; host->Poll(event);)
      channel.Flush(session.network.Now(), [&](auto datagram) { host->Send(event.link, datagram); });
    return start.IsDone();
  }));
  return start.Result();
}

TEST(Crowd, AHostWhoCantProveTheNameTurnsNobodyAway) {
  for (const SessionEnd reason : {SessionEnd::Normal, SessionEnd::SessionFull, SessionEnd::SessionClosed}) {
    const Channel::Bytes refusal{uint8_t(Message::Refusal), uint8_t(reason), 1, 2, 3, 4, 5, 6, 7, 8};
    EXPECT_EQ(JoinFalseHost(refusal), SessionEnd::SessionNotFound);
    EXPECT_EQ(JoinFalseHost(refusal, true), SessionEnd::Normal);
  }
}

TEST(Crowd, AHostWhoCantProveTheNameIsNotJoined) {
  BinaryWriter welcome = Begin(Message::Welcome);
  welcome.WriteRaw(Channel::Bytes{1, 2, 3, 4, 5, 6, 7, 8, /* own id */ 2, /* flags */ 1});
  welcome.WriteText("TEST");
  welcome.WriteRaw(Channel::Bytes{2, 1, 2});
  EXPECT_EQ(JoinFalseHost(welcome.Bytes()), SessionEnd::SessionNotFound);
}

TEST(Crowd, AStrangerGetsOneGreetingAndNoRoomForLargeData) {
  Channel::Bytes wrongHello(33, 7);
  wrongHello[0] = uint8_t(Message::Hello);
  const std::function<void(Channel&)> attacks[] = {
      [&](Channel& channel) { channel.Send(wrongHello), channel.Send(wrongHello); },
      [](Channel& channel) { channel.SendLarge(Channel::Bytes(1'000'000)); },
  };
  for (const auto& attack : attacks) {
    TestSession session;
    session.AddGames(1, PrepareQuietly);
    session.Join();
    const auto discovery = session.network.MakeDiscovery();
    const auto transport = session.network.MakeTransport();
    discovery->Ask({"", BuildNumber({})});
    const LinkId link = transport->Connect(discovery->Poll().at(0).address);
    session.Step(10);
    Channel channel;
    attack(channel);
    channel.Flush(session.network.Now(), [&](auto datagram) { transport->Send(link, datagram); });
    session.Step(10);
    bool isClosed = false;
    for (TransportEvent event; transport->Poll(event);) isClosed = event.kind == TransportEvent::Kind::Closed;
    EXPECT_TRUE(isClosed);
  }
}

TEST(Crowd, LinksThatNeverSayAWordKeepNobodyOut) {
  TestSession session;
  session.AddGames(2, PrepareQuietly);
  Enter(session, 0);
  const auto discovery = session.network.MakeDiscovery();
  discovery->Ask({"TEST", BuildNumber({})});
  const std::string host = discovery->Poll().at(0).address;
  const auto transport = session.network.MakeTransport();
  const auto connectAgain = [&] {
    for (int i = 0; i < 10; i++) transport->Connect(host);
    return false;
  };
  session.StepUntil(connectAgain, 1);
  const SessionStart start = session.Start(1, {.name = "TEST"});
  session.StepUntil([&] { return connectAgain() || start.IsDone(); });
  EXPECT_TRUE(start.Succeeded());
}

TEST(Crowd, TheRoundTripGrowsWhileTheHostIsSilent) {
  TestSession session;
  session.AddGames(2, PrepareQuietly);
  session.Join();
  session.Kill(0);
  session.StepSeconds(3);
  EXPECT_GT(session.On(1, [&] { return session.Runner(1).RoundTripTime({2}); }), 2.5);
}

TEST(Crowd, AWildPoseFromTheHostIsLeftUnheard) {
  TestSession session;
  session.AddGames(2, PrepareQuietly);
  session.Join();
  const auto spawn = [&] { return session.Runner(0).Spawn(AssetStore::Load<Token>("Token")); };
  const Ref<NetworkObject> parent = session.On(0, spawn), child = session.On(0, spawn);
  session.Step(10);
  session.On(0, [&] {
    child->GetObject().SetParent(&parent->GetObject());
    child->GetObject().SetLocalPosition({1e30f, 0, 0});
  });
  session.Step(10);
  session.On(1, [&] { EXPECT_LT(session.Runner(1).Find(child->Id())->Position().Length(), 1000); });
}

TEST(Crowd, AParentWithoutAnEndIsRefusedOnArrival) {
  TestGame game;
  SessionCore client(*NewObject("Runner")->Add<NetworkRunner>(), {});
  BinaryWriter spawn;
  for (uint32_t number : {/* id */ 7, /* template */ 0, /* words of the parent */ 2}) WriteNumber(spawn, number);
  PackWords(spawn, std::array<uint32_t, 2>{5, /* steps down */ 3 << 16}, {});
  spawn.WriteRaw(Channel::Bytes(20));
  BinaryReader reader(spawn.Bytes());
  EXPECT_THROW(client.replication.ReadSpawn(reader), MessageError);
}

TEST(Crowd, AHostCantFillAGuestsMemory) {
  TestGame game;
  SessionCore client(*NewObject("Runner")->Add<NetworkRunner>(), {});
  size_t objects = 0, values = 0;
  for (uint32_t id = 1; id < 10'000; id++) {
    BinaryWriter spawn, changes;
    WriteNumber(spawn, id);
    spawn.WriteRaw(Channel::Bytes(7));  // an empty thing of some scene
    WriteNumber(changes, Difference(1 + id % 100, 0));
    WriteNumber(changes, 0x40 | 63);  // a new value of a far member
    WriteNumber(changes, 63 + id);
    WriteNumber(changes, 4000);
    changes.WriteRaw(Channel::Bytes(500));
    for (auto [message, read, taken] : {std::tuple(&spawn, &Replication::ReadSpawn, &objects),
                                        std::tuple(&changes, &Replication::ReadChanges, &values)})
      try {
        BinaryReader reader(message->Bytes());
        (client.replication.*read)(reader);
        ++*taken;
      } catch (const MessageError&) {
      }
  }
  EXPECT_GT(objects, 1000u);
  EXPECT_LT(objects, 5000u);
  EXPECT_GT(values, 100u);
  EXPECT_LT(values, 2000u);
}

class Brick : public Component {
  ENGINE_CLASS(Brick, Component)
};
DESCRIBE(Brick) {}

TEST(Crowd, AHostCantHaveAGuestBuildWithoutEndNorWhatItLacks) {
  TestGame game;
  std::string bricks = R"({ "components": { "Brick": {} } })";
  for (int i = 1; i < 1000; i++) bricks += R"(, { "components": { "Brick": {} } })";
  AssetStore::Current().AddTemplate("Castle",
                                    R"({ "components": { "NetworkObject": {} }, "children": [)" + bricks + "] }");
  SessionCore client(*NewObject("Runner")->Add<NetworkRunner>(), {});
  for (const char* name : {"Castle", "Nothing", "Elsewhere"}) {
    BinaryWriter text;
    text.WriteText(name);
    BinaryReader reader(text.Bytes());
    client.replication.ReadName(reader);
  }
  const auto spawn = [&](uint32_t id, uint32_t source, uint32_t scene) {
    BinaryWriter message;
    for (const uint32_t number : {id, source, scene}) WriteNumber(message, number);
    message.WriteRaw(Channel::Bytes(5));
    BinaryReader reader(message.Bytes());
    client.replication.ReadSpawn(reader);
  };
  uint32_t castles = 0;
  EXPECT_THROW(while (castles < 100) spawn(++castles, 1, 0), MessageError);
  EXPECT_GT(castles, 5u);

  spawn(100, 2, 3);
  game.Load("[]");
  SceneManager::Current().LoadText("[]", "Elsewhere");
  EXPECT_NO_THROW(client.replication.EnterScenes());
}

TEST(Crowd, AHostileClientIsIgnoredOrDroppedAndTheOthersPlayOn) {
  std::mt19937 random(9);
  struct Attack {
    const char* what;
    std::function<void(Intruder&, NetworkId)> act;
    bool isDropped;
  } const attacks[] = {
      {"calls what only the host may", [](Intruder& i, NetworkId id) { i.Call(id, 1, 666); }, false},
      {"steers what isn't its own", [](Intruder& i, NetworkId id) { i.Call(id, 5, 666); }, false},
      {"names what doesn't exist", [](Intruder& i, NetworkId id) { i.Call(id + 77, 0, 1), i.Call(id, 200, 1); }, false},
      {"despawns",
       [](Intruder& i, NetworkId id) {
         i.Say(Channel::Bytes{uint8_t(Message::Despawn), uint8_t(id), 0});
       },
       false},
      {"floods",
       [](Intruder& i, NetworkId id) {
         for (int n = 0; n < 20000; n++) i.Call(id, 0, 0);
       },
       true},
      {"has the others read more than it could write to each",
       [](Intruder& i, NetworkId id) {
         for (int frame = 0; frame < 300; frame++, i.Step(1))
           for (int n = 0; n < 30; n++) i.TellPlayer(2, 300);
       },
       true},
      {"keeps the others busy with calls",
       [](Intruder& i, NetworkId id) {
         for (int frame = 0; frame < 300; frame++, i.Step(1))
           for (int n = 0; n < 30; n++) i.Call(id, 2, 1);
       },
       true},
      {"has the host talk to the others without end",
       [](Intruder& i, NetworkId id) {
         for (int frame = 0; frame < 900; frame++, i.Step(1))
           for (int n = 0; n < 4; n++) i.Call(id, 3, 100);
       },
       true},
      {"announces a huge length", [](Intruder& i, NetworkId) { i.Say(Channel::Bytes(Channel::MaxMessage + 1)); }, true},
      {"sends noise",
       [&](Intruder& i, NetworkId) {
         for (int n = 0; n < 2000; n++) {
           Channel::Bytes noise(1 + random() % 40);
           for (uint8_t& byte : noise) byte = uint8_t(random());
           noise[0] %= uint8_t(Message::Goodbye);
           i.Say(noise);
         }
       },
       true},
  };
  for (const Attack& attack : attacks) {
    SCOPED_TRACE(attack.what);
    TestSession session;
    session.AddGames(2, PrepareQuietly);
    session.Join();
    Ref<Token> token =
        session.On(0, [&] { return session.Runner(0).Spawn(AssetStore::Load<Token>("Token"))->Find<Token>(); });
    const NetworkId id = token->Network()->Id();
    Intruder intruder(session);
    intruder.Call(id, 0, 5);
    intruder.Step(10);
    ASSERT_EQ(token->sum, 5) << "it speaks the protocol";

    attack.act(intruder, id);
    intruder.Step(120);
    EXPECT_EQ(session.Runner(1).ActivePlayers().Count(), attack.isDropped ? 2 : 3);
    const Ref<Token> copy = session.Runner(1).Find(id)->Find<Token>();
    session.On(1, [&] { copy->Add(1); });
    session.Step(20);
    EXPECT_EQ(copy->sum, 6);
    EXPECT_EQ(token->decree + copy->decree, 0);
  }
}

TEST(Crowd, WhoFloodsAndComesBackAgainAndAgainHoldsNobodyUp) {
  TestSession session(kBadLine);
  session.AddGames(3, PrepareQuietly);
  session.Join();
  const Ref<Token> token =
      session.On(0, [&] { return session.Runner(0).Spawn(AssetStore::Load<Token>("Token"))->Find<Token>(); });
  const NetworkId id = token->Network()->Id();
  Intruder intruder(session);
  double worstDelay = 0;
  for (int frame = 0; frame < 1800; frame++) {
    const auto now = static_cast<float>(session.network.Now());
    session.On(0, [&] { token->place = Vector3(now, 0, 0); });
    if (intruder.isDropped) intruder.Join();
    for (int n = 0; n < 5; n++) intruder.TellPlayer(2, 4000);
    intruder.Step(1);
    worstDelay = std::max<double>(worstDelay, now - session.Runner(1).Find(id)->Find<Token>()->place->x);
  }
  EXPECT_LT(worstDelay, 2);
}

TEST(Crowd, WhoeverIsSentAwayHasToGoAndFindsTheSessionClosed) {
  TestSession session;
  session.AddGames(2, PrepareQuietly);
  session.Join();
  Intruder intruder(session);
  const auto players = [&] { return session.Runner(0).ActivePlayers().Count(); };
  ASSERT_EQ(players(), 3);
  session.On(0, [&] { session.Runner(0).SendAway({3}); });
  intruder.Step(60);
  EXPECT_EQ(players(), 3) << "there is time to read why";
  intruder.Step(90);
  EXPECT_EQ(players(), 2);
  EXPECT_TRUE(session.Runner(1).IsRunning());

  // Another device behind the same connection, or one that says so, gets in after a while.
  constexpr uint32_t kSentAway = 0, kOther = 1;
  intruder.Join(kSentAway);
  intruder.Join(kOther);
  EXPECT_EQ(players(), 2);
  session.StepSeconds(61);
  intruder.Join(kSentAway);
  EXPECT_EQ(players(), 2);
  intruder.Join(kOther);
  EXPECT_EQ(players(), 3);
}

/// What the processes tell each other, in shared memory.
struct Board {
  enum Phase { Joining, Playing, Resting };
  std::atomic<Phase> phase;
  struct {
    std::atomic<int> players, ends, acts;
    std::atomic<size_t> picture;
  } peers[4];
};

[[noreturn]] void RunPeer(Board& board, int index, const std::string& name) {
  alarm(120);
  auto& mine = board.peers[index];
  Game game({.randomSeed = 1});
  Game::Scope scope(&game);
  PrepareQuietly();
  NetworkServices::Current().silenceLimit = 4;
  std::mt19937 random(index);
  Ref<NetworkRunner> runner;
  while (true) {
    if (!runner && board.phase == Board::Joining) {
      runner = NewObject("Runner")->Add<NetworkRunner>();
      runner->Start({.isHost = index == 0, .name = name, .isVisible = false});
      runner->Ended += [&](Ref<NetworkRunner>, SessionEnd) { mine.ends += board.phase != Board::Joining; };
    }
    if (runner && runner->IsRunning()) {
      if (board.phase == Board::Playing) Act(*runner, random), ++mine.acts;
      mine.players = runner->ActivePlayers().Count();
      mine.picture = std::hash<std::string>()(WorldState());
    }
    game.Step(1 / 60.0f);
    usleep(10'000);
  }
}

TEST(Crowd, RealProcessesFindEachOtherAgreeAndSurviveKills) {
  auto& board = *new (mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Board{};
  const std::string name = "ROOM" + std::to_string(MakeNonce()[0]);
  pid_t processes[4];
  for (int i = 0; i < 4; i++)
    if ((processes[i] = fork()) == 0) RunPeer(board, i, name);
  auto soon = [](auto condition) {
    for (int i = 0; i < 3000 && !condition(); i++) usleep(10'000);
    return condition();
  };
  auto firstOnes = [&](int count, auto condition) {
    return [&, count, condition] { return std::all_of(board.peers, board.peers + count, condition); };
  };

  EXPECT_TRUE(soon(firstOnes(4, [](auto& peer) { return peer.players == 4; })));
  board.phase = Board::Playing;
  EXPECT_TRUE(soon(firstOnes(4, [](auto& peer) { return peer.acts > 400; })));
  board.phase = Board::Resting;
  usleep(200'000);
  EXPECT_TRUE(soon(firstOnes(4, [&](auto& peer) { return peer.picture == board.peers[0].picture; })));

  kill(processes[3], SIGKILL);
  EXPECT_TRUE(soon(firstOnes(3, [](auto& peer) { return peer.players == 3 && peer.ends == 0; })));
  kill(processes[0], SIGKILL);
  EXPECT_TRUE(soon([&] { return board.peers[1].ends == 1 && board.peers[2].ends == 1; }));

  for (pid_t process : processes) kill(process, SIGKILL), waitpid(process, nullptr, 0);
  munmap(&board, sizeof board);
}

}  // namespace
